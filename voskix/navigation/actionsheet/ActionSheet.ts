/*
 * Offers the actions of a trigger in one of two forms and reports what the user did. A click on
 * the trigger or the tray leads to `open`, which picks the form. The handlers of either form come
 * back through `doSelect` or `doCancel`, which run the callback from the settings first and then
 * `close`. The sheet's elements are built for both forms, because a choice in the popup menu is
 * also passed on as a sheet button.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import type { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { breakpoints } from '../../page/breakpoints';
import * as markup from './markup';
import * as menuForm from './menuForm';
import { ACTION_SHEET_DEFAULTS, type ActionSheetSettings } from './settings';
import * as sheetForm from './sheetForm';
import './ActionSheet.css';

export { ROOT_ELEM_ID } from './markup';
export * from './settings';

/**
 * "cancel" raises `cancelled`; null and undefined both raise `close`.
 */
export type CloseReason = 'cancel' | null | undefined;

/** A short list of actions for a trigger: a sheet on narrow windows, a popup menu on wide ones. */
@control('actionsheet', ACTION_SHEET_DEFAULTS)
export class ActionSheet extends Control<ActionSheetSettings> {
  /** Holds the overlay, the tray and the sheet, and outlives `teardown`. */
  rootElem: HTMLElement | undefined;
  overlayElem: HTMLElement | undefined;
  actionSheetElem: HTMLElement | undefined;
  trayContainer: HTMLElement | undefined;
  trayBtn: HTMLElement | undefined;
  trayIconElem: HTMLElement | undefined;
  trayTextElem: HTMLElement | undefined;
  /**
   * True from the opening of the popup menu until its handlers are removed. `close` uses it to
   * tell the two forms apart.
   */
  hasPopupmenuEvents = false;
  /** The animation frame that an opening sheet waits for. */
  openingFrame = 0;

  /**
   * These functions take the sheet as `this`, so they must be called as its members.
   */
  render = markup.render;
  renderRootElems = markup.renderRootElems;
  renderTrayElement = markup.renderTrayElement;
  trayBreakpoint = markup.trayBreakpoint;
  trayTransform = markup.trayTransform;
  openPopupMenu = menuForm.openPopupMenu;
  closePopupMenu = menuForm.closePopupMenu;
  removePopupmenuEvents = menuForm.removePopupmenuEvents;
  addActionSheetOpenEvents = sheetForm.addActionSheetOpenEvents;
  removeActionSheetOpenEvents = sheetForm.removeActionSheetOpenEvents;

  get visible(): boolean {
    return this.hasOpenPopupMenu || !!this.rootElem?.classList.contains('engaged');
  }
  /**
   * Leaves out the cancel button, so that position n is action n of the settings. The popup menu
   * finds its button by that index.
   */
  get actionElems(): HTMLElement[] {
    return $(this.actionSheetElem ?? [])
      .children('button:not(.btn-cancel)')
      .get();
  }
  get popupmenuAPI(): PopupMenu | undefined {
    return controlOf(this.element, 'popupmenu');
  }
  get hasOpenPopupMenu(): boolean {
    return !!this.popupmenuAPI?.isOpen;
  }
  /**
   * With the default breakpoint, "responsive" gives the sheet at 766 px and the menu at 767 px.
   */
  get currentlyNeedsActionSheet(): boolean {
    const { displayAsActionSheet: when, breakpoint } = this.settings;
    return when === 'always' || (when === 'responsive' && breakpoints.isBelow(breakpoint));
  }

  override build(): void {
    this.render();
  }
  override handleEvents(): void {
    // Takes in the tray's button if there is one, so the tray must be rendered before the events
    // are bound.
    this.listen(this.element.add(this.trayBtn ?? []), 'click.trigger', () => {
      if (this.visible) return;
      this.open();
      this.trayTransform();
    });
    // A raised tray follows the sheet's new height; with nothing open it drops back to its place.
    this.listen(document.body, 'resize', () => {
      this.trayBreakpoint();
      if (this.visible) this.trayTransform();
      else $(this.trayContainer ?? []).css('transform', '');
    });
  }

  open(): void {
    if (this.visible) return;
    if (this.currentlyNeedsActionSheet) sheetForm.openSheet(this);
    else this.openPopupMenu();
  }
  /**
   * Does nothing when neither form is open, so it may be called at any time.
   */
  close(reason?: CloseReason, doFocus = false): void {
    if (this.hasPopupmenuEvents) {
      this.closePopupMenu(reason);
      $(this.trayContainer ?? []).css('transform', '');
      if (doFocus) this.focus();
    } else if (this.visible) void sheetForm.closeSheet(this, reason, doFocus);
  }
  cancel(doFocus = false): void {
    this.close('cancel', doFocus);
  }
  triggerCloseEvent(reason?: CloseReason): void {
    this.raise(reason === 'cancel' ? 'cancelled' : 'close', this.actionSheetElem);
  }

  /**
   * The callback runs before the closing, so it still finds the form open. `announce` stays false
   * for the popup menu, which raises its own `selected`.
   */
  doSelect(button: HTMLElement, announce = false, doFocus = false): void {
    const { onSelect } = this.settings;
    if (typeof onSelect === 'function') onSelect(button);
    this.close(null, doFocus);
    if (announce) this.raise('selected', button, undefined, true);
  }
  doCancel(button?: HTMLElement, announce = false, doFocus = false): void {
    const { onCancel } = this.settings;
    if (typeof onCancel === 'function') onCancel(button);
    this.cancel(doFocus);
    if (announce) this.raise('cancelled', button);
  }

  /** Focuses the first action of the open form, or else the trigger. */
  focus(): void {
    if (!this.settings.autoFocus) return;
    const menu = this.popupmenuAPI;
    const first = this.actionSheetElem?.querySelector('button');
    // During a close the form no longer counts as open, so the same call then leads to the
    // trigger.
    if (menu?.isOpen) menu.highlight(menu.menu.find('a'));
    else if (this.visible && first) {
      first.focus({ preventScroll: true });
      this.resetFocusState(first);
    } else this.element[0]?.focus();
  }
  resetFocusState(element: HTMLElement): void {
    // An element gets one hideFocus control, however often it is focused.
    if (!controlOf(element, 'hideFocus')) this.childControl(element, 'hideFocus');
    this.setClass(element, 'hide-focus');
  }
  setOverlayVisibility(): void {
    $(this.overlayElem ?? []).css('opacity', this.visible ? this.settings.overlayOpacity : '');
  }

  /**
   * Closes first, while the element fields are still set. Clearing `actionSheetElem` makes the
   * next `render` build a new sheet; the root and its overlay stay for it.
   */
  override teardown(): this {
    this.close();
    super.teardown();
    this.actionSheetElem = this.trayContainer = this.trayBtn = undefined;
    this.trayIconElem = this.trayTextElem = undefined;
    return this;
  }
  /**
   * The root isn't cleared by `teardown`, so it has to be taken out here.
   */
  override destroy(): void {
    super.destroy();
    this.rootElem?.remove();
  }
}
