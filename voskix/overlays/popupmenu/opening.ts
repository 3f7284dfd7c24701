/*
 * Moves a popup menu between closed and open. Opening passes the mount check and the beforeopen
 * question, may then leave through callSource or an iOS delay, which come back into open with a
 * flag set, and ends in show. There the other popups are closed, the list is marked and
 * positioned, and the listeners are bound. Closing goes through hide, which undoes the visible
 * state; close then announces it and only afterwards deals with destroying and focus. The isOpen
 * flag links the two halves.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { whenHidden } from '../../core/whenHidden';
import { clearLeftOver } from '../../page/away';
import { setExpanded } from '../aria';
import { pageFunction } from '../pageFunction';
import { bindDismissal, bindFrames } from './dismissal';
import { navigableItems, showStates } from './items';
import type { PopupMenu } from './PopupMenu';
import type { PointerPlace } from './settings';
import { bindSubmenuHover, closeSubmenus } from './submenus';

/** The wait until a click elsewhere closes the menu, so that the one that opened it cannot. */
const SETTLE_MS = 300;
const IOS_DELAY_MS = 400;
const ABOVE_HEADER = 9001;

/** Closes the other popups of the page: only one is open at a time. */
function closeOthers(menu: PopupMenu): void {
  const { element } = menu;
  // Nested lists are left out because a submenu belongs to the menu around it. The trigger that
  // show stored on the list leads back to its control, which stays open when the new trigger lies
  // inside that list.
  for (const list of $('.popupmenu.is-open').not('.popupmenu .popupmenu')) {
    const other = controlOf($(list).data('trigger'), 'popupmenu');
    if (other !== menu && !element.closest(list).length) other?.close();
  }
  controlOf(element, 'tooltip')?.hide();
  for (const field of $('.dropdown-wrapper > .dropdown.is-open'))
    controlOf($(field).parent().prevAll('select').first(), 'dropdown')?.closeList('cancel');
  const appMenu = $('.application-menu.is-open');
  if (appMenu.length && !element.add(menu.menu).closest(appMenu).length)
    $(document).triggerHandler('dismiss-applicationmenu');
}

export function open(
  this: PopupMenu,
  event?: PointerPlace | null,
  fromSource = false,
  delayed = false,
): void {
  if (!this.mount) return;
  if (!this.element.hasClass('autocomplete') && this.ask('beforeopen', this.menu, this) === false) return;
  // With a source nothing is shown yet: callSource calls open again with fromSource set once the
  // list is filled, so beforeopen is asked anew. On iOS the delayed flag keeps the second pass
  // from waiting again. The mount is tested once more because beforeopen handlers run in between.
  if (!fromSource && pageFunction(this.settings.beforeOpen)) this.callSource(event, true);
  else if (Environment.os.name === 'ios' && !delayed)
    this.after(IOS_DELAY_MS, () => this.open(event, fromSource, true));
  else if (this.mount) show(this, event);
}

function show(self: PopupMenu, event: PointerPlace | null | undefined): void {
  clearLeftOver();
  self.mount?.enterBody();
  closeOthers(self);
  self.detach();
  const { element, menu, wrapper, settings, mount } = self;
  self.isOpen = true;
  element.addClass('is-open');
  setExpanded(self, element, true);
  menu.addClass('is-open').data('trigger', element);
  mount?.setAttr(menu, { 'aria-hidden': 'false', 'aria-labelledby': element.attr('id') ?? null });
  if (element.hasClass('inverse')) mount?.setClass(wrapper, 'inverse');
  closeSubmenus(self, menu);
  showStates(self, menu, 'disabled');
  // Positioning measures the list, so the open class, the inverse style and the closed submenus
  // have to be in place first.
  self.position(event);
  if (element.closest('.header').length) wrapper.css('z-index', ABOVE_HEADER);

  bindFrames(self);
  self.handleKeys();
  bindSubmenuHover(self);
  // When the trigger gets hidden, the menu closes as cancelled and leaves the focus alone.
  self.waits.push(whenHidden(self, element, () => self.close(true, true)));
  if (settings.autoFocus)
    self.whileOpen(1, () => {
      // A selected item is highlighted in preference to the first navigable one.
      const items = navigableItems(menu);
      const selected = items.filter('.is-selected');
      self.highlight((selected.length ? selected : items).first().children('a'));
      self.ask('afteropen', menu);
    });
  self.whileOpen(SETTLE_MS, () => {
    bindDismissal(self, event);
    self.ask('open', menu);
  });
}

/** Takes an open menu off the screen, and tells nobody. */
export function hide(self: PopupMenu): void {
  const { element, menu, wrapper } = self;
  self.isOpen = self.keydownThenClick = self.holdingDownClick = false;
  self.detach();
  closeSubmenus(self, menu);
  self.wrapperPlace?.clearOldStyles();
  menu.removeClass('is-open').css({ height: '', width: '' }).find('li').removeClass('is-focused');
  self.mount?.setAttr(menu, { 'aria-hidden': 'true' });
  wrapper.css({ left: -999, height: '', width: '' });
  if (element.is('.popupmenu')) element.closest('.popupmenu-wrapper').prev('button').removeClass('is-open');
  self.setClass(element.removeClass('is-open'), 'is-open', false);
  setExpanded(self, element, false);
}

export function close(this: PopupMenu, isCancelled = false, noFocus = false): void {
  if (!this.isOpen) return;
  const { element, menu, settings } = this;
  // Has to be read here, because the next statement clears openedWithTouch.
  const wasLongPressedField = this.openedWithTouch && element.is('input');
  this.openedWithTouch = false;
  hide(this);
  this.ask('close', isCancelled);
  if (this.isOpen) return; // whoever heard that has opened it again
  // Destroying waits until the close event has been heard. The focus steps below still work, as
  // they use the references taken at the top.
  if (settings.trigger === 'immediate') this.destroy();

  if (wasLongPressedField) element.removeClass('longpress-target');
  if (wasLongPressedField || noFocus || isOverflowedColorButton(element)) return;
  if (Environment.features.touch || !this.hasFocusToReturn) return;
  if (typeof settings.returnFocus === 'function')
    settings.returnFocus(this, { triggerElement: element, menuElement: menu });
  else if (settings.returnFocus) element[0]?.focus();
}

/** Whether the trigger is an editor's colour button that has moved into the more menu of its toolbar. */
function isOverflowedColorButton(trigger: JQuery): boolean {
  if (!trigger.hasClass('colorpicker-editor-button')) return false;
  const neighbours = [...trigger.closest('.flex-toolbar').find('*')];
  const items = neighbours.map((each) => controlOf(each, 'toolbarflexitem'));
  // One overflowed colour picker anywhere in the toolbar is enough; it need not be this trigger's
  // own item.
  return items.some((item) => item?.type === 'colorpicker' && item.overflowed);
}
