import {
  FilterFieldTypes,
  RowLinks,
  ServiceAssignmentReportedTimeStatus,
  SortOrder,
  ValueFormatTypes,
} from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { getFilterByConvertedColumn, sortByConvertedColumn } from '../../../common/lists/sortKeys';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { findItems } from '../../../common/utils/findItems';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { perRecord } from '../../../common/utils/perRecord';
import { StringUtils } from '../../../common/utils/StringUtils';
import { VoklValidation } from '../../../common/validation/VoklValidation';
import type { FilterListState } from '../../../stores/FilterListState';
import { lineOf, textInRow, withCaption } from '../cards/cardOf';
import { isTimeReportList } from '../cards/timeReportTotals';
import type { CardTexts, Cell, ChildRow } from '../rowTypes';
import { flagOf, type WarrantyFlags } from './itemWarranty';
import { isMaterialList, isOfTable, notesColumnOf } from './listKind';
import { ITEM_WARRANTY, textIn, valueIn } from './rows/cells';

export type Sort = FilterListState['lastSortOptionList'];

export interface RowSource extends CardTexts {
  readonly layout: FilterLayoutResponse;
  readonly rows: readonly FilterRow[];
  readonly warranty?: WarrantyFlags;
  /** The list is typed into. */
  readonly isEdited?: boolean;
  readonly searchText?: string;
  readonly sort?: Sort;
}

const warrantyCell = (cells: readonly Cell[], value: number | undefined): Cell => ({
  value,
  column: {
    ColumnName: ITEM_WARRANTY,
    ColumnOrder: cells.length + 1,
    CardViewIndex: Math.max(0, ...cells.map(({ column }) => lineOf(column))) + 1,
    FilterFieldType: FilterFieldTypes.text,
    Caption: '',
    Hidden: 0,
    Visible: 1,
    CodeGroupID: null,
    DBDescriptionColumn: null,
    Format: null,
    TableID: '',
    ChildFilterParameter: null,
  },
});

/** An attribute is a number or a text; its row has a cell for both. */
function withoutUnusedValue(row: ChildRow): readonly Cell[] {
  const isNumber = ParseUtils.parseInt(valueIn(row, 'Attribute.AttributeType')) === ValueFormatTypes.Numeric;
  const unused = isNumber ? 'EquipmentAttribute.AttributeValueAlpha' : 'EquipmentAttribute.AttributeValue';
  return row.cells.filter(({ column }) => column.ColumnName !== unused);
}

/** Gives each cell its column. A cell that the layout does not know is left out. `warranty`: null where lines have none. */
function cellsOf(
  filterRow: FilterRow,
  layout: FilterLayoutResponse,
  warranty: number | null | undefined,
): readonly Cell[] {
  const cells = (filterRow.Row ?? []).flatMap(({ ColumnOrder, Value }) => {
    const column = layout.ColumnList.find((one) => one.ColumnOrder === ColumnOrder);
    return column ? { column, value: Value } : [];
  });
  if (warranty !== null) return [...cells, warrantyCell(cells, warranty)];
  const isAttribute =
    isOfTable(layout, 'EquipmentAttribute') && layout.RowLink === RowLinks.equipmentAttribute;
  return isAttribute && IsFeatureEnabled('AttributeValueDescription')
    ? withoutUnusedValue({ filterRow, cells })
    : cells;
}

const childRow = perRecord(
  (
    filterRow: FilterRow,
    layout: FilterLayoutResponse,
    warranty: number | null | undefined,
    isEditAllowed: boolean | undefined,
  ): ChildRow => ({ filterRow, cells: cellsOf(filterRow, layout, warranty), isEditAllowed }),
);

/** Deleted time reports and empty notes are not listed. */
function isListed(row: ChildRow, layout: FilterLayoutResponse): boolean {
  if (isTimeReportList(layout))
    return (
      ParseUtils.parseInt(valueIn(row, 'ServiceAssignmentReportedTime.Status')) <=
      ServiceAssignmentReportedTimeStatus.Completed
    );
  const notes = notesColumnOf(layout);
  return (
    !notes ||
    Boolean(textIn(row, notes)) ||
    row.cells.some(({ column, value }) => lineOf(column) >= 0 && value)
  );
}

/**
 * A search finds what the card shows: a status by its words, not by its number, and an amount also behind its caption. The
 * caption alone stands on every card, so it finds none.
 */
const searchedTexts = ({ cells, filterRow }: ChildRow, source: RowSource): string[] =>
  cells
    .filter(({ column }) => lineOf(column) >= 0)
    .map(({ column, value }) => {
      // Zero can have a word of its own, as the usage of a meter has.
      const shown = textInRow(source.layout, filterRow, column, value, source) || String(value || '');
      return StringUtils.contains(column.Caption, source.searchText) ? shown : withCaption(column, shown);
    });

function sorted(rows: ChildRow[], { sort, statusList, codeGroups }: RowSource): ChildRow[] {
  if (!sort?.selectedSortBy || !IsFeatureEnabled('ChildFilterSortButton')) return rows;
  const items = rows.map((row) => ({
    row,
    filterRow: { Row: row.cells.map(({ column, value }) => ({ ...column, Value: value })) },
  }));
  const keyed = getFilterByConvertedColumn(items, statusList, codeGroups, sort.selectedSortBy);
  return sortByConvertedColumn(keyed, sort.selectedSortOrderType === SortOrder.Descending).map(
    ({ row }) => row,
  );
}

/** The rows of a child list as they are shown: with their columns, searched and sorted. */
export function shownRows(source: RowSource): ChildRow[] {
  const { layout, rows, warranty, isEdited, searchText } = source;
  const content = { MainTableID: layout.MainTableID, FilterRow: rows };
  const rights = isEdited ? VoklValidation.checkListContentEditAllowable(layout, content) : [];
  const flags = warranty && isMaterialList(layout) ? warranty : null;
  const listed = rows
    .map((row, place) =>
      childRow(row, layout, flags ? flagOf(layout, row, flags) : null, rights[place]?.isEditAllowed),
    )
    .filter((row) => isListed(row, layout));
  const found = findItems(listed, searchText, (row) => searchedTexts(row, source));
  return sorted(found, source);
}
