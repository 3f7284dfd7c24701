import { Constants, FilterFieldTypes, RowLinks } from '../../../../common/constants';
import { DialogUtils } from '../../../../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../../../../common/dialogs/userDefinedData';
import { takesReturns } from '../../../../common/entities/lineQuantities';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { digitsIn, writtenNumber } from '../../../../common/utils/writtenNumber';
import { labelOfReturn, readPartUse } from '../../../../common/validation/usedQuantity';
import type { TextRules } from '../../../kit/fields/textbox/textRules';
import { text } from '../../../kit/text';
import type { ChildRowProps, EditableColumn } from '../../rowTypes';
import { hasCostRows, hasMeterRows } from '../listKind';
import { cellOf, shortTextIn, valueIn } from './cells';
import { isClosedCost, productDecimals, USED_QUANTITY } from './costRules';
import { lineIn, proposedQuantity } from './materialRules';
import { METER_DECIMALS } from './meterRules';

/** One input of an editable row. */
export interface RowInput {
  readonly columnName: string;
  readonly label: string;
  /** What it holds before anything is typed. */
  readonly initialText: string;
  /** Stands behind it, such as the unit. */
  readonly besideText: string;
  readonly isNumber: boolean;
  readonly isRequired: boolean;
  readonly maxLength?: number;
  readonly decimals?: number;
  readonly placeholder: string;
}

/** What may be typed into it. */
export const textRulesOf = ({ isNumber, decimals, maxLength }: RowInput): TextRules => ({
  type: isNumber ? 'number' : 'text',
  allowNegative: false,
  numberOfQuantityDecimals: decimals,
  maxLength,
});

/** Costs that are records of their own bring the decimals of their product along in the row. */
const DECIMALS_COLUMNS: Readonly<Record<string, string>> = {
  'ServiceMiscCostLine.UsedQty': 'Product.NumberOfQuantityDecimals',
  'ServiceMiscCostLine.SalesPrice': 'Product.NumberOfPriceDecimals',
};

/** The row's own number of decimals comes first, then the limit that the definition sets. */
function decimalsOf({ layout, row }: ChildRowProps, columnName: string, maxDec: unknown): number | undefined {
  if (hasMeterRows(layout)) return ParseUtils.parseInt(valueIn(row, METER_DECIMALS));
  if (layout.RowLink === RowLinks.expense && columnName === USED_QUANTITY) return productDecimals(row);
  return ParseUtils.parseWithDefault(valueIn(row, DECIMALS_COLUMNS[columnName] ?? '') ?? maxDec, undefined);
}

/** Whether the row is a line of material of which something can only go back. */
const givesBack = ({ layout, row }: ChildRowProps): boolean =>
  layout.RowLink === RowLinks.material && takesReturns(lineIn(row));

/** What stands in a row of material before anything is typed. Where something can only go back, that has no sign. */
function initialQuantity(props: ChildRowProps): number {
  const { layout, row } = props;
  const { last = 0 } = readPartUse(layout, row.filterRow);
  return givesBack(props) ? Math.max(0, -last) : proposedQuantity(layout, row) || last;
}

/** A meter waits for its new reading; the input of any other row begins with a value. */
function initialTextOf(props: ChildRowProps, columnName: string, isNumber: boolean): string {
  if (hasMeterRows(props.layout)) return '';
  if (props.layout.RowLink === RowLinks.material) return String(initialQuantity(props));
  const loaded = String(valueIn(props.row, columnName) ?? '');
  return isNumber ? digitsIn(columnName, loaded.replace(/^-/, '')) : loaded;
}

/**
 * The name of an input that is not its column's: that one stands with the last reading of a meter, and with what was used of a
 * line of which something can only go back.
 */
function ownLabel(props: ChildRowProps): string | undefined {
  if (hasMeterRows(props.layout)) return text('Label_ReadingNow', 'Reading now');
  return givesBack(props) ? labelOfReturn() : undefined;
}

function inputOf(props: ChildRowProps, { columnName, readOnlyColumnName }: EditableColumn): RowInput {
  const { layout, row, dialogGroups, userDefinedData } = props;
  const column = cellOf(row, columnName)?.column;
  const field = DialogUtils.getColumnAttributesFromDialogFilterGroup(dialogGroups, columnName);
  const rules = field ? readUserDefinedData(field.userdefineddata) : userDefinedData;
  const isNumber = !hasCostRows(layout) || Number(column?.FilterFieldType) === FilterFieldTypes.decimal;
  const decimals = isNumber ? decimalsOf(props, columnName, rules?.MaxDec) : undefined;
  const zero = decimals && decimals > 0 ? `0.${'0'.repeat(decimals)}` : '0';
  return {
    columnName,
    label: ownLabel(props) ?? (column?.Caption || field?.translatedname || columnName),
    initialText: initialTextOf(props, columnName, isNumber),
    besideText: shortTextIn(row, readOnlyColumnName, props),
    isNumber,
    isRequired: field?.mandatory === '1',
    maxLength: ParseUtils.parseInt(rules?.MaxLength) || undefined,
    decimals,
    // An empty reading stays empty: a zero would look like one that is entered.
    placeholder: isNumber && !hasMeterRows(layout) ? writtenNumber(zero) + Constants.HAIR_SPACE : '',
  };
}

/**
 * The inputs of a row while the form is edited. A cost has one for each editable column that its own form offers; any
 * other row has one. A record that may no longer be edited has none.
 */
export function rowInputs(props: ChildRowProps): RowInput[] {
  const { layout, row, editableColumns, dialogGroups, isEditMode } = props;
  if (!isEditMode) return [];
  if (!hasCostRows(layout))
    return row.isEditAllowed ? editableColumns.slice(0, 1).map((column) => inputOf(props, column)) : [];
  if (isClosedCost(layout, row)) return [];

  // A cost whose record could not be read has no groups. It is still typed into: the server checks it as well.
  const isOffered = ({ columnName }: EditableColumn): boolean => {
    const field = DialogUtils.getColumnAttributesFromDialogFilterGroup(dialogGroups, columnName);
    return !dialogGroups || (field !== undefined && field.readonly !== '1');
  };
  return editableColumns.filter(isOffered).map((column) => inputOf(props, column));
}
