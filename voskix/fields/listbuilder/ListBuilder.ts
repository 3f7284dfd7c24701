/*
 * Couples an inner list view, which draws and selects, with an ordered array of records, one for
 * each item. Building loads the list view, from the dataset or from markup already on the page,
 * then creates the records, and selects in a later turn. Adding, moving, deleting and renaming
 * come from sibling modules and run as methods of the builder. They raise a "before" event, wait
 * for its answer, and then change the markup and the records together. The records must keep the
 * order of the items, since positions are looked up in one and applied to the other.
 */
import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import { Control, control, controlOf } from '../../core/Control';
import { elementOf, type Target } from '../../core/elementOf';
import { watchFocus } from '../../core/focus';
import type { Given } from '../../core/settings';
import type { ListView } from '../../lists/listview/ListView';
import '../../lists/listview/ListView';
import { whenAnswered } from '../../core/answers';
import { isCollection } from '../../core/objects';
import type { Arrange } from '../../motion/arrange/Arrange';
import * as automation from './automation';
import * as changes from './changes';
import * as editing from './editing';
import {
  copyOf,
  drawnEntries,
  type Entry,
  entriesOf,
  type ItemRecord,
  nameRecords,
  ownList,
  readItem,
  renumber,
} from './entries';
import { LISTBUILDER_DEFAULTS, type ListBuilderSettings } from './settings';
import * as wiring from './wiring';
import './ListBuilder.css';

export { LISTBUILDER_DEFAULTS, type ListBuilderSettings } from './settings';

/** What the events tell about an item. */
export interface ItemEvent {
  index: number;
  data: ItemRecord;
  indexBeforeMove?: number;
}
/** An item, its position, "first" or "last". */
type Reference = Target | number | string;

const ORIGINAL = 'data-original-disabled';

/** An ordered list of texts that the user adds, renames, moves and deletes. Its "updated" is an event that it raises. */
@control('listbuilder', LISTBUILDER_DEFAULTS, { selector: '.listbuilder', restarts: true, refreshes: false })
export class ListBuilder extends Control<ListBuilderSettings> {
  listApi: ListView | undefined;
  arrangeApi: Arrange | undefined;
  /** The records of the items, in the order in which they are shown. */
  dataset: ItemRecord[] = [];
  topButtons = $();
  ul = $();
  /**
   * Gives one string of event names separated by spaces, beginning "arrangeupdate.listbuilder
   * aftergoup.listbuilder".
   */
  readonly updatedEventsStr = ['arrangeupdate', 'aftergoup', 'aftergodown', 'exiteditmode']
    .map((type) => `${type}.listbuilder`)
    .join(' ');
  /** Whether the items stand in the page's own markup. */
  private isWritten = false;
  /** The edit that is under way. */
  edit: editing.Edit | undefined;

  /**
   * These functions reach the builder through "this", so they must be called on it and not passed
   * around detached.
   */
  getLvAutomationAttributes = automation.getLvAutomationAttributes;
  updateLvAutomationAttributes = automation.updateLvAutomationAttributes;
  findAutomationAttributesItem = automation.findAutomationAttributesItem;
  setElements = wiring.setElements;
  addItem = changes.addItem;
  moveItemUp = changes.moveItemUp;
  moveItemDown = changes.moveItemDown;
  deleteItem = changes.deleteItem;
  editItem = editing.editItem;
  makeEditable = editing.makeEditable;
  commitEdit = editing.commitEdit;
  moveCursorToEnd = editing.moveCursorToEnd;
  arrayIndexMove = arrayIndexMove;
  isCollection = isCollection;

  /**
   * A drag puts a placeholder and a copy among the rows. Counting them would shift the positions
   * against the records.
   */
  get items(): JQuery {
    return this.listApi?.rows.not('.arrange-placeholder, .arrange-copy') ?? $();
  }
  get selectedItem(): JQuery {
    return this.items.filter('.is-selected').first();
  }

  override build(): void {
    this.setClass(this.element, 'listbuilder');
    this.loadListview().start();
    // Commits an open name when the control is taken down, so that the typed text still reaches
    // its record and the handlers.
    this.undo(() => editing.finishEdit(this));
  }
  override handleEvents(): this {
    wiring.bindHandlers(this);
    return this;
  }
  /** A name that is being typed is one of the entries that the list keeps. */
  override updated(given?: Given<ListBuilderSettings>): this {
    editing.finishEdit(this);
    return super.updated(given);
  }
  unbind(): this {
    return this.teardown();
  }

  /** The entries as they stand. Those that the page has written stay in its markup. */
  override present(): Partial<ListBuilderSettings> {
    return this.isWritten ? {} : { dataset: entriesOf(this.dataset) };
  }
  override get isInUse(): boolean {
    return this.edit !== undefined || Boolean(this.listApi?.isInUse);
  }

  loadListview(): this {
    const { dataset, template } = this.settings;
    const element = this.element.find('.listview').first();
    // Written items count only when the settings bring no entries; with both present, the dataset
    // wins.
    this.isWritten = !dataset.length && element.find('li').length > 0;
    const attributes = this.getLvAutomationAttributes('-listbuilder');
    // For written items the dataset and template are left out, so the list view is not handed an
    // empty dataset in place of the markup.
    element.listview({ selectable: 'single', attributes, ...(this.isWritten ? {} : { dataset, template }) });
    this.listApi = controlOf(element, 'listview');
    if (this.listApi) ownList(this, this.listApi);
    return this;
  }
  initDataset(): this {
    const { items } = this;
    // Pairs entries with drawn items by position. If there are none, as with written markup, the
    // records are read from the items themselves.
    const entries = drawnEntries(this.settings.dataset, items);
    this.dataset = items
      .get()
      .map((item, index) =>
        entries.length ? { ...copyOf(entries[index]), node: $(item) } : this.extractNodeData(item),
      );
    nameRecords(this.listApi, this.dataset);
    return this;
  }
  extractNodeData(item: JQuery | HTMLElement): ItemRecord {
    return readItem($(item), '.item-content');
  }
  updateDataset(dataset: Entry[]): void {
    const { listApi } = this;
    if (!listApi) return;
    // Must come before the new data is loaded, since the commit looks the edited item up among the
    // old records.
    editing.finishEdit(this);
    listApi.deselectItemsBetweenIndexes([0, this.items.length - 1]);
    // Has to be set before start, which reads the entries from the settings again.
    this.settings.dataset = dataset;
    // The list view has no template if it took over written items, and it needs one to draw the
    // new data.
    listApi.settings.template ??= this.settings.template;
    listApi.loadData(dataset);
    this.start();
    this.handleEvents();
  }
  /**
   * Run after a change of the items, so that their numbering and the role of the list fit what is
   * shown.
   */
  updateAttributes(): void {
    const { items } = this;
    renumber(items);
    this.ul.attr('role', items.is('[role="option"]') ? 'listbox' : 'list');
  }

  getDataByNode(item: Target): Partial<ItemEvent> {
    return this.recordOf(item) ?? {};
  }
  /**
   * Compares DOM nodes, so it holds wherever the item has moved. An unknown item gives index -1,
   * hence no data and undefined, which callers take as the sign to stop.
   */
  recordOf(item: Target): ItemEvent | undefined {
    const index = this.dataset.findIndex(({ node }) => node[0] === elementOf(item));
    const data = this.dataset[index];
    return data && { index, data };
  }
  /**
   * Raises a "before" event and makes the change: at once, or when the promise that a handler gave resolves. `isAwaited` says
   * that the user has not gone on meanwhile.
   */
  offer(type: string, record: ItemEvent | undefined, change: (isAwaited: boolean) => void): void {
    const { listApi } = this;
    // Taken before the event is raised, so that a change of focus during the handlers or the wait
    // is noticed.
    const isAwaited = watchFocus();
    const goOn = (): void => {
      // Drops the change if the inner list view was replaced or removed while the answer was
      // awaited.
      if (controlOf(listApi?.element, 'listview') === listApi) change(isAwaited());
    };
    whenAnswered(this.ask(type, ...(record ? [record] : [])), goOn, () => {});
  }
  /** Raises one of the events that "updated" follows. Its handler is bound anew, so that it runs after the page's. */
  tellChange(type: string, record: Partial<ItemEvent>): void {
    wiring.bindUpdated(this);
    this.ask(type, record);
  }

  /**
   * The attribute is removed as it is read, so a later call does not select the same item again.
   */
  setSelected(): this {
    for (const item of this.items.filter('[selected]').removeAttr('selected')) this.select(item);
    return this;
  }
  /**
   * A click toggles the selection, so an item that is already selected is left out; clicking it
   * would unselect it.
   */
  select(reference: Reference): void {
    this.getListItem(reference)?.not('.is-selected').trigger('click');
  }
  unselect(reference: Reference): void {
    this.getListItem(reference)?.filter('.is-selected').trigger('click');
  }
  /**
   * Tries an element first, which must lie within this list. Otherwise the text is read: "LAST"
   * gives the last item, "2" the third, and "abc" or a position beyond the end gives undefined.
   */
  getListItem(reference: Reference): JQuery | undefined {
    const { items } = this;
    const element = elementOf(reference);
    if (element) return this.ul.has(element).length ? $(element) : undefined;
    const text = String(reference).toLowerCase();
    const item = items[text === 'first' ? 0 : text === 'last' ? items.length - 1 : Number.parseInt(text, 10)];
    return item && $(item);
  }
  isElement(value: unknown): boolean {
    return elementOf(value) !== undefined;
  }

  disable(): void {
    if (this.element.hasClass('is-disabled')) return;
    editing.finishEdit(this);
    this.element.addClass('is-disabled');
    const buttons = this.element.find('.toolbar .buttonset button');
    // Marks the buttons that were disabled beforehand. With one of five marked, enabling later
    // frees the other four.
    buttons.filter('[disabled]').attr(ORIGINAL, 'disabled');
    buttons.attr('disabled', 'disabled');
    this.disableItems();
  }
  enable(): void {
    if (!this.element.hasClass('is-disabled')) return;
    this.element.removeClass('is-disabled');
    const buttons = this.element.find('.toolbar .buttonset button');
    buttons.not(`[${ORIGINAL}]`).removeAttr('disabled');
    this.items.not(`[${ORIGINAL}]`).removeClass('is-disabled').removeAttr('aria-disabled');
    // The marks go last, because the two filters above depend on them.
    buttons.add(this.items).removeAttr(ORIGINAL);
  }

  /** Takes over the items that the list view has drawn. */
  private start(): void {
    this.initDataset().setElements();
    // Items redrawn while the list is disabled have to be disabled as well.
    if (this.element.hasClass('is-disabled') && this.listApi?.settings.template) this.disableItems();
    // Postponed because selecting works by clicks, and after an update of the data the handlers
    // are bound only once this method has returned.
    this.after(0, () => this.setSelected());
  }
  private disableItems(): void {
    this.items.filter('.is-disabled').attr(ORIGINAL, 'is-disabled');
    this.items.addClass('is-disabled').attr('aria-disabled', 'true');
  }
}
