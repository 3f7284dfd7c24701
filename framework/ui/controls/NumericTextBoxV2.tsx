import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { Constants } from '../../common/constants';
import { isCommaDecimalSign } from '../../common/dates/decimalSign';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { DetailStore } from '../../stores/DetailStore';
import { text } from '../kit/text';
import { NumberField } from './number/NumberField';
import type { NumberBox, NumberFieldProps } from './number/numberTypes';

/** "###.00" where the definition limits the digits on both sides of the decimal sign. */
function placeholderOf({ userDefinedData }: NumberFieldProps): string | undefined {
  const whole = ParseUtils.parseInt(userDefinedData?.MaxWholeNum);
  const decimals = ParseUtils.parseWithDefault(userDefinedData?.MaxDec, -1);
  if (whole <= 0 || decimals < 0) return undefined;
  return ['#'.repeat(whole), '0'.repeat(decimals)].filter(Boolean).join(isCommaDecimalSign() ? ',' : '.');
}

/** Files the form's errors under its table, where they outlive a visit to a record within it. */
function fileErrors(): void {
  DetailStore.setParentEntityFieldErrors(DetailStore.getMainTableName() ?? '', DetailStore.getFieldErrors());
  DetailActionCreator.onEntityChange();
}
const hasFiledError = (name: string): boolean =>
  DetailStore.getParentEntityFieldErrorsByCurrentTable().some(({ controlName }) => controlName === name) &&
  DetailStore.isEntitiesChanged();

/** The number box of the modern look. An emptied box reports ''. */
export function NumericTextBoxV2(props: NumberFieldProps) {
  const box: NumberBox = {
    mostDigits: props.fieldDbtype === 'int' ? Constants.FIELD_INT_MAX_DIGIT : undefined,
    placeholder: placeholderOf(props),
    className: 'numeric-negative-toggle',
    emptyValue: '',
    isMinusEmpty: false,
    hidesFirstZero: false,
    zeroMessage: text(
      'ToolTip_ValueMustBeGreaterOrLessThanZero',
      'Value must be greater than or less than zero',
    ),
    needsEditMode: false,
    isCheckedAtFirst: () => hasFiledError(props.controlName),
    onReported: fileErrors,
  };
  return <NumberField control={props} box={box} />;
}
