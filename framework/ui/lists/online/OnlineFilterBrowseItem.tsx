/*
 * Turns a row of a browsed list into an OnlineCard: the layout's columns give the lines and the
 * code groups go into the cell texts. A row without a product number passes an empty string, which
 * leaves the card without its picture button.
 */
import { FilterUtils } from '../../../common/lists/FilterUtils';
import type { FilterRow } from '../../../common/records/lists';
import { cardLines, cellText, rawCells } from '../cards/cardOf';
import type { ListDefinition } from './BrowsedList';
import { OnlineCard } from './OnlineCard';

export interface OnlineFilterBrowseItemProps {
  row: FilterRow;
  definition: ListDefinition;
  onSelect: (row: FilterRow) => void;
}

/** The card of one row from a list of the server, laid out as that list says. */
export function OnlineFilterBrowseItem({ row, definition, onSelect }: OnlineFilterBrowseItemProps) {
  const { layout, codeGroups } = definition;
  return (
    <OnlineCard
      lines={cardLines(layout.ColumnList, (column) =>
        cellText(column, rawCells(row)(column), { codeGroups }),
      )}
      itemNumber={String(FilterUtils.getValueFromFilterRow(layout, row, 'ServiceLine.ProductNo') ?? '')}
      onClick={() => onSelect(row)}
    />
  );
}
