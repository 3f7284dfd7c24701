// What a column asks of the text field of its editor: alignment, length, capitals and mask.
import { extend } from '../../core/objects';
import type { Given } from '../../core/settings';
import { cultureOf } from '../../locale/calendar';
import { fractionDigits } from '../../locale/formatNumber';
import { MaskInput, type MaskInputSettings } from '../../masks/maskinput/MaskInput';
import type { CellArguments, Column } from '../columns/column';

type MaskSettings = Given<MaskInputSettings>;

export function limitText(input: JQuery, { maxLength, uppercase }: Column): void {
  input.attr('maxlength', maxLength || null).toggleClass('uppercase-text', Boolean(uppercase));
}

function numberMaskOf({ maskOptions, numberFormat }: Column): MaskSettings | undefined {
  if (typeof maskOptions === 'function' || (!maskOptions && !numberFormat)) return undefined;
  const { group = ',', decimal = '.', minusSign = '-' } = cultureOf().numbers ?? {};
  const symbols = { thousands: group, decimal, negative: minusSign };
  const patternOptions = numberFormat
    ? { decimalLimit: fractionDigits(numberFormat)[1], allowNegative: true }
    : { allowNegative: true, allowDecimal: true, decimalLimit: 2 };
  // The column's own record stays as it is: the signs must follow a change of the culture.
  return extend(true, {}, { process: 'number', patternOptions: { ...patternOptions, symbols } }, maskOptions);
}

function patternMaskOf(...cell: CellArguments): MaskSettings | undefined {
  const { mask, maskMode: mode, maskOptions } = cell[3];
  if (typeof mask === 'function') return { pattern: mask(...cell), mode };
  if (typeof maskOptions === 'function') return maskOptions(...cell);
  return mask ? { pattern: mask, mode } : undefined;
}

/** Gives the mask that it has put on the field, if any. */
export function addStandardInputFeatures(input: JQuery, ...cell: CellArguments): MaskInput | undefined {
  const column = cell[3];
  const [field] = input;
  const [pattern, number] = [patternMaskOf(...cell), numberMaskOf(column)];
  if (column.align) input.addClass(`l-${column.align}-text`);
  limitText(input, column);
  const mask = field && (pattern || number) && new MaskInput(field, { ...pattern, ...number });
  if (column.align !== 'right') input.removeClass('is-number-mask');
  return mask || undefined;
}
