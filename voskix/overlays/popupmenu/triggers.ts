// How the trigger opens its menu.
import $ from 'jquery';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import '../../page/LongPress';
import type { PopupMenu } from './PopupMenu';
import type { PopupMenuSettings } from './settings';

const MAIN_BUTTON = 0;
const SECONDARY_BUTTON = 2;

const isMobile = (): boolean => ['android', 'ios'].includes(Environment.os.name);

/** Answers a click, a right click or a long press. */
function press(menu: PopupMenu, event: JQuery.TriggeredEvent, highestButton: number): void {
  const { element } = menu;
  if (menu.keydownThenClick) {
    menu.keydownThenClick = false;
    return;
  }
  if ((event.button ?? MAIN_BUTTON) > highestButton || element.is(':disabled, [disabled]')) return;
  event.stopPropagation();
  if (element.hasClass('is-disabled')) return;
  // The touch that began a long press is long over, and can no longer be refused.
  if (event.type !== 'touchstart') event.preventDefault();
  const { isOpen, openedWithTouch } = menu;
  if (isOpen) menu.close();
  if (isOpen && menu.settings.trigger !== 'rightClick') return;
  menu.holdingDownClick = isMobile();
  menu.openedWithTouch = openedWithTouch;
  menu.open(event);
}

function bindLongPress(menu: PopupMenu): void {
  let isHeld = false;
  menu.on('touchstart.noPreventDefault', (event) => {
    menu.setClass(event.target, 'longpress-target');
    if (Environment.os.name === 'ios' && !event.target.matches('input')) event.preventDefault();
  });
  menu.on('touchend touchcancel', (event) => {
    menu.setClass(event.target, 'longpress-target', false);
    // Lifting the finger must not also be a click, which would close the menu or choose the item under it.
    if (isHeld) event.preventDefault();
    isHeld = false;
  });
  menu.on('longpress', (event, touch?: JQuery.TriggeredEvent) => {
    event.stopPropagation();
    isHeld = menu.openedWithTouch = true;
    press(menu, touch ?? event, SECONDARY_BUTTON);
  });
}

function bindKeys(menu: PopupMenu): void {
  const { element } = menu;
  menu.on('keydown', (event) => {
    const isOwnKey = menu.settings.trigger === 'click' && element.is(event.target);
    const isActivation = isOwnKey && (event.key === 'Enter' || event.key === ' ');
    if (!isActivation && !(event.key === 'F10' && event.shiftKey)) return;
    if (element.is(':disabled, .is-disabled')) return;
    if (!isActivation || (event.key === ' ' && !element.is('button, input'))) event.preventDefault();
    menu.open(event);
    if (!isActivation) return;
    // Not every key is followed by a click, and the next true click must not be taken for it.
    menu.keydownThenClick = true;
    menu.off('.click-key');
    menu.listen(document, 'keyup.click-key', () => {
      menu.off('.click-key');
      menu.after(0, () => Object.assign(menu, { keydownThenClick: false }));
    });
  });
}

export function bindTrigger(menu: PopupMenu): void {
  const { element, settings } = menu;
  const isPlain = !element.is('.autocomplete, ul.popupmenu');
  if (isPlain)
    menu.on('updated', (event, given?: Given<PopupMenuSettings>) => {
      event.stopPropagation();
      if (element.is(event.target)) menu.updated($.isPlainObject(given) ? given : undefined);
    });
  if (!menu.menu.length) return;

  if (settings.trigger === 'rightClick') {
    menu.listen(menu.wrapper, 'contextmenu', () => false);
    if (isMobile()) bindLongPress(menu);
    else
      menu.on('contextmenu', (event) => {
        event.preventDefault();
        press(menu, event, SECONDARY_BUTTON);
      });
  } else if (settings.trigger !== 'immediate') menu.on('click', (event) => press(menu, event, MAIN_BUTTON));
  menu.listen(menu.menu, 'dragstart', 'a', (event) => event.preventDefault());
  if (isPlain) bindKeys(menu);
}
