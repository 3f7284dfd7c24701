import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import { deprecateMethod } from '../../core/deprecation';
import { stripHTML } from '../../core/sanitize';
import type { Given } from '../../core/settings';
import type { PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';
import * as keys from './keys';
import * as mirrors from './mirrors';
import { destroyMadeMenus, type MenuOwner } from './moreMenu';
import * as overflow from './overflow';
import * as parts from './parts';
import { watchRoom } from './room';
import * as selection from './selection';
import { type ContainerWidths, sizeContainers } from './sizes';
import './bars.css';
import './Toolbar.css';

export interface ToolbarSettings {
  rightAligned: boolean;
  /** The most buttons that a toolbar with a title shows, the more button among them. A search field counts, too. */
  maxVisibleButtons: number;
  /** Sizes the title and the button set against each other. */
  resizeContainers: boolean;
  /** Where the room is short, the title gives way first; false makes the buttons do so. */
  favorButtonset: boolean;
  moreMenuSettings?: Given<PopupMenuSettings> | null;
  /** Leaves the search field to the page: the toolbar neither starts nor destroys it. */
  noSearchfieldReinvoke: boolean;
  attributes: AutomationAttributes;
}
export const TOOLBAR_DEFAULTS: ToolbarSettings = {
  rightAligned: false,
  maxVisibleButtons: 3,
  resizeContainers: true,
  favorButtonset: true,
  moreMenuSettings: undefined,
  noSearchfieldReinvoke: false,
  attributes: null,
};

/** The wait for a search field to have shrunk. */
const COLLAPSE_MS = 150;

/** A title and a row of buttons. Those that do not fit leave the bar, and show in the menu of its more button. */
@control('toolbar', TOOLBAR_DEFAULTS, { selector: '.toolbar:not(.flex-toolbar)', refreshes: false })
export class Toolbar extends Control<ToolbarSettings> implements MenuOwner {
  /** The toolbar's position among those of the page. */
  id = 0;
  title = $();
  /** Whether the title is cut off. Only then does its tooltip show. */
  cutoffTitle = false;
  buttonset = $();
  more = $();
  moreMenu = $();
  buttonsetItems = $();
  /** The items of the button set, the title's buttons and the more button. */
  items = $();
  defaultMenuItems = $();
  /** The item that holds the tab stop. */
  activeButton = $();
  /** What had the focus when an item was pressed, as `placeInUse` tells it. */
  placeBefore: Element | undefined;
  /** Tells the next teardown to leave the search field. */
  keepSearchfield = false;
  readonly madeMenus: JQuery[] = [];

  buildAriaLabel = parts.buildAriaLabel;
  buildMoreActionsMenuItem = mirrors.buildMoreActionsMenuItem;
  refreshMoreActionsMenu = mirrors.refreshMoreActionsMenu;
  teardownMoreActionsMenuItem = mirrors.teardownMoreActionsMenuItem;

  handleClick = selection.handleClick;
  handleSelected = selection.handleSelected;
  handleTransferToMenuButtonItem = mirrors.handleTransferToMenuButtonItem;
  triggerSelect = selection.triggerSelect;

  handleKeys = keys.handleKeys;
  navigate = keys.navigate;
  setActiveButton = keys.setActiveButton;
  getFirstVisibleButton = keys.getFirstVisibleButton;
  getLastVisibleButton = keys.getLastVisibleButton;

  handleResize = overflow.handleResize;
  sizeContainers = sizeContainers;
  getButtonsetButtons = overflow.getButtonsetButtons;
  getVisibleButtons = overflow.getVisibleButtons;
  adjustMenuItemVisibility = overflow.adjustMenuItemVisibility;
  isItemOverflowed = overflow.isItemOverflowed;
  toggleMoreMenu = overflow.toggleMoreMenu;
  hasNoMoreButton = deprecateMethod(this.moreButtonIsDisabled, 'hasNoMoreButton()');

  get hasDefaultMenuItems(): boolean {
    return this.defaultMenuItems.length > 0;
  }
  get isHidden(): boolean {
    return this.element.is(':hidden, .is-hidden');
  }
  moreButtonIsDisabled(): boolean {
    return this.element.hasClass('no-actions-button');
  }
  moreButtonIsVisible(): boolean {
    return this.element.hasClass('has-more-button');
  }
  getItemText(button?: JQuery | null): string {
    return stripHTML(mirrors.getItemText(button));
  }

  setup(): this {
    if (this.settings.maxVisibleButtons <= 0)
      this.settings.maxVisibleButtons = TOOLBAR_DEFAULTS.maxVisibleButtons;
    return this;
  }
  override build(): this {
    this.setup();
    parts.buildParts(this);
    this.handleResize();
    if (this.element.prop('disabled')) this.disable();
    keys.setTabStops(this);
    this.ask('rendered');
    parts.reanimateSearchFields(this);
    return this;
  }
  override handleEvents(): this {
    const { element, items, more } = this;
    // Before all handlers of the item that is pressed.
    const notePlace = (): void => {
      this.placeBefore = selection.placeInUse(this);
    };
    element[0]?.addEventListener('click', notePlace, true);
    this.undo(() => element[0]?.removeEventListener('click', notePlace, true));
    this.listen(items, 'keydown', (event) => this.handleKeys(event));
    this.listen(items, 'click', (event) => this.handleClick(event));
    this.listen(
      items,
      'collapsed.searchfield',
      () => void this.after(COLLAPSE_MS, () => this.handleResize()),
    );
    this.listen(items.filter('.btn-menu, .btn-actions'), 'close', ({ currentTarget }) =>
      keys.returnFocus(this, $(currentTarget)),
    );
    this.listen(items, 'selected', (event, anchor?: JQuery) => {
      event.stopPropagation();
      if (anchor?.jquery) this.handleSelected(event, anchor);
    });
    this.listen(more, 'beforeopen', () => this.adjustMenuItemVisibility());
    this.on('updated', (event, given?: Given<ToolbarSettings>) => {
      event.stopPropagation();
      this.updated(this.element.is(event.target) && $.isPlainObject(given) ? given : undefined);
    });
    this.on('recalculate-buttons', (_event, widths?: ContainerWidths) => this.handleResize(widths));
    this.on('scrollup', () => void this.element.closest('.tab-container.module-tabs').scrollTop(0));
    watchRoom(this, this.element, () => this.handleResize());
    return this;
  }

  enable(): void {
    this.element.add(this.items).prop('disabled', false);
  }
  disable(): void {
    this.element.add(this.items).prop('disabled', true);
    controlOf(this.more, 'popupmenu')?.close();
  }

  override get isInUse(): boolean {
    return this.element.has('.is-open, .searchfield:focus').length > 0;
  }
  override updated(given?: Given<ToolbarSettings>): this {
    if (this.settings.noSearchfieldReinvoke || this.isStartedAgain) this.keepSearchfield = true;
    const explained = this.isStartedAgain ? this.items.filter('.has-open-tooltip') : $();
    const isMore = explained.is(this.more);
    const selected = this.items.filter('.is-selected');
    super.updated(given);
    this.setClass(selected, 'is-selected');
    controlOf(isMore ? this.more : explained, 'tooltip')?.show();
    return this;
  }
  override teardown(): this {
    super.teardown();
    if (!this.settings.noSearchfieldReinvoke && !this.keepSearchfield)
      for (const field of this.items.filter('.searchfield')) controlOf(field, 'searchfield')?.destroy();
    this.keepSearchfield = false;
    this.items = this.buttonsetItems = this.activeButton = $();
    return this;
  }
  override destroy(): void {
    super.destroy();
    destroyMadeMenus(this);
  }
}
