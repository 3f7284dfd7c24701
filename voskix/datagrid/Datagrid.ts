import $ from 'jquery';
import { Control, control } from '../core/Control';
import { Environment } from '../core/Environment';
import type { Heirs } from '../core/Heirs';
import type { Given } from '../core/settings';
import type { Pager } from '../navigation/pager/Pager';
import type { HeldPage } from '../navigation/pager/state';
import type { Modal } from '../overlays/modal/Modal';
import type { PopupMenu } from '../overlays/popupmenu/PopupMenu';
import * as activeCell from './activeCell';
import * as columnChooser from './arranging/columnChooser';
import { createDraggableColumns } from './arranging/columnDragging';
import * as columnWidths from './arranging/columnWidths';
import * as dropTargets from './arranging/dropTargets';
import { createDraggableRowsGroupable } from './arranging/groupReorder';
import * as rowReorder from './arranging/rowReorder';
import * as userSettings from './arranging/userSettings';
import * as cells from './columns/cells';
import { type Column, type Formatter, fieldValue, type Pane, type Row } from './columns/column';
import * as columnGroups from './columns/columnGroups';
import * as columns from './columns/columns';
import * as header from './columns/header';
import * as textWidth from './columns/textWidth';
import { updateColumns } from './columns/updateColumns';
import * as widths from './columns/widths';
import * as counts from './counts';
import * as data from './data';
import { followColumns, followRows } from './editing/carryEdit';
import * as cellErrors from './editing/cellErrors';
import { updateCellNode } from './editing/cellUpdate';
import * as commit from './editing/commit';
import * as dirtyCells from './editing/dirtyCells';
import type { CellEditor, Edit } from './editing/Edit';
import * as editKeys from './editing/editKeys';
import * as errorArea from './editing/errorArea';
import * as opening from './editing/opening';
import * as rowStatus from './editing/rowStatus';
import { SinceAsked } from './editing/sinceAsked';
import * as validation from './editing/validation';
import { coerceValue } from './editing/values';
import * as events from './events';
import * as branches from './expansion/branches';
import { toggleRowDetail } from './expansion/details';
import * as frozenDetails from './expansion/frozenDetails';
import { exportGridToCsv, exportGridToExcel } from './export/excel';
import * as applying from './filtering/applyFilter';
import * as conditions from './filtering/conditions';
import { filterSetDatepicker } from './filtering/filterCells';
import * as filterMarkup from './filtering/filterMarkup';
import * as filterRow from './filtering/filterRow';
import * as keywordSearch from './filtering/keywordSearch';
import { formatters } from './formatters';
import { handleKeys } from './keys';
import * as lifecycle from './lifecycle';
import * as menus from './menus';
import * as paging from './paging';
import * as panes from './panes';
import { triggerDestroyCell } from './rows/cellControls';
import * as changes from './rows/changes';
import { type DrawnRow, refreshIndexes } from './rows/drawing';
import { entriesOf } from './rows/entries';
import { setRowGrouping } from './rows/grouping';
import type { Line } from './rows/lines';
import { rowHtml } from './rows/markup';
import * as nodes from './rows/nodes';
import * as render from './rows/render';
import * as rowHeight from './rows/rowHeight';
import * as shape from './rows/shape';
import * as sorting from './rows/sorting';
import * as virtualRows from './rows/virtualRows';
import * as activation from './selection/activation';
import * as entries from './selection/entries';
import * as markers from './selection/markers';
import * as selecting from './selection/selecting';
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
import * as tooltipContent from './tooltips/content';
import * as tooltips from './tooltips/tooltips';
import './Datagrid.css';
import './editing/editing.css';
import './arranging/arranging.css';
import './expansion/expansion.css';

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
  /** A source has sent rows: until then nobody knows whether there are any. */
  isAnswered = false;
  /** What a source has said in its last answer. */
  grandTotal: number | null = null;
  activePage: number | undefined;
  /** What the rows that are shown were asked for by; and whether a later question still has no answer. */
  heldQuery: Pick<Datagrid, 'sortColumn' | 'filterExpr'> | undefined;
  isAsking = false;
  sinceAsked = new SinceAsked();
  /** What the records become, while new rows take the place of theirs. */
  heirs: Heirs<Row> | undefined;
  /** The number of a source's rows before the page that the grid holds. */
  rowOffset = 0;

  loadData = data.loadData;
  updateDataset = data.loadData;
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
  updateColumns = updateColumns;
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
  pageFonts: { body: string; header: string } | undefined;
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
  /** The columns of the drawn cells. */
  drawnColumns: columns.ColumnKey[] = [];
  /** What was entered in the page's own fields, and the details that are open. */
  readonly entries = entriesOf(this);
  readonly drawnByNode = new WeakMap<Element, DrawnRow>();
  currentPageRows: { dataIndex: number }[] = [];
  groupArray: { group: number; node: number }[] = [];
  /** The group records that stand in the dataset's place. */
  groups: readonly Row[] = [];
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
  relist = render.relist;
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
  /** What the last pager held. The next one takes it over. */
  heldPage: HeldPage | undefined;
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
  /** The user has dragged rows since they were sorted. They keep that order until others come. */
  isArranged = false;
  /** Somebody has made an entry, and is still in the grid: new rows keep the places of those before them. */
  keepsOrder = false;
  /** Makes the next render sort first. */
  restoreSortOrder = false;
  _selectedRows: SelectedRow[] = [];
  /** The row that was selected last, from which Shift selects. */
  rangeStart: Row | undefined;
  get lastSelectedRow(): number | undefined {
    return selecting.rangeStartIndex(this);
  }
  lastActivated: Row | undefined;
  /** Keeps the contextual toolbar still while a caller selects row after row. */
  dontSyncUi = false;
  showsContextualToolbar: boolean | undefined;
  /** The rows were sorted or filtered since they were loaded: the next ones stand in other places. */
  hasNewOrder = false;

  isRowSelected = (item?: Row): boolean => Boolean(item?._selected);
  selectedRows = (): SelectedRow[] => this._selectedRows;
  setSortColumn = sorting.setSortColumn;
  setSortIndicator = sorting.setSortIndicator;
  sortDataset = sorting.sortDataset;
  sortFunction = sorting.sortFunction;
  setRowGrouping = setRowGrouping;

  selectRow = selecting.selectRow;
  selectRows = selecting.selectRows;
  selectNode = selecting.selectNode;
  selectRowsBetweenIndexes = selecting.selectRowsBetweenIndexes;
  selectAllRows = selecting.selectAllRows;
  toggleRowSelection = selecting.toggleRowSelection;
  unselectRow = selecting.unselectRow;
  unSelectAllRows = selecting.unSelectAllRows;
  unSelectAllRowsCurrentPage = selecting.unSelectAllRowsCurrentPage;
  getUniqueRowID = entries.getUniqueRowID;
  syncSelectedRows = entries.syncSelectedRows;
  syncSelectedRowsIdx = entries.syncSelectedRowsIdx;
  syncDatasetWithSelectedRows = entries.syncDatasetWithSelectedRows;
  getSelectedStatus = markers.getSelectedStatus;
  setNodeStatus = markers.setNodeStatus;
  syncHeaderCheckbox = markers.syncHeaderCheckbox;
  syncSelectedUI = markers.syncSelectedUI;
  activatedRow = activation.activatedRow;
  toggleRowActivation = activation.toggleRowActivation;
  activateAllRowNodes = activation.activateAllRowNodes;
  deactivateRowNode = activation.deactivateRowNode;
  deactivateAllRowNodes = activation.deactivateAllRowNodes;

  /** The rows of a tree whose opening or closing waits for an answer. */
  readonly awaitedBranches = new WeakSet<Row>();
  toggleChildren = branches.toggleChildren;
  toggleGroupChildren = branches.toggleGroupChildren;
  setExpandedInDataset = branches.setExpandedInDataset;
  toggleRowDetail = toggleRowDetail;
  adjustExpandRowHeight = frozenDetails.adjustExpandRowHeight;
  frozenExpandRowSetHeight = frozenDetails.frozenExpandRowSetHeight;
  frozenExpandRowAcrossAllCells = frozenDetails.frozenExpandRowAcrossAllCells;

  // ---- Editing

  /** The open editor, and the edit that it belongs to. */
  editor: CellEditor | null = null;
  edit: Edit | undefined;
  /** The record to which the user goes on from an edit. The commit may bring new rows. */
  goal: Row | undefined;
  /** The records that a pasted block goes over. Each cell that is written may bring new rows, and some without an heir. */
  pasted: readonly (Row | undefined)[] = [];
  /** The arrow keys commit a text and open the next row's. */
  quickEditMode = false;
  /** A cell has just changed, so a check box in it may animate. */
  wasJustUpdated = false;

  isCellEditable = opening.isCellEditable;
  makeCellEditable = opening.makeCellEditable;
  commitCellEdit = commit.commitCellEdit;
  commitCellEditUtil = commit.commitCellEditUtil;
  cancelCellEdit = commit.cancelCellEdit;
  settleCellEdit = commit.settleCellEdit;
  handleEditKey = editKeys.handleEditKey;
  setNextActiveCell = editKeys.setNextActiveCell;
  coerceValue = coerceValue;
  updateCellNode = updateCellNode;
  getEditorName = (editor?: CellEditor | null): string | undefined => editor?.name;

  // ---- Dirty cells, messages and row status

  dirtyCells: dirtyCells.DirtyCells = new WeakMap();
  /** The values of modified cells that the page was last told, and so saves. */
  reported = new Map<dirtyCells.DirtyCellEntry, unknown>();
  /** Set while an event tells the page of an edit. */
  isTellingOfEdit = false;
  /** The page has asked for the modified rows outside of such an event, and so saves them. */
  isSaving = false;
  nonVisibleCellErrors: errorArea.HiddenCellError[] = [];
  /** What validation knows of the cells of each record, by the column's id. */
  readonly cellStates = new WeakMap<Row, Map<columns.ColumnKey, cellErrors.CellState>>();
  /** The outcomes that wait to be shown. */
  checkedCells: validation.CheckedCell[] = [];

  get dirtyArray(): dirtyCells.DirtyArray | undefined {
    return dirtyCells.dirtyArrayOf(this);
  }
  /** Pages call these two around a change of their rows. The marks follow their records by themselves. */
  saveDirtyRows = (): void => undefined;
  restoreDirtyRows = (): void => undefined;
  addToDirtyArray = dirtyCells.addToDirtyArray;
  setDirtyCell = dirtyCells.setDirtyCell;
  setDirtyIndicator = dirtyCells.setDirtyIndicator;
  isCellDirty = dirtyCells.isCellDirty;
  isRowDirty = dirtyCells.isRowDirty;
  clearDirtyCell = dirtyCells.clearDirtyCell;
  clearDirty = dirtyCells.clearDirty;
  getModifiedRows = dirtyCells.getModifiedRows;
  validateCell = validation.validateCell;
  validateAll = validation.validateAll;
  showCellError = cellErrors.showCellError;
  clearCellError = cellErrors.clearCellError;
  showNonVisibleCellErrors = errorArea.showNonVisibleCellErrors;
  showNonVisibleCellErrorType = errorArea.showNonVisibleCellErrorType;
  clearNonVisibleCellErrors = errorArea.clearNonVisibleCellErrors;
  rowStatus = rowStatus.rowStatus;
  resetRowStatus = rowStatus.resetRowStatus;

  // ---- Tooltips

  tooltip = $();
  /** The classes that the tooltip has at every showing. */
  tooltipClasses = '';

  appendTooltip = tooltips.appendTooltip;
  setupTooltips = tooltips.setupTooltips;
  showTooltip = tooltips.showTooltip;
  hideTooltip = tooltips.hideTooltip;
  isGridtooltip = tooltips.isGridtooltip;
  removeTooltip = tooltips.removeTooltip;
  cacheTooltip = tooltipContent.cacheTooltip;
  removeTooltipData = tooltipContent.removeTooltipData;
  setUnit = tooltipContent.setUnit;

  // ---- Filter and search

  filterExpr: FilterExpression[] = [];
  filterRowRendered = false;
  /** The conditions that a new filter row is to be filled with, until others are applied. */
  savedFilter: FilterExpression[] | undefined;

  filterRowHtml = filterMarkup.filterRowHtml;
  filterButtonHtml = filterMarkup.filterButtonHtml;
  filterSetDatepicker = filterSetDatepicker;
  attachFilterRowEvents = filterRow.attachFilterRowEvents;
  toggleFilterRow = filterRow.toggleFilterRow;
  filterConditions = conditions.filterConditions;
  setFilterConditions = conditions.setFilterConditions;
  clearFilterFields = conditions.clearFilterFields;
  applyFilter = applying.applyFilter;
  clearFilter = applying.clearFilter;
  markFilteredRows = applying.markFilteredRows;
  setChildExpandOnMatch = applying.setChildExpandOnMatch;
  filterKeywordSearch = applying.filterKeywordSearch;
  setSearchActivePage = applying.setSearchActivePage;
  keywordSearch = keywordSearch.keywordSearch;
  highlightSearchRows = keywordSearch.highlightSearchRows;
  highlightKeyword = keywordSearch.highlightKeyword;
  exportToCsv = exportGridToCsv;
  exportToExcel = exportGridToExcel;

  // ---- What the user arranges

  draggableColumnTargets: dropTargets.ColumnDropTarget[] = [];
  draggableStatus: { startIndex?: number; endIndex?: number } = {};
  resizeHandle = $();
  /** The header on whose end the resize handle stands, and whether that is being dragged. */
  currentHeader = $();
  dragging = false;
  columnChooser: Modal | undefined;
  isColumnsChanged = false;

  createDraggableColumns = createDraggableColumns;
  setDraggableColumnTargets = dropTargets.setDraggableColumnTargets;
  getExtraTop = dropTargets.getExtraTop;
  getTargetHeight = dropTargets.getTargetHeight;
  setColumnWidth = columnWidths.setColumnWidth;
  createResizeHandle = columnWidths.createResizeHandle;
  hideColumn = columnChooser.hideColumn;
  showColumn = columnChooser.showColumn;
  syncExpandableRowColspan = columnChooser.syncExpandableRowColspan;
  personalizeColumns = columnChooser.personalizeColumns;
  /** A row or group of a grouped grid is being dragged. */
  isGroupDragged = false;
  /** Rows have come during a drag, and are not drawn yet. */
  isDrawnLate = false;
  createDraggableRows = rowReorder.createDraggableRows;
  reorderRow = rowReorder.reorderRow;
  createDraggableRowsGroupable = createDraggableRowsGroupable;
  saveUserSettings = userSettings.saveUserSettings;
  restoreUserSettings = userSettings.restoreUserSettings;
  restoreColumns = userSettings.restoreColumns;
  copyThenStringify = userSettings.copyThenStringify;
  columnsFromString = userSettings.columnsFromString;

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
    this.entries.watch(this);
    events.handleEvents(this);
    this.handleKeys();
  }
  /** Takes settings over and renders again. The panes stay unless `frozenColumns` is given. */
  override updated(given: Given<DatagridSettings> = {}, info?: PagingRequest): this {
    if (given.editable === false) this.settleCellEdit();
    if (given.dataset) followRows(this, given.dataset as Row[]);
    followColumns(this, (given.columns as Column[] | undefined) ?? this.settings.columns, () =>
      this.merge(given),
    );
    lifecycle.applySettings(this, given, info);
    this.heirs = undefined;
    return this;
  }
  override teardown(): this {
    this.settleCellEdit();
    this.checkedCells = [];
    errorArea.removeErrorArea(this);
    this.closePrevPopupmenu();
    columnChooser.closeColumnChooser(this);
    this.removeTooltip();
    panes.removePanes(this);
    removeToolbar(this);
    panes.destroyControlsIn(...this.contextualToolbar);
    this.canvas = null;
    return super.teardown();
  }
  override destroy(): this {
    super.destroy();
    this.element.off();
    lifecycle.unmarkRecords(this);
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
