import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import type { ListView } from '../../lists/listview/ListView';
import '../../navigation/cards/Cards.css';
import { isCollection } from '../../core/objects';
import { type ItemRecord, renumber } from '../listbuilder/entries';
import * as buttons from './buttons';
import * as datasets from './datasets';
import * as dragging from './dragging';
import { bindKeys } from './keys';
import * as loading from './loading';
import * as moving from './moving';
import { LIST_NAMES, type ListName, SWAPLIST_DEFAULTS, type SwapListSettings } from './settings';
import './SwapList.css';

export { SWAPLIST_DEFAULTS, type SwapListSettings } from './settings';

/** The container of a list, or its selector inside the swap list. */
export type Container = JQuery | HTMLElement | string;

/** Two or three lists between which items move: by buttons, by keys or by dragging. */
@control('swaplist', SWAPLIST_DEFAULTS, { selector: '.swaplist' })
export class SwapList extends Control<SwapListSettings> {
  /** The records of each list, in the order in which they are shown. */
  dataset: { available: ItemRecord[]; selected: ItemRecord[]; additional?: ItemRecord[] } = {
    available: [],
    selected: [],
  };
  readonly selections = moving.noSelections();
  readonly isTouch = Environment.features.touch;
  isAdditional = false;
  containers = $();
  actionButtons = $();
  selectedButtons = $();
  /** Selects the last button of each list, from which Tab leads into the list. */
  tabButtonsStr = '';
  /** The point inside the dragged item at which a finger took it. */
  offset: { x: number; y: number } | null = null;
  /** The selector of the part by which a mouse drags an item; without it, the whole item. */
  handle: string | null = null;
  targets = $();
  items = $();
  readonly dragElements = 'ul:not(.is-not-droppable), ul:not(.is-not-droppable) > li:not(.is-disabled)';
  readonly dragStart = 'dragstart.swaplist touchstart.swaplist gesturestart.swaplist';
  readonly dragEnterWhileDragging = 'dragenter.swaplist';
  readonly dragOverWhileDragging = 'dragover.swaplist touchmove.swaplist gesturechange.swaplist';
  readonly dragEnd = 'dragend.swaplist touchend.swaplist touchcancel.swaplist gestureend.swaplist';

  loadListview = loading.loadListview;
  getLvAutomationAttributes = loading.getLvAutomationAttributes;
  setElements = buttons.setElements;
  initDataset = datasets.initDataset;
  syncDataset = datasets.syncDataset;
  updateDataset = datasets.updateDataset;
  moveElements = moving.moveElements;
  setSelectionsItems = moving.setSelectionsItems;
  clearSelections = moving.clearSelections;
  afterUpdate = moving.afterUpdate;
  makeDraggable = dragging.makeDraggable;
  arrayIndexMove = arrayIndexMove;
  isCollection = isCollection;

  override build(): void {
    this.isAdditional = this.containerOf('additional').find('.listview').length > 0;
    this.setClass(this.element, 'swaplist');
    this.setClass(this.element, 'is-touch', this.isTouch);
    this.loadListview();
    this.initDataset();
    this.setElements();
    this.isMultiSelectClass();
    this.undo(() => this.clearSelections());
    const isAgain = this.isStartedAgain;
    this.after(0, () => {
      this.startItems(isAgain);
      if (isAgain) this.initSelected(this.settings.selectedClass, true);
      // The text of a search still stands in its field.
      for (const name of LIST_NAMES) {
        const list = this.listOf(this.containerOf(name));
        list?.filter(list.searchfield);
      }
    });
  }
  /** Makes the items draggable, and selects those that start selected. */
  startItems(isSilent = false): void {
    this.makeDraggable();
    this.initSelected(this.settings.availableClass, isSilent);
    this.initSelected(this.settings.additionalClass, isSilent);
  }
  override handleEvents(): void {
    buttons.bindButtons(this);
    bindKeys(this);
    dragging.bindDragging(this);
  }
  unbind(): this {
    this.off('click keydown .drag');
    this.clearSelections();
    return this;
  }
  override get isInUse(): boolean {
    return LIST_NAMES.some((name) => this.listOf(this.containerOf(name))?.isInUse);
  }
  /** The lists as they stand. Entries that are given for one replace all: an item must not stand in two. */
  override present(given?: Given<SwapListSettings>): Partial<SwapListSettings> {
    return LIST_NAMES.some((name) => given?.[name] !== undefined) ? {} : datasets.currentEntries(this);
  }

  containerOf(name: ListName): JQuery {
    return this.element.find(this.settings[`${name}Class`]).first();
  }
  resolve(container: Container): JQuery {
    return typeof container === 'string' ? this.element.find(container).first() : $(container);
  }
  nameOf(container: Container): ListName | undefined {
    return LIST_NAMES.find((name) => this.containerOf(name).is(this.resolve(container)));
  }
  listOf(container: Container): ListView | undefined {
    return controlOf(this.resolve(container).find('.listview'), 'listview');
  }
  /** The container whose list holds the first record. */
  getContainer(records: readonly ItemRecord[]): JQuery {
    const [first] = records;
    const name = first && LIST_NAMES.find((each) => this.dataset[each]?.includes(first));
    return name ? this.containerOf(name) : $();
  }
  getDataList(container: Container): ItemRecord[] {
    const name = this.nameOf(container);
    return (name && this.dataset[name]) ?? [];
  }
  /** Whether an item may stand in two lists: one of them keeps what leaves it. */
  get hasCopies(): boolean {
    return Object.values(this.settings.keepInList).some(Boolean);
  }
  isKeepInList(container: Container): boolean {
    const name = this.nameOf(container);
    return !!name && this.settings.keepInList[name];
  }

  initSelected(container: Container, isSilent = false): void {
    const list = this.listOf(container);
    for (const item of list?.rows.filter('[selected]').removeAttr('selected') ?? [])
      if (!item.matches('.is-selected, .is-disabled')) list?.select(item, isSilent);
  }
  unselectElements(list: ListView | undefined): void {
    list?.deselectAll();
  }
  isMultiSelectClass(): void {
    this.setClass(this.containers.find('.listview'), 'is-multiselect');
  }
  updateAttributes(listview: JQuery): void {
    renumber(controlOf(listview, 'listview')?.rows ?? $());
  }
  clearDropeffects(): void {
    this.setAttr(this.targets, { 'aria-dropeffect': 'none' });
  }
  isDragAndDropSupports(): boolean {
    return 'draggable' in document.documentElement;
  }
}
