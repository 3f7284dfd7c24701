import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { DetailStore } from '../../stores/DetailStore';
import { text } from '../kit/text';

/** What the open form calls a column's field, if it has one. */
export const labelInForm = (column: string): string | undefined =>
  DialogUtils.getColumnAttributesFromDialogFilterGroup(DetailStore.getDialog()?.groups, column)
    ?.translatedname;

/** Names the empty field that another one waits for. */
export function chooseFirst(column: string): string | undefined {
  const label = labelInForm(column);
  return label && text('Label_ChooseFirst', 'Choose "{0}" first.', label);
}
