// The quantities of a part in its form: how much is needed, was used, or goes back to the stock.
import { RowLinks } from '../../../common/constants';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import {
  hintOfReturn,
  hintOfUse,
  isFormOfReturn,
  labelOfReturn,
  type PartUse,
  readPartUse,
  usedInAll,
} from '../../../common/validation/usedQuantity';
import { DetailDataStore } from '../../../stores/DetailDataStore';
import { DetailStore } from '../../../stores/DetailStore';
import { plainNumber } from '../../kit/fields/textbox/typedNumber';
import { text } from '../../kit/text';
import { isLocked } from '../controlTypes';
import { hasPendingChange } from '../useFieldError';
import type { NumberFieldProps } from './numberTypes';
import { allowsNegative } from './useNumberField';

const [NEEDED, USED] = ['ServiceLine.Qty', 'ServiceLine.UsedQty'];

/** Reads the open line of material, together with the row that it was opened from. */
function ofOpenLine<T>(read: (use: PartUse) => T): T | undefined {
  const { Layout, Content } = DetailDataStore.getData().mergedFilter;
  const [row] = Content?.FilterRow ?? [];
  const line = DetailStore.getMainTableEntity();
  const isOwn = StringUtils.equalsIgnoreCase(row?.PrimaryKey, String(line?.PrimaryKey));
  return isOwn && Layout?.RowLink === RowLinks.material ? read(readPartUse(Layout, row, line)) : undefined;
}

/** Whether the control has the used quantity of a line of which something can only go back, and is typed into. */
export function isReturn(control: NumberFieldProps): boolean {
  if (control.controlName !== USED || isLocked(control)) return false;
  const { ServiceLine: line } = DetailStore.getEntities();
  const { [NEEDED]: Qty = line?.Qty } = DetailStore.getDeltaEntityData();
  return line !== undefined && isFormOfReturn({ ...line, Qty });
}

/**
 * The control of a used quantity with what the list of material has for it: what the office is still to book, and not what it
 * has booked. What goes back has a name of its own there, and no sign.
 */
export function asEntered(control: NumberFieldProps, goesBack: boolean): NumberFieldProps {
  if (control.controlName !== USED || isLocked(control)) return control;
  const entered = hasPendingChange(USED)
    ? control.value
    : (ofOpenLine(({ last = 0 }) => last) ?? control.value);
  if (!goesBack) return { ...control, value: entered };
  const value = hasPendingChange(USED)
    ? String(entered ?? '').replace('-', '')
    : Math.max(0, -Number(entered));
  return {
    ...control,
    value,
    label: labelOfReturn(),
    userDefinedData: { ...control.userDefinedData, AllowNegative: undefined },
  };
}

/** What a locked control shows in place of its number: the line has only the last quantity that was entered. */
export const textOfUse = ({ controlName }: NumberFieldProps): string | undefined =>
  controlName === USED ? ofOpenLine(usedInAll) : undefined;

/** Says what becomes of a quantity that goes back, or is entered over another one. */
export function noteOfPart(control: NumberFieldProps, shown: string): string | undefined {
  const { controlName } = control;
  if (controlName !== NEEDED && controlName !== USED) return undefined;
  const goesBack = allowsNegative(control) && ParseUtils.parseFloat(plainNumber(shown)) < 0;
  const hint =
    controlName === USED && !isLocked(control) ? ofOpenLine(goesBack ? hintOfReturn : hintOfUse) : undefined;
  return (
    hint ?? (goesBack ? text('MessageBox_ItemReturned', 'Quantity specified will be returned.') : undefined)
  );
}
