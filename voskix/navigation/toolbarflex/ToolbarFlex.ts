/*
 * Turns the elements of a bar into items and manages them as one widget with a single tab stop.
 * build() collects the items, gives each button set its control, picks the tab stop, renders, and
 * lets the contextual variant add its parts. Keys, clicks, menu copies and the contextual button
 * set are handled by functions from neighbouring modules, which are taken in as methods and work
 * on the state kept here. Items and sections exist only between build() and teardown().
 */
import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import { elementOf, type Target } from '../../core/elementOf';
import type { Given } from '../../core/settings';
import { uniqueId } from '../../core/uniqueId';
import { ButtonSet } from '../../overlays/buttonset/ButtonSet';
import type { PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';
import type { MenuSource } from '../../overlays/popupmenu/settings';
import * as mirrors from '../toolbar/mirrors';
import { destroyMadeMenus, type MenuOwner } from '../toolbar/moreMenu';
import type { ItemData, MenuEntry } from '../toolbarflexitem/records';
import { findItemType, TOOLBAR_ELEMENTS, ToolbarFlexItem } from '../toolbarflexitem/ToolbarFlexItem';
import * as contextual from './contextual';
import * as keys from './keys';
import '../toolbar/bars.css';
import './ToolbarFlex.css';

export interface ToolbarFlexSettings {
  /** Every item keeps its own tab stop, and the toolbar leaves keys and clicks to them. */
  allowTabs: boolean;
  attributes: AutomationAttributes;
  /** Gives the more menu further entries each time it opens. */
  beforeMoreMenuOpen: MenuSource | null;
  /**
   * Goes to the more button's menu alone. If beforeMoreMenuOpen is set, it replaces a beforeOpen
   * given here.
   */
  moreMenuSettings: Given<PopupMenuSettings> | null;
}
export const TOOLBAR_FLEX_DEFAULTS: ToolbarFlexSettings = {
  allowTabs: false,
  attributes: null,
  beforeMoreMenuOpen: null,
  moreMenuSettings: {},
};

type Listener = (event: JQuery.TriggeredEvent) => void;

/** A bar of sections with one tab stop. Items that stick out of their section show in the menu of its more button. */
@control('toolbarflex', TOOLBAR_FLEX_DEFAULTS, { key: 'toolbar-flex', selector: '.flex-toolbar' })
export class ToolbarFlex extends Control<ToolbarFlexSettings> implements MenuOwner {
  uniqueId = '';
  /**
   * In the order of the page, more button included.
   */
  items: ToolbarFlexItem[] = [];
  sections: HTMLElement[] = [];
  /**
   * The item last made the tab stop through the setter. While it is unset, the getter falls back
   * on the items' own flags.
   */
  trueFocusedItem: ToolbarFlexItem | undefined;
  trueDisabled = false;
  /** Set from Enter on an item until the key is let go, or its click is over. */
  clickByEnterKey = false;
  /** The handlers that are bound on the element. With `allowTabs` there are none. */
  keydownListener: Listener | undefined;
  keyupListener: Listener | undefined;
  clickListener: Listener | undefined;

  // The parts of a contextual toolbar.
  more = $();
  moreMenu = $();
  buttonset = $();
  buttonsetItems = $();
  toolBarItems = $();
  defaultMenuItems = $();
  /**
   * Emptied out by destroy() and not by teardown(), so these menus may outlast a rebuild.
   */
  readonly madeMenus: JQuery[] = [];

  /**
   * These functions use the toolbar as their this, so they must be called on it and not passed on
   * bare.
   */
  getItemText = mirrors.getItemText;
  buildMoreActionsMenuItem = mirrors.buildMoreActionsMenuItem;
  refreshMoreActionsMenu = mirrors.refreshMoreActionsMenu;
  teardownMoreActionsMenuItem = mirrors.teardownMoreActionsMenuItem;
  handleTransferToMenuButtonItem = mirrors.handleTransferToMenuButtonItem;
  renderButtonSet = contextual.renderButtonSet;

  handleKeydown = keys.handleKeydown;
  handleItemKeydown = keys.handleItemKeydown;
  /**
   * The same function as clearClickByEnter below: letting go of a key ends the state that Enter
   * set.
   */
  handleKeyup = keys.clearClickByEnter;
  handleClick = keys.handleClick;
  handleItemClick = keys.handleItemClick;
  clearClickByEnter = keys.clearClickByEnter;
  navigate = keys.navigate;
  keepTabStop = keys.keepTabStop;
  select = keys.select;

  get isContextual(): boolean {
    return this.element.hasClass('contextual-toolbar');
  }
  get hasDefaultMenuItems(): boolean {
    return this.defaultMenuItems.length > 0;
  }
  /**
   * Derived from sections, and so empty before build() and after teardown().
   */
  get buttonsets(): HTMLElement[] {
    return this.sections.filter((section) => section.matches('.buttonset'));
  }
  get buttonsetAPIs(): ButtonSet[] {
    // A section without a control adds nothing, as flatMap drops the empty array.
    return this.buttonsets.flatMap((section) => controlOf(section, 'buttonset') ?? []);
  }
  get searchfieldAPI(): VoskControls['searchfield'] | undefined {
    return controlOf(this.items.find((item) => item.type === 'searchfield')?.element, 'searchfield');
  }
  /** The item that holds the tab stop. */
  get focusedItem(): ToolbarFlexItem | undefined {
    return this.trueFocusedItem ?? this.items.find((item) => item.focused);
  }
  set focusedItem(chosen: ToolbarFlexItem | undefined) {
    // Setting undefined changes nothing, so the tab stop can be moved this way but not given up.
    if (!chosen || !this.items.length) return;
    // With items A, B and C and B chosen, only B is focused; with allowTabs all three stay so.
    for (const item of this.items) item.focused = item === chosen || item.settings.allowTabs;
    this.trueFocusedItem = chosen;
  }
  get hasFocusableItems(): boolean {
    return this.items.some((item) => item.focusable);
  }
  /** Whether the toolbar may move the focus: it has it, or nobody has. */
  get canManageFocus(): boolean {
    const focus = document.activeElement;
    // The body has the focus when no element has it.
    if (focus === document.body || this.element[0]?.contains(focus)) return true;
    // A search field is asked through its control, which may count as focused when the active
    // element stands outside the toolbar.
    return this.items.some((item) => controlOf(item.element, 'searchfield')?.isFocused);
  }
  get overflowedItems(): ToolbarFlexItem[] {
    return this.items.filter((item) => item.overflowed);
  }
  get disabled(): boolean {
    return this.trueDisabled;
  }
  set disabled(value: boolean) {
    this.trueDisabled = value;
    this.setClass(this.element, 'is-disabled', value);
  }

  override build(): void {
    const { allowTabs, attributes, beforeMoreMenuOpen: beforeOpen, moreMenuSettings } = this.settings;
    this.uniqueId = uniqueId(this.element, 'toolbar-flex');
    this.items = this.getElements().map((element) => {
      const isMore = element.matches('.btn-actions');
      // The spread of beforeOpen comes last so that it wins; null spreads to nothing and leaves
      // the menu settings alone.
      const componentSettings: Record<string, unknown> = isMore
        ? { ...moreMenuSettings, ...(beforeOpen && { beforeOpen }) }
        : {};
      const settings = { toolbarAPI: this, componentSettings, allowTabs, attributes };
      // An element that already carries an item keeps that same object through a rebuild, so
      // references held elsewhere stay valid.
      return (
        controlOf(element, 'toolbarflexitem')?.updated(settings) ?? new ToolbarFlexItem(element, settings)
      );
    });
    this.sections = this.element.find('.toolbar-section').get();
    for (const section of this.buttonsets) {
      const present = controlOf(section, 'buttonset');
      // The set may have been started before the page's buttons were complete, so it looks for
      // them again.
      if (present) present.updated({ detectHTMLButtons: true }).detectHTMLButtons();
      else new ButtonSet(section, { detectHTMLButtons: true });
    }
    // Keeps the present holder, or else takes the first item even if that one is disabled.
    // keepTabStop() therefore runs at the very end, when rendering and the contextual parts have
    // settled which items can take the focus.
    if (!allowTabs) this.focusedItem = this.items.find((item) => item.focused) ?? this.items[0];
    this.render();
    if (this.isContextual) contextual.buildContextual(this);
    this.keepTabStop();
  }
  render(): void {
    this.setAttr(this.element, { role: 'toolbar' });
    // A class that the page wrote itself is kept, which a plain false would remove; trueDisabled
    // is not changed by it.
    this.setClass(this.element, 'is-disabled', this.trueDisabled || this.element.hasClass('is-disabled'));
    this.mark(this.element);
    // The more button comes last, since it copies the menus of the others.
    const isMore = (item: ToolbarFlexItem): number => Number(item.type === 'actionbutton');
    // toSorted() works on a copy and keeps equal items in order: A, more, B renders as A, B, more,
    // while items stays as it was.
    for (const item of this.items.toSorted((a, b) => isMore(a) - isMore(b))) item.render();
  }
  override handleEvents(): void {
    // With allowTabs nothing is bound, and each item answers its own keys and clicks.
    if (!this.settings.allowTabs) keys.bindKeysAndClicks(this);
    this.on('collapsed-responsive', (event, steps: number) => {
      // Keeps the event from a toolbar or other listener further out, which would move its own
      // focus as well.
      event.stopPropagation();
      this.navigate(steps, undefined, true);
    });
  }

  /** The elements that become items, in the order of the page. What stands in a menu belongs to that menu. */
  getElements(): HTMLElement[] {
    // One joined selector returns each element once and in page order, which separate searches per
    // type would not.
    const candidates = this.element.find(TOOLBAR_ELEMENTS.map((row) => row.selector).join());
    return candidates.not('.popupmenu *').get().filter(findItemType);
  }
  getItemFromElement(given: ToolbarFlexItem | Target): ToolbarFlexItem {
    if (given instanceof ToolbarFlexItem) return given;
    const element = elementOf(given);
    // An element contains itself, so both a button and the label inside it lead to the button's
    // item.
    const item = element && this.items.find((each) => each.element[0]?.contains(element));
    if (!item) throw new Error(`No Toolbar Item instance available for element ${element}.`);
    return item;
  }
  isItemOverflowed(given?: ToolbarFlexItem | Target): boolean {
    // Unlike getItemFromElement(), this does not throw: an unknown element, or an item of another
    // toolbar, counts as not overflowed.
    const item = given instanceof ToolbarFlexItem ? given : controlOf(elementOf(given), 'toolbarflexitem');
    return !!item && this.items.includes(item) && item.overflowed;
  }
  toPopupmenuData(): { noMenuWrap: true; menu: MenuEntry[]; hasIcons: boolean } {
    // An item without menu data drops out, and one that gives a list adds all its entries.
    const menu = this.items.flatMap((item) => item.toPopupmenuData() ?? []);
    return { noMenuWrap: true, menu, hasIcons: menu.some((entry) => entry.icon) };
  }
  toData(): { items: ItemData[] } {
    return { items: this.items.map((item) => item.toData()) };
  }

  override get isInUse(): boolean {
    return Boolean(this.searchfieldAPI?.isFocused) || this.element.has('.is-open').length > 0;
  }
  /** Builds the toolbar anew. The item that was chosen last stays marked. */
  override updated(given?: Given<ToolbarFlexSettings>): this {
    // Remembers elements and not items, because the list of items is built anew in between.
    const selected = this.items.filter((item) => item.selected).map(({ element }) => element[0]);
    super.updated(given);
    for (const item of this.items) if (selected.includes(item.element[0])) item.showSelected(true);
    return this;
  }
  override teardown(): this {
    super.teardown();
    for (const item of this.items) item.teardown();
    this.items = [];
    this.sections = [];
    // Without this, the next build would start with a tab stop on an item that may no longer
    // belong to the toolbar.
    this.trueFocusedItem = this.keydownListener = this.keyupListener = this.clickListener = undefined;
    return this;
  }
  override destroy(): void {
    // Read before the rest is destroyed, since teardown() empties the lists that both come from.
    const { items, buttonsetAPIs } = this;
    super.destroy();
    for (const item of items) item.destroy();
    destroyMadeMenus(this);
    // A set that is torn down first lets its buttons stand.
    for (const set of buttonsetAPIs) set.teardown().destroy();
  }
}
