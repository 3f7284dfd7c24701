import { cellText } from '../../cards/cardOf';
import type { CardTexts, Cell, ChildRow } from '../../rowTypes';

/** The name of the cell that a row of material gets for its warranty flag. */
export const ITEM_WARRANTY = 'ItemWarranty';

export const cellOf = (row: ChildRow, columnName: string | undefined): Cell | undefined =>
  row.cells.find(({ column }) => column.ColumnName === columnName);

export const valueIn = (row: ChildRow, columnName: string): unknown => cellOf(row, columnName)?.value ?? null;

/** The column's value as a card would show it; empty when the row has no such cell. */
export function textIn(row: ChildRow, columnName: string | undefined, texts: CardTexts = {}): string {
  const cell = cellOf(row, columnName);
  return cell ? cellText(cell.column, cell.value, texts) : '';
}

/** The same for the narrow place behind an input, where a code stands without its description. */
export function shortTextIn(row: ChildRow, columnName: string | undefined, texts: CardTexts): string {
  const cell = cellOf(row, columnName);
  const key = String(cell?.value).toUpperCase();
  const code = texts.codeGroups?.[cell?.column.CodeGroupID ?? '']?.find(
    ({ PrimaryKey }) => String(PrimaryKey).toUpperCase() === key,
  );
  return code?.GlobalCodeId ? String(code.GlobalCodeId) : textIn(row, columnName, texts);
}
