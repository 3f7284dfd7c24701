import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { Constants } from '../../common/constants';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { DetailStore } from '../../stores/DetailStore';
import { text } from '../kit/text';
import { NumberField } from './number/NumberField';
import type { NumberBox, NumberFieldProps } from './number/numberTypes';

/** The column's type limits the length. A limit of whole digits takes its place; with one of decimals it is a mask. */
function limitsOf(props: NumberFieldProps): Pick<NumberBox, 'maxLength' | 'mask' | 'placeholder'> {
  const maxLength =
    props.fieldDbtype === 'int' ? Constants.FIELD_INT_MAX_DIGIT : Constants.FIELD_FLOAT_MAX_DIGIT;
  const whole = ParseUtils.parseInt(props.userDefinedData?.MaxWholeNum);
  const decimals = ParseUtils.parseWithDefault(props.userDefinedData?.MaxDec, -1);
  if (whole <= 0) return { maxLength };
  if (decimals < 0) return { maxLength: whole };
  const placeholder = ['#'.repeat(whole), '0'.repeat(decimals)].filter(Boolean).join('.');
  return { maxLength, mask: { whole, decimals }, placeholder };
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
    ...limitsOf(props),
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
