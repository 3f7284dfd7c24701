import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { type Given, parseSettings } from '../../core/settings';
import type { ListFilter } from '../../fields/listfilter/ListFilter';
import type { Pager, PagingInfo } from '../../navigation/pager/Pager';
import '../../overlays/popupmenu/PopupMenu';
import { EmptyMessage } from '../emptymessage/EmptyMessage';
import * as data from './data';
import { entriesOf } from './entries';
import * as keys from './keys';
import { forgetMarks, type SourcePage } from './marks';
import { bindPointer } from './pointer';
import { clearRows, markPart } from './rows';
import * as search from './search';
import * as selection from './selection';
import { LISTVIEW_DEFAULTS, type ListRecord, type ListViewSettings } from './settings';
import { type SortState, setSortColumn, sortFunction } from './sorting';
import { bindToolbar, stopToolbar } from './toolbar';
import './ListView.css';

export { LISTVIEW_DEFAULTS, type ListViewSettings } from './settings';

const TEXT_TEMPLATE = '{{#dataset}}<li>{{text}}</li>{{/dataset}}';

/** Creates or updates a list view. What the element says wins over what the caller gives. */
function plugin(element: HTMLElement, given?: Given<ListViewSettings>): void {
  const { dataset, tmpl: template } = element.dataset;
  const settings = {
    ...given,
    ...parseSettings(element),
    ...(dataset && { dataset }),
    ...(template && { template }),
  };
  if (!controlOf(element, 'listview')?.updated(settings)) new ListView(element, settings);
}

/** A list of records drawn through a template, with selection, search, paging and sorting. */
@control('listview', LISTVIEW_DEFAULTS, { selector: '.listview', plugin })
export class ListView extends Control<ListViewSettings> {
  /** The row that is the tab stop. */
  focusItem = $();
  /** The selected rows that are drawn. */
  selectedItems: JQuery[] = [];
  /** The records of the selected rows, and after them those that a search or another page hides. */
  selectedRecords: (ListRecord | undefined)[] = [];
  activatedRecord: ListRecord | undefined;
  /** The record of each drawn row, also once the page has moved the row or changed the dataset. */
  drawn = new Map<HTMLElement, ListRecord | undefined>();
  readonly entries = entriesOf(this);
  /** The position of the row that was selected last. */
  lastSelectedItem: number | undefined;
  lastSelectedRecord: ListRecord | undefined;
  searchTerm: string | undefined;
  /** The records that match the search term. */
  filteredDataset: ListRecord[] | undefined;
  listfilter: ListFilter | undefined;
  searchfield = $();
  pagerAPI: Pager | undefined;
  emptyMessageContainer = $();
  actionButton = $();
  /** The records of all pages that the list holds, or the matches of a search, and their order. */
  readonly list = { data: [] as ListRecord[], sort: {} as SortState };
  /** The page of the source that the dataset is. */
  sourcePage: SourcePage | undefined;
  /** Set from a question to the source until its answer. */
  isAwaitingRecords = false;
  /** Set by a list and detail layout while this is its list. */
  isControllingDetails?: boolean;
  /** The page that is shown, or on its way from the source. */
  askedPage: number | undefined;
  /** Set while the focus moves by a press or by the list itself, which then selects nothing. */
  isFocusing = false;
  showsToolbar = false;

  loadData = data.loadData;
  render = data.render;
  renderPager = data.renderPager;
  handlePageChange = data.handlePageChange;
  handlePageSizeChange = data.handlePageSizeChange;
  getTotals = data.getTotals;

  filter = search.filter;
  updateSearch = search.updateSearch;
  resetSearch = search.resetSearch;
  setSortColumn = setSortColumn;
  sortFunction = sortFunction;

  focus = keys.focus;
  select = selection.select;
  selectItemsBetweenIndexes = selection.selectItemsBetweenIndexes;
  deselectItemsBetweenIndexes = selection.deselectItemsBetweenIndexes;
  toggleAll = selection.toggleAll;
  deselectAll = selection.deselectAll;
  removeAllSelected = selection.removeAllSelected;
  activateItem = selection.activateItem;
  deactivateItem = selection.deactivateItem;
  toggleItemActivation = selection.toggleItemActivation;

  /** The whole dataset. */
  get records(): ListRecord[] {
    return Array.isArray(this.settings.dataset) ? this.settings.dataset : [];
  }
  /** The rows that are drawn, without the items of lists inside them. */
  get rows(): JQuery {
    const all = this.element.find('li, tbody > tr');
    return all.filter((_index, row) => !$(row).parentsUntil(this.element, 'li, tr').length);
  }
  get isSelectable(): boolean {
    return !!this.settings.selectable && this.settings.selectable !== 'false';
  }
  get isMultiple(): boolean {
    return this.settings.selectable === 'multiple' || this.settings.selectable === 'mixed';
  }
  get isDisabled(): boolean {
    return this.element.hasClass('is-disabled');
  }

  override settle(settings: ListViewSettings): ListViewSettings {
    const { selectable, selectOnfocus } = this.element[0]?.dataset ?? {};
    if (selectable) settings.selectable = selectable as ListViewSettings['selectable'];
    if (selectOnfocus) settings.selectOnFocus = Boolean(JSON.parse(selectOnfocus));
    if (typeof settings.dataset === 'string')
      settings.dataset = data.namedList(settings.dataset) ?? settings.dataset;
    return settings;
  }

  override build(): void {
    this.setup();
    this.refresh();
  }
  setup(): void {
    const { element, settings } = this;
    settings.pagesize = Number(element.attr('data-pagesize')) || settings.pagesize;
    element.removeAttr('data-pagesize');
    const items = element.filter('ul, ol').children('li');
    if (items.length && !settings.dataset.length) {
      settings.dataset = [...items.remove()].map((item) => ({ text: item.textContent }));
      settings.template ??= TEXT_TEMPLATE;
    }
    this.actionButton = element.closest('.card, .widget').find('.btn-actions').not(element.find('*')).first();
    if (!controlOf(this.actionButton, 'popupmenu')) this.childControl(this.actionButton, 'popupmenu');
    this.setAttr(element, { tabindex: -1, 'x-ms-format-detection': 'none' });
    data.syncPager(this);
    this.updateSearch();
    search.fitSearchBlock(this);
  }
  /** Brings the list in line with its settings, and draws it. */
  refresh(dataset?: ListRecord[]): void {
    const { element, settings } = this;
    const isHoverable = String(settings.hoverable) !== 'false';
    this.setClass(element, 'disable-hover', !isHoverable);
    this.setClass(element, 'is-selectable', this.isSelectable && isHoverable);
    markPart(this, element, 'listview');
    this.emptyMessageContainer = settings.emptyMessage
      ? new EmptyMessage($('<div>'), settings.emptyMessage).element
      : $();
    this.loadData(dataset);
  }
  override handleEvents(): void {
    this.entries.watch(this);
    keys.bindKeys(this);
    bindPointer(this);
    bindToolbar(this);
    const fromPager =
      (handle: (info: PagingInfo) => void) => (event: JQuery.TriggeredEvent, info: PagingInfo) => {
        if (this.element.is(event.target)) handle(info);
      };
    this.on(
      'page',
      fromPager((info) => this.handlePageChange(info)),
    );
    this.on(
      'pagesizechange',
      fromPager((info) => this.handlePageSizeChange(info)),
    );
    this.listen(document.body, 'resize', () => this.handleResize());
  }

  handleSearch(_event: unknown, field: JQuery): void {
    this.filter(field);
  }
  /** The pager has as many numbers as fit. */
  handleResize(): void {
    this.pagerAPI?.render();
  }
  getSelected(): JQuery {
    return this.rows.filter('.is-selected');
  }
  /** Makes a row the tab stop. The focus goes with it: a row without it cannot keep it. */
  setTabStop(row: JQuery): void {
    const old = this.focusItem.not(row);
    this.focusItem = keys.soleAnchor(this, row) ? row : row.attr('tabindex', 0);
    if (old[0] === document.activeElement) keys.focusQuietly(this, row);
    old.removeAttr('tabindex');
  }
  disable(): void {
    this.setClass(this.element, 'is-disabled');
    this.setAttr(this.element, { 'aria-disabled': true });
  }
  enable(): void {
    this.setClass(this.element, 'is-disabled', false);
    this.setAttr(this.element, { 'aria-disabled': null });
  }

  /** Whoever is in the list keeps his row, and a field in it its text, until he leaves. */
  override get isInUse(): boolean {
    return Boolean(this.element[0]?.contains(document.activeElement));
  }
  /** Draws the list anew and keeps its search and its page. There is no teardown, which would take the page's rows. */
  override updated(given?: Given<ListViewSettings>): this {
    if (!this.isStartedAgain && given?.selectable !== this.settings.selectable) {
      this.rows.removeClass('is-selected is-activated');
      forgetMarks(this);
    }
    const before = this.settings;
    this.merge(given);
    const pagingKeys = ['paging', 'pagesize', 'showPageSizeSelector', 'source'] as const;
    if (given?.pagerSettings || pagingKeys.some((key) => before[key] !== this.settings[key]))
      data.syncPager(this);
    this.updateSearch();
    this.refresh(given?.dataset ? this.records : undefined);
    return this;
  }
  override teardown(): this {
    stopToolbar(this);
    super.teardown();
    this.pagerAPI?.destroy();
    this.pagerAPI = undefined;
    clearRows(this);
    search.forgetSearch(this);
    this.selectedItems = [];
    forgetMarks(this);
    this.isAwaitingRecords = false;
    this.showsToolbar = false;
    return this;
  }
}
