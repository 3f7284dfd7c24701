import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { hasNoFocus } from '../../core/focus';
import { Locale } from '../../locale/Locale';
import type { Place } from '../../motion/place/Place';
import * as items from './items';
import * as keys from './keys';
import type { Mount } from './Mount';
import * as markup from './markup';
import * as opening from './opening';
import * as placement from './placement';
import * as records from './records';
import * as selection from './selection';
import { POPUPMENU_DEFAULTS, type PopupMenuSettings } from './settings';
import { callSource } from './source';
import * as submenus from './submenus';
import { bindTrigger } from './triggers';
import '../arrow.css';
import './PopupMenu.css';

export type { PopupMenuData, PopupMenuItemData } from './records';
export { POPUPMENU_DEFAULTS, type PopupMenuSettings } from './settings';

/**
 * A list of actions or choices that opens from a trigger: by a click, as a context menu, or at once.
 *
 *     closed ─► "beforeopen" ─► the source answers ─► shown ─► 1 ms: "afteropen" ─► 300 ms: "open" ─► "close"
 */
@control('popupmenu', POPUPMENU_DEFAULTS, {
  selector: '.btn-menu, .btn-actions, [data-popupmenu]',
  refreshes: false,
})
export class PopupMenu extends Control<PopupMenuSettings> {
  id = '';
  /** The list. */
  menu = $();
  wrapper = $();
  preExistingWrapper = false;
  /** The list in its wrapper, while the control has one. */
  mount: Mount | undefined;
  /** What stood before the list when it was moved to the body. */
  originalParent = $();
  predefinedItems = $();
  /** The items that the source has given. */
  ajaxContent = $();
  wrapperPlace: Place | undefined;

  isOpen = false;
  /** While set, the trigger's next click is ignored: a key has opened the menu already. */
  keydownThenClick = false;
  /** While set, the next touch or click outside is ignored: it is the end of the one that opened the menu. */
  holdingDownClick = false;
  openedWithTouch = false;
  /** Cancels the wait of a hovered submenu. */
  submenuOpenTimeout: (() => void) | undefined;
  /** The item whose submenu takes the focus when it shows. */
  enteredItem: JQuery | undefined;
  /** Steps that end what waits only while the menu is open. */
  readonly waits: (() => void)[] = [];

  setup = markup.setup;
  addMarkup = markup.addMarkup;
  getMaxMenuWidth = markup.getMaxMenuWidth;
  renderItem = records.renderItem;
  toData = records.toData;
  refreshMenuItem = records.refreshMenuItem;
  markupItems = items.markupItems;
  refreshHasIcons = items.refreshHasIcons;

  select = selection.select;
  isSelectable = selection.isSelectable;
  hasSelectableSeparator = selection.hasSelectableSeparator;
  getAdjacentSelectables = selection.getAdjacentSelectables;
  isInSingleSelectSection = selection.isInSingleSelectSection;
  isInMultiselectSection = selection.isInMultiselectSection;
  iconFilteringSetup = selection.iconFilteringSetup;
  iconFilteringUpdate = selection.iconFilteringSetup;
  handleItemClick = selection.handleItemClick;

  callSource = callSource;
  open = opening.open;
  close = opening.close;
  position = placement.position;
  getPositionFromEvent = placement.getPositionFromEvent;
  handleAfterPlace = placement.handleAfterPlace;
  openSubmenu = submenus.openSubmenu;
  showSubmenu = submenus.showSubmenu;
  handleKeys = keys.handleKeys;
  highlight = keys.highlight;

  /** The id that a list gets when it has none. */
  get idString(): string {
    return `popupmenu-${this.id}`;
  }
  get isFocused(): boolean {
    return $(document.activeElement ?? []).closest(this.element.add(this.menu)).length > 0;
  }
  /** Whether a closing menu gives the focus back. Who has gone on into a field would type into the menu's place. */
  get hasFocusToReturn(): boolean {
    const { activeElement } = document;
    const isOurs = this.element.is(activeElement ?? []) || this.menu[0]?.contains(activeElement);
    return isOurs || hasNoFocus();
  }
  get isRTL(): boolean {
    return Locale.isRTL();
  }

  override init(): this {
    super.init();
    if (this.settings.trigger === 'immediate') this.open(this.settings.eventObj);
    return this;
  }
  override build(): void {
    this.setup();
    this.addMarkup();
    this.iconFilteringSetup();
  }
  override handleEvents(): void {
    bindTrigger(this);
  }

  /** Notes the menu's present place as the one that its list goes back to. */
  setMenuOrgContainment(): void {
    this.mount?.notePlace();
  }
  /** Puts the list back at its noted place. */
  insertAtContainment(): void {
    this.mount?.putBack();
  }

  /** Starts a timer that ends when the menu closes; the result cancels it. */
  whileOpen(delayMs: number, run: () => void): () => void {
    const cancel = this.after(delayMs, run);
    this.waits.push(cancel);
    return cancel;
  }
  /** Ends the handlers and timers of an opening, and drops a submenu's answer that has not come yet. */
  detach(): void {
    this.off('.open');
    for (const cancel of this.waits.splice(0)) cancel();
    this.ticket('submenu');
    this.enteredItem = undefined;
  }
  /** Closes the menu when the page is resized: its trigger may have moved away. */
  handleCloseEvent(): void {
    this.close(true);
  }

  override teardown(): this {
    const { element, menu, mount } = this;
    const hadFocus = this.isOpen && menu.has(document.activeElement as Element).length > 0;
    if (this.isOpen) opening.hide(this);
    if (hadFocus && this.settings.returnFocus) element[0]?.focus();
    this.wrapperPlace?.destroy();
    super.teardown();
    this.ajaxContent.remove();
    this.ajaxContent = this.predefinedItems = $();
    this.mount = this.wrapperPlace = undefined;
    if (!mount) return this;
    const sharer = mount.leave(element);
    if (sharer) menu.data('trigger', sharer);
    else menu.removeData('trigger');
    return this;
  }
  override destroy(): void {
    const hadList = !!this.mount;
    super.destroy();
    if (!hadList) return;
    this.menu.triggerHandler('destroy');
    if (this.settings.removeOnDestroy) this.menu.add(this.preExistingWrapper ? this.wrapper : []).remove();
  }
}
