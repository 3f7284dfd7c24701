import type { AutomationAttributes } from '../core/attributes';
import type { EmptyMessageSettings } from '../lists/emptymessage/EmptyMessage';
import { translate } from '../locale/translate';
import type { PagingInfo } from '../navigation/pager/state';
import type { PopupMenuSettings } from '../overlays/popupmenu/settings';
import type { Column, FormatterArguments, Row } from './columns/column';
import type { Datagrid } from './Datagrid';
import type { CellEditor } from './editing/Edit';
import type { BranchEvent } from './expansion/branches';
import type { DetailContent, DetailEvent } from './expansion/details';
import type { TreeDepthEntry } from './rows/treeDepth';

export type RowHeight = 'extra-small' | 'short' | 'small' | 'medium' | 'normal' | 'large';

export interface ColumnGroup {
  colspan: number;
  id?: string;
  name?: string;
}
export interface Groupable {
  fields: string[];
  aggregator?: string;
  aggregate?: string;
  aggregatorOptions?: { list: string[]; exclude?: string };
  expanded?: boolean | ((...cell: FormatterArguments) => boolean);
  groupRowFormatter?: (...cell: FormatterArguments) => string;
  groupFooterRow?: boolean;
  /** Gives the cells of the footer, in the pane of the aggregated column. */
  groupFooterRowFormatter?: (aggregateIndex: number, ...cell: FormatterArguments) => string;
  showOnlyGroupRow?: boolean;
  suppressGroupRow?: boolean;
}
export interface GridToolbar {
  title?: string;
  /** Shows the number of rows beside the title. */
  results?: boolean;
  keywordFilter?: boolean;
  /** Offers the row heights in the actions menu. */
  rowHeight?: boolean;
  actions?: boolean;
}

export interface SortState {
  sortId?: string;
  sortAsc?: boolean;
  sortField?: string;
}
/** A condition of the filter row, or a keyword search, whose `column` is "all". */
export interface FilterExpression {
  columnId?: string;
  column?: string;
  operator: string;
  value?: unknown;
  filterType?: string;
  /** The pattern in which a date or a time is written. */
  format?: string;
  /** The options of a select, by which one that was filled late is built again. */
  innerHTML?: string;
  /** Marks a keyword search until the conditions are read for the first time. */
  keywordSearch?: boolean;
}
/** What the grid asks of its source, and what the source says of its answer. */
export interface PagingRequest extends PagingInfo, SortState {
  preserveSelected?: boolean;
  filterExpr?: FilterExpression[];
}
export type Source = (
  request: PagingRequest,
  respond: (rows: Row[], info?: PagingRequest) => void,
) => unknown;

export interface SelectedRow {
  idx: number;
  data: Row;
  elem?: JQuery;
  page?: number;
  pagingIdx?: number;
  pagesize?: number;
  group?: Row;
  uniqueRowID?: string;
  /** The value of a lookup that no row of the grid has. Its entry has no index. */
  value?: string;
}
export interface ComponentCell {
  row: number | string;
  cell: number;
  value: Row;
  rowData?: Row;
  col: Column;
  api: Datagrid;
}
type MenuChoice = (event: JQuery.TriggeredEvent, anchor: JQuery) => unknown;

export interface DatagridSettings {
  // ---- Data and columns
  columns: Column[];
  /** The caller's own list. While the grid is grouped it holds the group records instead. */
  dataset: Row[];
  frozenColumns: { left?: string[]; right?: string[]; expandRowAcrossAllCells?: boolean };
  columnGroups: ColumnGroup[] | null;
  /** The fields that together identify a row. */
  columnIds: string[];
  uniqueId: string | null;
  attributes: AutomationAttributes;
  treeGrid: boolean;
  treeDepth?: TreeDepthEntry[];
  treeRootNodes?: TreeDepthEntry[];
  groupable: Groupable | null;
  summaryRow?: boolean;
  source: Source | null;
  toolbar: GridToolbar | false;
  initializeToolbar: boolean;

  // ---- Layout
  isList: boolean;
  rowHeight: RowHeight;
  /** "auto" gives a row the same height in all panes. */
  fixedRowHeight: 'auto' | null;
  /** The id of the column that takes the remaining width, or "last". */
  stretchColumn: string | null;
  stretchColumnOnChange: boolean;
  spacerColumn: boolean;
  stickyHeader: boolean;
  columnSizing: 'all' | 'data' | 'header';
  sizeColumnsEqually: boolean;
  twoLineHeader: boolean;
  virtualized: boolean;
  virtualRowBuffer: number;
  emptyMessage: Partial<EmptyMessageSettings> | null;
  showNewRowIndicator: boolean;
  showHoverState: boolean;
  alternateRowShading: boolean;
  headerBackgroundColor: 'dark' | 'light';
  fallbackImage: string;
  fallbackSize: { height: number; width: number };
  fallbackTooltip: { content: string; delay: number };
  onPostRenderCell: ((content: HTMLElement, cell: ComponentCell) => unknown) | null;
  onDestroyCell: ((content: HTMLElement, cell: ComponentCell) => unknown) | null;
  trimSpaces?: boolean;
  enableTooltips: boolean;

  // ---- Pages and counts
  paging: boolean;
  pagesize: number;
  pagesizes: number[];
  showPageSizeSelector: boolean;
  indeterminate: boolean;
  hidePagerOnOnePage: boolean;
  resultsText: string | ((grid: Datagrid, count: number, shownCount: number) => string) | null;
  showFilterTotal: boolean;

  // ---- Selection
  selectable: false | 'single' | 'multiple' | 'mixed' | 'siblings';
  selectChildren: boolean;
  onBeforeSelect: ((row: { node: JQuery; idx: number }) => unknown) | null;
  allowSelectAcrossPages: boolean | null;
  selectAllCurrentPage: boolean;
  clickToSelect: boolean;
  /** The arrow keys select the row that they reach. */
  keyRowSelect: boolean;
  showSelectAllCheckBox: boolean;
  disableRowDeactivation: boolean;
  disableRowDeselection: boolean;
  activeCheckboxSelection: boolean;
  dblClickApply: boolean;
  isRowDisabled: ((index: number, item: Row) => boolean) | null;

  // ---- Keys and editing
  editable: boolean;
  actionableMode: boolean;
  cellNavigation: boolean;
  rowNavigation: boolean;
  selectOnEdit: boolean;
  showDirty: boolean;
  onEditCell: ((editor: CellEditor) => unknown) | null;
  /** Hears a key in the body before the grid does, which ignores it when this gives false. */
  onKeyDown: ((event: JQuery.KeyDownEvent, cell: Datagrid['activeCell']) => unknown) | null;
  allowPasteFromExcel: boolean;
  exportConvertNegative: boolean;

  // ---- Filter and order
  filterable: boolean;
  /** Filters at each pause in typing, in the filter row and in the toolbar's search. */
  filterWhenTyping: boolean;
  disableClientFilter: boolean;
  allowChildExpandOnMatch: boolean;
  allowChildExpandOnMatchOnly: boolean;
  searchExpandableRow: boolean;
  disableClientSort: boolean;
  focusAfterSort: boolean;

  // ---- Rows that open
  expandableRow: boolean;
  rowTemplate?: string;
  allowOneExpandedRow: boolean;
  onExpandRow: ((row: DetailEvent, show: (content?: DetailContent) => void) => unknown) | null;
  onExpandChildren: ((row: BranchEvent) => unknown) | null;
  onCollapseChildren: ((row: BranchEvent) => unknown) | null;

  // ---- What the user arranges
  rowReorder: boolean;
  columnReorder: boolean;
  resizeMode: 'flex' | 'fit';
  saveColumns: boolean;
  saveUserSettings: Record<string, boolean>;

  // ---- Context menus
  menuId: string | null;
  menuSelected: MenuChoice | null;
  menuBeforeOpen: PopupMenuSettings['beforeOpen'];
  headerMenuId: string | null;
  headerMenuSelected: MenuChoice | null;
  headerMenuBeforeOpen: PopupMenuSettings['beforeOpen'];
}

export const DATAGRID_DEFAULTS: DatagridSettings = {
  actionableMode: false,
  cellNavigation: true,
  rowNavigation: true,
  showHoverState: true,
  alternateRowShading: false,
  columns: [],
  frozenColumns: { left: [], right: [], expandRowAcrossAllCells: true },
  dataset: [],
  columnReorder: false,
  saveColumns: false,
  saveUserSettings: {},
  focusAfterSort: false,
  editable: false,
  selectOnEdit: true,
  isRowDisabled: null,
  isList: false,
  menuId: null,
  headerMenuId: null,
  menuSelected: null,
  menuBeforeOpen: null,
  headerMenuSelected: null,
  headerMenuBeforeOpen: null,
  uniqueId: null,
  rowHeight: 'large',
  fixedRowHeight: null,
  selectable: false,
  selectChildren: true,
  onBeforeSelect: null,
  allowSelectAcrossPages: null,
  selectAllCurrentPage: false,
  groupable: null,
  showNewRowIndicator: true,
  stretchColumn: null,
  stretchColumnOnChange: false,
  spacerColumn: false,
  stickyHeader: false,
  columnSizing: 'all',
  twoLineHeader: false,
  clickToSelect: true,
  keyRowSelect: false,
  toolbar: false,
  initializeToolbar: true,
  columnIds: [],
  paging: false,
  pagesize: 25,
  pagesizes: [10, 25, 50, 75],
  showPageSizeSelector: true,
  indeterminate: false,
  source: null,
  hidePagerOnOnePage: false,
  filterable: false,
  filterWhenTyping: true,
  disableClientFilter: false,
  disableClientSort: false,
  resultsText: null,
  showFilterTotal: true,
  virtualized: false,
  virtualRowBuffer: 10,
  rowReorder: false,
  showDirty: false,
  resizeMode: 'flex',
  showSelectAllCheckBox: true,
  allowOneExpandedRow: true,
  enableTooltips: false,
  disableRowDeactivation: false,
  disableRowDeselection: false,
  sizeColumnsEqually: false,
  expandableRow: false,
  exportConvertNegative: false,
  columnGroups: null,
  treeGrid: false,
  onPostRenderCell: null,
  onDestroyCell: null,
  onEditCell: null,
  onExpandRow: null,
  onExpandChildren: null,
  onCollapseChildren: null,
  onKeyDown: null,
  emptyMessage: {
    get title() {
      return translate('NoData', true) ?? 'No Data Available';
    },
    info: '',
    icon: 'icon-empty-no-data-new',
    height: null,
  },
  searchExpandableRow: true,
  allowChildExpandOnMatchOnly: false,
  allowChildExpandOnMatch: false,
  activeCheckboxSelection: false,
  dblClickApply: false,
  attributes: null,
  allowPasteFromExcel: false,
  fallbackImage: 'insert-image',
  fallbackSize: { height: 40, width: 40 },
  fallbackTooltip: { content: 'Image could not load', delay: 200 },
  headerBackgroundColor: 'dark',
};
