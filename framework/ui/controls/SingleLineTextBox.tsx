import { Constants } from '../../common/constants';
import { splitColumnName } from '../../common/entities/entityMaps';
import { IsFeatureEnabled } from '../../common/facts/features';
import { StringUtils } from '../../common/utils/StringUtils';
import { DetailStore } from '../../stores/DetailStore';
import { FieldHelperMessage } from '../kit/notices/FieldHelperMessage';
import { text } from '../kit/text';
import { TextField } from './text/TextField';
import { type TextFieldProps, textOf } from './text/textRules';

/** The server ignores changes to this column. */
const PROTECTED_COLUMN = 'AccountOwner.CRMUserID';

export interface SingleLineTextBoxProps extends TextFieldProps {
  /** Is shown in place of the value, unless it is empty or 0. */
  overrideValue?: unknown;
  mainTableId?: string;
}

/** The other application's product lines hold the product's key until its name is known. */
const hidesKeys = (mainTableId = ''): boolean =>
  Constants.PRODUCT_MAINTABLE_LIST.some((id) => StringUtils.equalsIgnoreCase(id, mainTableId)) &&
  (IsFeatureEnabled('LinkK8ProductRecordsToOpportunityMobile') ||
    IsFeatureEnabled('LinkK8ProductRecordsToActivityMobile'));

function isDirty(controlName: string): boolean {
  const [table, column] = splitColumnName(controlName);
  const changed = DetailStore.getDeltaEntityData()[controlName];
  const loaded = DetailStore.getEntity(table);
  if (StringUtils.isNullOrEmptyOrNULLStringWithTrim(changed) || StringUtils.isEmpty(loaded)) return false;
  return String(changed) !== String(loaded[column]);
}

/** One line of text, with the length, case, patterns and expressions that its definition asks for. */
export function SingleLineTextBox(props: SingleLineTextBoxProps) {
  const { controlName, overrideValue, mainTableId } = props;
  function shownAs(own: string): string {
    const shown = overrideValue ? textOf(overrideValue) : own;
    return StringUtils.isGUID(shown) && hidesKeys(mainTableId) ? '' : shown;
  }
  const warning = controlName === PROTECTED_COLUMN && isDirty(controlName) && (
    <FieldHelperMessage
      type="warn"
      message={text(
        'Label_ChangesNotToBeSaved',
        'Updating this field is not allowed; changes will not be saved.',
      )}
    />
  );
  return <TextField control={props} shownAs={shownAs} note={warning} />;
}
