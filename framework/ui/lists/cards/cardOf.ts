import { statusName } from '../../../api/time/timeValues';
import type { FlatRow } from '../../../common/cache/filterRows';
import { FilterFieldTypes, RowLinks, ServiceAssignmentReportedTimeStatus } from '../../../common/constants';
import { isNumbered } from '../../../common/entities/isNumbered';
import { noNumberYet } from '../../../common/entities/jobNumber';
import { cardViewTextConversion } from '../../../common/lists/cardText';
import type { FilterColumn, FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { readPartUse, usedInAll } from '../../../common/validation/usedQuantity';
import { plainNumber } from '../../kit/fields/textbox/typedNumber';
import type { Card, CardTexts } from '../rowTypes';

/** Gives a column's value, however the row keeps its cells. */
export type CellReader = (column: FilterColumn) => unknown;

/** Reads a row of the local cache. Zero and false count as empty there. */
export const flatCells =
  (row: FlatRow): CellReader =>
  ({ ColumnOrder }) =>
    row[`ColumnOrder${ColumnOrder}`] || '';

/** Reads a row as the server sends it. */
export const rawCells =
  (row: FilterRow): CellReader =>
  (column) =>
    row.Row?.find(({ ColumnOrder }) => ColumnOrder === column.ColumnOrder)?.Value;

/** The line of the card on which the column stands: 0 is the title, -1 none. */
export const lineOf = ({ CardViewIndex }: FilterColumn): number =>
  ParseUtils.parseWithDefault(CardViewIndex, -1);

/** The value in words; empty when there is nothing to show. */
export function cellText(column: FilterColumn, value: unknown, texts: CardTexts): string {
  const { ColumnName, FilterFieldType, Caption, CodeGroupID } = column;
  if (ColumnName === 'ServiceLine.ServiceLineNumber' && !isNumbered(value)) return noNumberYet();
  const codes = CodeGroupID ? texts.codeGroups?.[CodeGroupID] : undefined;
  const type = ParseUtils.parseInt(FilterFieldType);
  const text = cardViewTextConversion(ColumnName, type, value, texts.statusList, codes, Caption, CodeGroupID);
  if (ColumnName !== 'ServiceAssignmentReportedTime.Status') return text;
  // The row's mark tells a draft from hours that report themselves.
  return Number(text) === ServiceAssignmentReportedTimeStatus.Draft ? '' : statusName(text);
}

/** The same of a row of any list. How much of a part was used in all, more of its cells tell than one. */
export const textInRow = (
  layout: FilterLayoutResponse,
  row: FilterRow | undefined,
  column: FilterColumn,
  value: unknown,
  texts: CardTexts,
): string =>
  column.ColumnName === 'ServiceLine.UsedQty' && layout.RowLink === RowLinks.material
    ? usedInAll(readPartUse(layout, row))
    : cellText(column, value, texts);

const BARE_NUMBERS: readonly string[] = [
  'ServiceLine.ServiceLineNumber',
  'ServiceAssignmentElement.ElementNumber',
];

/**
 * A bare number says nothing among others: under the title it stands behind its caption, as in "Needed 2 | Used 0", also where
 * words follow ("Used 3, of which given back: 1"). Hours have their units.
 */
export function withCaption(column: FilterColumn, text: string): string {
  const isBare =
    Number(column.FilterFieldType) === FilterFieldTypes.decimal || BARE_NUMBERS.includes(column.ColumnName);
  return isBare &&
    lineOf(column) > 0 &&
    column.Caption &&
    plainNumber(text.split(', ', 1)[0] ?? '') !== undefined
    ? `${column.Caption} ${text}`
    : text;
}

/** The texts of a card from its title to its last line. A line that has nothing to show is empty. */
export function cardLines(
  columns: readonly FilterColumn[],
  textOf: (column: FilterColumn) => string,
): string[] {
  const onCard = columns
    .filter((column) => lineOf(column) >= 0)
    .sort((a, b) => lineOf(a) - lineOf(b) || a.ColumnOrder - b.ColumnOrder);
  const lines: string[] = [];
  for (const column of onCard) {
    const [line, text] = [lineOf(column), withCaption(column, textOf(column))];
    const before = lines[line] ?? '';
    const isUnit = column.ColumnName.endsWith('UnitCODE') && /\d$/.test(before); // it belongs to the number before it
    lines[line] = before && text ? `${before}${isUnit ? ' ' : ' | '}${text}` : before || text;
  }
  return Array.from(lines, (line = '') => line);
}

/** Makes a card of the lines of `cardLines`. */
export const cardFrom = (primaryKey: string, [title = '', ...lines]: readonly string[]): Card => ({
  primaryKey,
  title,
  lines: lines.filter(Boolean),
});

/** What a row is called where only one of its texts has room, as beside its inputs. */
export const nameOfCard = ({ title, lines }: Pick<Card, 'title' | 'lines'>): string =>
  title || (lines[0] ?? '');

/** The card of a row, with each column where the layout places it. */
export const cardOf = (
  primaryKey: string,
  columns: readonly FilterColumn[],
  cell: CellReader,
  texts: CardTexts,
): Card =>
  cardFrom(
    primaryKey,
    cardLines(columns, (column) => cellText(column, cell(column), texts)),
  );
