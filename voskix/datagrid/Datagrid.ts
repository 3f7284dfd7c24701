import $ from 'jquery';
import { Control, control } from '../core/Control';
import { Environment } from '../core/Environment';
import type { Given } from '../core/settings';
import type { Pager } from '../navigation/pager/Pager';
import type { PopupMenu } from '../overlays/popupmenu/PopupMenu';
import * as activeCell from './activeCell';
import * as cells from './columns/cells';
import { type Column, type Formatter, fieldValue, type Pane, type Row } from './columns/column';
import * as columnGroups from './columns/columnGroups';
import * as columns from './columns/columns';
import * as header from './columns/header';
import * as textWidth from './columns/textWidth';
import * as widths from './columns/widths';
import * as counts from './counts';
import * as data from './data';
import * as events from './events';
import { formatters } from './formatters';
import { handleKeys } from './keys';
import * as lifecycle from './lifecycle';
import * as menus from './menus';
import * as paging from './paging';
import * as panes from './panes';
import { triggerDestroyCell } from './rows/cellControls';
import * as changes from './rows/changes';
import { type DrawnRow, refreshIndexes } from './rows/drawing';
import type { Line } from './rows/lines';
import { rowHtml } from './rows/markup';
import * as nodes from './rows/nodes';
import * as render from './rows/render';
import * as rowHeight from './rows/rowHeight';
import * as shape from './rows/shape';
import * as virtualRows from './rows/virtualRows';
import {
  type ColumnGroup,
  DATAGRID_DEFAULTS,
  type DatagridSettings,
  type FilterExpression,
  type PagingRequest,
  type SelectedRow,
  type SortState,
} from './settings';
import { appendToolbar, removeToolbar } from './toolbar';
import './Datagrid.css';

export type { Column, Row } from './columns/column';
export { DATAGRID_DEFAULTS, type DatagridSettings } from './settings';

/**
 * A table of records with pages, frozen columns, groups and trees, which can be sorted, filtered and edited.
 * This class is the table of contents; `rows/lines.ts` shows the way from the dataset to the page.
 */
@control('datagrid', DATAGRID_DEFAULTS)
export class Datagrid extends Control<DatagridSettings> {
  readonly isTouch = Environment.features.touch;
  readonly isSafari = $('html').hasClass('is-safari');
  readonly isWindows = navigator.userAgent.includes('Windows');
  readonly container = this.element;
  readonly buttonSelector =
    '.btn, .btn-secondary, .btn-primary, .btn-modal-primary, .btn-tertiary, .btn-icon, .btn-actions, .btn-menu, .btn-split';
  gridCount: number | undefined;
  uniqueId = lifecycle.uniqueId;

  // ---- Data

  /** The flat rows, while the dataset holds their groups. */
  originalDataset: Row[] | undefined;
  /** What a source has said in its last answer. */
  grandTotal: number | null = null;
  activePage: number | undefined;
  /** The number of a source's rows before the page that the grid holds. */
  rowOffset = 0;

  loadData = data.loadData;
  triggerSource = data.triggerSource;
  afterPaging = data.afterPaging;
  reshape = shape.reshape;
  setTreeDepth = shape.setTreeDepth;
  setTreeRootNodes = shape.setTreeRootNodes;
  getActiveDataset = shape.getActiveDataset;
  activeRows = shape.activeRows;
  rowData = shape.rowData;
  isRowDisabled = shape.isRowDisabled;
  calculateTotals = shape.calculateTotals;
  addToDataset = changes.addToDataset;
  addRow = changes.addRow;
  addRows = changes.addRows;
  removeRow = changes.removeRow;
  removeSelected = changes.removeSelected;
  updateRow = changes.updateRow;

  /** The rows without their groups. Those of a tree are its roots. */
  get flatRows(): Row[] {
    return this.originalDataset ?? this.settings.dataset;
  }

  // ---- Columns

  originalColumns: Column[] = [];
  originalColGroups: ColumnGroup[] | null | undefined;
  hasColSpans = false;
  defaultFormatter: Formatter = formatters.Text;
  cellPlans: cells.CellPlan[] | undefined;
  /** The cleaned form of the caller's markup, by the markup. */
  readonly cleaned = new Map<string, string>();

  fieldValue = fieldValue;
  formatValue = cells.formatValue;
  cellHtml = cells.cellHtml;
  columnSettings = columns.columnSettings;
  columnIdxById = columns.columnIdxById;
  visibleColumns = columns.visibleColumns;
  getContainer = columns.getContainer;
  setOriginalColumns = columns.setOriginalColumns;
  setInlineActionableMode = columns.setInlineActionableMode;
  updateColumns = columns.updateColumns;
  updateColumnGroup = columnGroups.updateColumnGroup;
  updateGroupHeadersAfterColumnReorder = columnGroups.updateGroupHeadersAfterColumnReorder;
  renderHeader = header.renderHeader;
  headerNodes = header.headerNodes;

  // ---- Widths

  /** The grid's width; 0 until it could be measured. */
  elemWidth = 0;
  widthSpecified = false;
  widthPixel = false;
  widthPercent = false;
  totalWidths: Record<Pane, number> = { left: 0, center: 0, right: 0 };
  stretchColumnIdx = -1;
  stretchColumnWidth = 0;
  /** The width that the columns leave over; negative when they overflow. */
  stretchColumnDiff = 0;
  canvas: HTMLCanvasElement | null = null;
  fontCached: string | undefined;
  fontHeaderCached: string | undefined;
  fontFamily: string | undefined;
  readonly widestTexts = new Map<Column, textWidth.WidestText>();

  columnWidth = widths.columnWidth;
  calculateColumnWidth = widths.calculateColumnWidth;
  columnNode = widths.columnNode;
  getStretchColumnIdx = widths.getStretchColumnIdx;
  calculateTextWidth = textWidth.calculateTextWidth;
  calculateTextRenderWidth = textWidth.calculateTextRenderWidth;
  getCellPadding = textWidth.getCellPadding;
  forgetWidths = textWidth.forgetWidths;

  // ---- Rows on the page

  /** The lines of the page, and those of them that are drawn: all, unless the grid is virtual. */
  lines: Line[] = [];
  drawn: DrawnRow[] = [];
  readonly drawnByNode = new WeakMap<Element, DrawnRow>();
  currentPageRows: { dataIndex: number }[] = [];
  groupArray: { group: number; node: number }[] = [];
  /** Whether a group is open, once the user has opened or closed it. */
  readonly groupStates = new WeakMap<Row, boolean>();
  rowSpans: unknown[] = [];
  runningCount = 0;
  visibleRowCount = 0;
  virtualRange: virtualRows.VirtualRange | undefined;

  rowHtml = rowHtml;
  refreshIndexes = refreshIndexes;
  triggerDestroyCell = triggerDestroyCell;
  clearCache = render.clearCache;
  renderRows = render.renderRows;
  renderRow = render.renderRow;
  afterRender = render.afterRender;
  rerender = render.rerender;
  setAlternateRowShading = render.setAlternateRowShading;
  cacheVirtualStats = virtualRows.cacheVirtualStats;
  isRowVisible = virtualRows.isRowVisible;
  setVirtualHeight = virtualRows.setVirtualHeight;
  renderWindow = virtualRows.renderWindow;
  rowHeight = rowHeight.rowHeight;
  setRowHeightClass = rowHeight.setRowHeightClass;
  refreshSelectedRowHeight = rowHeight.refreshSelectedRowHeight;

  lineOf = nodes.lineOf;
  dataRowIndex = nodes.dataRowIndex;
  actualRowIndex = nodes.actualRowIndex;
  visualRowIndex = nodes.visualRowIndex;
  dataRowNode = nodes.dataRowNode;
  actualRowNode = nodes.actualRowNode;
  visualRowNode = nodes.visualRowNode;
  rowNodes = nodes.actualRowNode;
  rowNodesByDataIndex = nodes.dataRowNode;
  cellNode = nodes.cellNode;
  pagingRowIndex = nodes.pagingRowIndex;
  actualPagingRowIndex = nodes.actualPagingRowIndex;
  calculatePagerInfo = nodes.calculatePagerInfo;

  // ---- Pages, counts and the toolbar

  pagerAPI: Pager | undefined;
  pagerId: string | undefined;
  /** The page and page size that were last drawn or asked for. */
  shownPageKey = '';
  /** The stored page on which the pager is to begin. */
  savedActivePage: number | string | undefined;
  recordCount = 0;
  filteredCount = 0;
  lastCount = 0;
  emptyMessageContainer = $();
  toolbar = $();
  contextualToolbar = $();
  removeToolbarOnDestroy = false;

  appendToolbar = appendToolbar;
  handlePaging = paging.handlePaging;
  attachPagingEvents = paging.attachPagingEvents;
  render = paging.render;
  renderPager = paging.renderPager;
  pagerRefresh = paging.pagerRefresh;
  displayCounts = counts.displayCounts;
  countFilteredOut = counts.countFilteredOut;
  setEmptyMessage = counts.setEmptyMessage;
  checkEmptyMessage = counts.checkEmptyMessage;

  // ---- Pointer and keys

  activeCell: activeCell.ActiveCell = { node: null, cell: null, row: null };
  tabStop = $();
  openMenu: PopupMenu | undefined;

  handleKeys = handleKeys;
  triggerRowEvent = events.triggerRowEvent;
  setActiveCell = activeCell.setActiveCell;
  activateFirstCell = activeCell.activateFirstCell;
  closePrevPopupmenu = menus.closePrevPopupmenu;
  closePopupmenuOnPaging = menus.closePopupmenuOnPaging;

  // ---- Sorting, groups, selection and rows that open

  sortColumn: SortState = {};
  /** Makes every render sort first. */
  restoreSortOrder = false;
  _selectedRows: SelectedRow[] = [];
  lastSelectedRow: number | undefined;
  dontSyncUi = false;
  /** Keeps a render from emptying the selection of a source's page. */
  preventSelection = false;

  isRowSelected = (item?: Row): boolean => Boolean(item?._selected);
  declare setSortColumn?: (id: string, ascending?: boolean) => void;
  declare sortDataset?: () => void;
  declare setRowGrouping?: () => void;
  declare selectRow?: (index: number) => void;
  declare unselectRow?: (index: number, noSync?: boolean) => void;
  declare toggleRowSelection?: (row: JQuery, isDoubleClick?: boolean) => unknown;
  declare selectRowsBetweenIndexes?: (indexes: [number, number]) => void;
  declare selectAllRows?: () => void;
  declare unSelectAllRows?: () => void;
  declare unSelectAllRowsCurrentPage?: () => void;
  declare syncSelectedRows?: () => void;
  declare syncSelectedUI?: () => void;
  declare toggleRowActivation?: (row: JQuery) => void;
  declare toggleRowDetail?: (index: number) => void;
  declare toggleGroupChildren?: (row: JQuery) => void;
  declare toggleChildren?: (event: JQuery.TriggeredEvent, index: number) => void;

  // ---- Editing, errors and tooltips

  editor: object | null = null;
  quickEditMode = false;
  /** A cell has just changed, so a check box in it may animate. */
  wasJustUpdated = false;
  dirtyArray: unknown[] | undefined;
  nonVisibleCellErrors: { row: number; cell: number; message: string; type: string }[] = [];

  declare makeCellEditable?: (row: number, cell: number, event: JQuery.TriggeredEvent) => boolean | undefined;
  declare commitCellEdit?: () => void;
  declare handleEditKey?: (event: JQuery.KeyDownEvent) => boolean;
  declare updateCellNode?: (
    row: number,
    cell: number,
    value: unknown,
    isRenderOnly?: boolean,
    keepsContent?: boolean,
  ) => void;
  declare isCellDirty?: (row: number, cell: number) => boolean;
  declare saveDirtyRows?: () => void;
  declare restoreDirtyRows?: () => void;
  declare showNonVisibleCellErrors?: () => void;
  declare appendTooltip?: () => void;
  declare setupTooltips?: (hasRowStatus: boolean) => void;
  declare hideTooltip?: () => void;
  declare removeTooltip?: () => void;

  // ---- Filter, search and what the user arranges

  filterExpr: FilterExpression[] = [];
  filterRowRendered = false;
  /** The conditions that a new filter row is to be filled with. */
  savedFilter: FilterExpression[] | undefined;
  restoreFilter = false;

  declare filterRowHtml?: (column: Column, index: number) => string;
  declare attachFilterRowEvents?: () => void;
  declare filterConditions?: () => FilterExpression[];
  declare setFilterConditions?: (conditions: FilterExpression[]) => void;
  declare keywordSearch?: (text: string) => void;
  declare highlightSearchRows?: (text: string) => void;
  declare createDraggableColumns?: () => void;
  declare createDraggableRows?: () => void;
  declare getTargetHeight?: () => number;
  declare restoreColumns?: () => void;
  declare saveUserSettings?: () => void;
  declare restoreUserSettings?: () => void;

  // ---- Life cycle

  override settle(settings: DatagridSettings, { emptyMessage }: Given<DatagridSettings>): DatagridSettings {
    return {
      ...settings,
      frozenColumns: { expandRowAcrossAllCells: true, ...settings.frozenColumns },
      ...(emptyMessage && { emptyMessage }),
    };
  }
  override init(): this {
    super.init();
    this.raise('rendered', this.element, this.element.find('thead'), this.pagerAPI);
    return this;
  }
  override build(): void {
    lifecycle.build(this);
  }
  override handleEvents(): void {
    events.handleEvents(this);
    this.handleKeys();
  }
  /** Takes settings over and renders again. The panes stay unless `frozenColumns` is given. */
  override updated(given: Given<DatagridSettings> = {}, info?: PagingRequest): this {
    this.commitCellEdit?.();
    this.merge(given);
    lifecycle.applySettings(this, given, info);
    return this;
  }
  override teardown(): this {
    this.closePrevPopupmenu();
    this.removeTooltip?.();
    panes.removePanes(this);
    removeToolbar(this);
    panes.destroyControlsIn(...this.contextualToolbar);
    this.canvas = null;
    return super.teardown();
  }
  override destroy(): this {
    super.destroy();
    this.element.off();
    return this;
  }

  // ---- Panes

  panes: panes.PaneParts[] = [];
  hasLeftPane = false;
  hasRightPane = false;
  scrollLeft = 0;
  scrollTop = 0;

  firstRender = panes.firstRender;
  handleScrollY = panes.handleScrollY;
  hasScrollbarY = panes.hasScrollbarY;
  setScrollClass = panes.setScrollClass;

  pane(name: Pane): panes.PaneParts | undefined {
    return this.panes.find((each) => each.name === name);
  }
  /** The cells above the columns' headers. */
  get colGroups(): JQuery {
    return $(this.panes.map(({ table }) => table))
      .children('thead')
      .find('[data-group]');
  }
  get bodyWrapperLeft(): JQuery {
    return $<HTMLElement>(this.pane('left')?.wrapper ?? []);
  }
  get bodyWrapperCenter(): JQuery {
    return $<HTMLElement>(this.pane('center')?.wrapper ?? []);
  }
  get bodyWrapperRight(): JQuery {
    return $<HTMLElement>(this.pane('right')?.wrapper ?? []);
  }
  get tableLeft(): JQuery {
    return $<HTMLElement>(this.pane('left')?.table ?? []);
  }
  get table(): JQuery {
    return $<HTMLElement>(this.pane('center')?.table ?? []);
  }
  get tableRight(): JQuery {
    return $<HTMLElement>(this.pane('right')?.table ?? []);
  }
  get tableBodyLeft(): JQuery {
    return $<HTMLElement>(this.pane('left')?.body ?? []);
  }
  get tableBody(): JQuery {
    return $<HTMLElement>(this.pane('center')?.body ?? []);
  }
  get tableBodyRight(): JQuery {
    return $<HTMLElement>(this.pane('right')?.body ?? []);
  }
  get bodyColGroupLeft(): JQuery {
    return $<HTMLElement>(this.pane('left')?.colgroup ?? []);
  }
  get bodyColGroup(): JQuery {
    return $<HTMLElement>(this.pane('center')?.colgroup ?? []);
  }
  get bodyColGroupRight(): JQuery {
    return $<HTMLElement>(this.pane('right')?.colgroup ?? []);
  }
  get headerRowLeft(): JQuery {
    return $<HTMLElement>(this.pane('left')?.table.tHead ?? []);
  }
  get headerRow(): JQuery {
    return $<HTMLElement>(this.pane('center')?.table.tHead ?? []);
  }
  get headerRowRight(): JQuery {
    return $<HTMLElement>(this.pane('right')?.table.tHead ?? []);
  }
}
