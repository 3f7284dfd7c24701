import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { elementOf, type Target } from '../../core/elementOf';
import { isHiddenByPage } from '../../core/hiddenByPage';
import type { Given } from '../../core/settings';
import { watchRoom } from '../toolbar/room';
import type { ToolbarFlex } from '../toolbarflex/ToolbarFlex';
import * as actionMenu from './actionMenu';
import { startComponent } from './component';
import { getToolbarItemType, type ItemComponent, type ItemType, TOOLBAR_COMPONENT_APIS } from './itemTypes';
import * as records from './records';
import * as selection from './selection';

export * from './itemTypes';

export interface ToolbarFlexItemSettings {
  /** These three have no effect: the element's own state counts. */
  disabled: boolean;
  readOnly: boolean;
  hidden: boolean;
  /** The settings of the control that the item starts on its element. */
  componentSettings?: { attributes?: AutomationAttributes; [setting: string]: unknown };
  /** The item keeps a tab stop of its own. */
  allowTabs: boolean;
  attributes: AutomationAttributes;
  toolbarAPI?: ToolbarFlex;
}
export const TOOLBAR_FLEX_ITEM_DEFAULTS: ToolbarFlexItemSettings = {
  disabled: false,
  readOnly: false,
  hidden: false,
  componentSettings: undefined,
  allowTabs: false,
  attributes: null,
};

/** What rounding may put an item beyond its section's edge. */
const TOLERANCE_PX = 0.5;

/** One button, link, box or search field of a flex toolbar. The toolbar makes all its items, then renders them. */
@control('toolbarflexitem', TOOLBAR_FLEX_ITEM_DEFAULTS, { refreshes: false })
export class ToolbarFlexItem extends Control<ToolbarFlexItemSettings> {
  readonly isToolbarFlexItem = true;
  type: ItemType | undefined;
  section = $();
  toolbar = $();
  trueSelected = false;
  /** The menu entry whose choice is being reported. After a click on a menu button it is the item itself. */
  selectedAnchor: JQuery | ToolbarFlexItem | undefined;
  /** The entry of the more menu that stands for this item. */
  actionButtonLink: JQuery | undefined;
  /** The entries that a more button has made for the other items. */
  predefinedItems = $();
  menuRendered = false;
  trueHasNoOverflowedItems = false;
  /** What the item has made and keeps over updates: its control, and a more button's list. */
  readonly made: { component?: ItemComponent; list?: JQuery } = {};

  triggerSelectedEvent = selection.triggerSelectedEvent;
  toPopupmenuData = records.toPopupmenuData;
  toData = records.toData;
  renderMoreActionsMenu = actionMenu.renderMoreActionsMenu;
  refreshMoreActionsMenu = actionMenu.refreshMoreActionsMenu;
  handleActionButtonBeforeOpen = actionMenu.refreshMoreActionsMenu;
  handleActionButtonResize = actionMenu.refreshMoreActionsMenu;
  linkToolbarItems = actionMenu.linkToolbarItems;
  unlinkToolbarItems = actionMenu.unlinkToolbarItems;
  teardownPredefinedItems = actionMenu.teardownPredefinedItems;

  constructor(element: Target, given?: Given<ToolbarFlexItemSettings>) {
    getToolbarItemType(elementOf(element)); // throws before the element is given an instance
    super(element, given);
  }

  get toolbarAPI(): ToolbarFlex | undefined {
    return (this.settings.toolbarAPI as ToolbarFlex | undefined) ?? controlOf(this.toolbar, 'toolbarflex');
  }
  get componentAPI(): ItemComponent | undefined {
    const name = this.type && TOOLBAR_COMPONENT_APIS[this.type];
    return name && controlOf(this.element, name);
  }
  get index(): number {
    return this.toolbarAPI?.items.indexOf(this) ?? -1;
  }
  get isSearch(): boolean {
    return this.type === 'searchfield' || this.type === 'toolbarsearchfield';
  }
  get hasMenu(): boolean {
    return this.type === 'menubutton' || this.type === 'actionbutton';
  }

  get focusable(): boolean {
    if (this.disabled) return false;
    if (this.type === 'searchfield') return true;
    return !(this.type === 'actionbutton' && this.hasNoOverflowedItems) && !this.overflowed && this.visible;
  }
  /** Whether the item holds the toolbar's tab stop. */
  get focused(): boolean {
    return this.element[0]?.tabIndex === 0;
  }
  set focused(value: boolean) {
    this.setAttr(this.element, { tabindex: value ? 0 : -1 });
  }
  get selected(): boolean {
    return this.trueSelected;
  }
  set selected(value: boolean) {
    this.showSelected(value);
    if (!value) return;
    this.triggerSelectedEvent();
    this.selectedAnchor = undefined;
  }
  /** Marks the item as selected or not, and tells nobody. */
  showSelected(value: boolean): void {
    this.trueSelected = value;
    this.setClass(this.element, 'is-selected', value);
  }
  get visible(): boolean {
    return !isHiddenByPage(this.element);
  }
  set visible(value: boolean) {
    this.element.add(this.isSearch ? this.element.parent() : []).toggleClass('hidden', !value);
  }
  get disabled(): boolean {
    return this.element.prop('disabled') === true;
  }
  set disabled(value: boolean) {
    this.element.prop('disabled', value);
    if (value) this.readOnly = false;
  }
  get hasReadOnly(): boolean {
    return this.element.prop('readOnly') !== undefined;
  }
  get readOnly(): boolean {
    return this.element.prop('readOnly') === true;
  }
  set readOnly(value: boolean) {
    if (this.hasReadOnly)
      this.element.prop(value ? { disabled: false, readOnly: true } : { readOnly: false });
  }
  /** Whether the item sticks out of its section. A contextual toolbar decides that itself, and marks the element. */
  get overflowed(): boolean {
    if (this.toolbarAPI?.isContextual) return this.element.hasClass('is-overflowed');
    const [inner, outer] = [this.element, this.section].map(([each]) => each?.getBoundingClientRect());
    if (!inner?.width || !outer) return false;
    return (isRTL() ? outer.left - inner.left : inner.right - outer.right) > TOLERANCE_PX;
  }
  get hasNoOverflowedItems(): boolean {
    return !this.componentAPI || this.trueHasNoOverflowedItems;
  }
  set hasNoOverflowedItems(value: boolean) {
    actionMenu.setEmpty(this, value);
  }

  show(): void {
    this.visible = true;
  }
  hide(): void {
    this.visible = false;
  }
  enable(): void {
    this.disabled = this.readOnly = false;
  }

  override init(): this {
    this.type = getToolbarItemType(this.element[0]);
    // A search field and a box stand in a wrapper or a label, inside their section.
    const section = this.element.closest('.toolbar-section');
    this.section = section.length ? section : this.element.parent();
    this.toolbar = this.section.parent();
    this.trueSelected = false;
    return this;
  }
  render(): void {
    if (this.disabled) this.readOnly = false;
    startComponent(this);
    this.renderMoreActionsMenu();
    this.refreshMoreActionsMenu();
    this.handleEvents();
  }
  override handleEvents(): void {
    this.off('.item');
    if (this.hasMenu || this.type === 'colorpicker')
      this.on('selected.item', (event, anchor?: JQuery | ToolbarFlexItem) =>
        selection.relay(this, event, anchor),
      );
    if (!this.settings.allowTabs) this.on('focus.item', (event) => this.handleFocus(event));
    if (this.type !== 'actionbutton') return;
    this.on('beforeopen.item', () => this.handleActionButtonBeforeOpen());
    this.on('show-submenu.item', (_event, entry: JQuery) => actionMenu.copySubmenu(this, entry));
    // An open menu is not refreshed, and a resize closes it only afterwards.
    this.on('close.item', () => this.refreshMoreActionsMenu());
    this.listen(this.toolbar, 'recalculate-buttons.item', () => this.refreshMoreActionsMenu());
    watchRoom(this, this.toolbar, () => this.handleActionButtonResize());
  }
  handleFocus({ target }: Pick<JQuery.TriggeredEvent, 'target'>): void {
    const { toolbarAPI } = this;
    if (toolbarAPI && this.element.is(target)) toolbarAPI.focusedItem = this;
  }

  override teardown(): this {
    super.teardown();
    this.teardownPredefinedItems();
    this.type = undefined;
    this.section = this.toolbar = $();
    this.trueSelected = this.menuRendered = this.trueHasNoOverflowedItems = false;
    return this;
  }
  override destroy(): void {
    const { component, list } = this.made;
    const isStartedHere = !!component && controlOf(this.element, component.key as 'button') === component;
    super.destroy();
    if (isStartedHere) component.destroy();
    controlOf(this.element, 'popupmenu')?.destroy();
    controlOf(this.element, 'searchfield')?.destroy();
    list?.remove();
  }
}
