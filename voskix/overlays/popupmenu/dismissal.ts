// What closes an open menu from outside. The handlers are bound as ".open", and end with the opening.
import $ from 'jquery';
import { elementOf } from '../../core/elementOf';
import '../../page/breakpoints';
import { watchDistance } from '../places';
import type { PopupMenu } from './PopupMenu';
import type { PointerPlace } from './settings';

const CLOSE_DELAY_MS = 150;
const SECONDARY_BUTTON = 2;

function pressOutside(menu: PopupMenu, event: JQuery.TriggeredEvent): void {
  const { element, settings } = menu;
  if (event.button === SECONDARY_BUTTON) return;
  if (menu.holdingDownClick) {
    menu.holdingDownClick = false;
    return;
  }
  const target = $(event.target as HTMLElement);
  const isContextMenu = settings.trigger === 'rightClick';
  // A finger on the icon of a menu button must not close what the click that follows would open again.
  const isOnTrigger = settings.eventObj ? target.is(element) : target.closest(element).length > 0;
  if (isOnTrigger && !isContextMenu && settings.menu !== 'colorpicker-menu') return;
  // A press on an entry may have drawn it anew, as a toolbar's more menu does: the way there still has the menu.
  const way = (event.originalEvent?.composedPath() ?? []) as HTMLElement[];
  if (!target.closest('.popupmenu').length && !$(way).is('.popupmenu')) menu.close(true, isContextMenu);
  else if (target.hasClass('swatch')) menu.whileOpen(CLOSE_DELAY_MS, () => menu.close());
}

export function bindDismissal(menu: PopupMenu, openedBy?: PointerPlace | null): void {
  menu.listen(document, 'click.open touchend.open', (event) =>
    pressOutside(menu, event as JQuery.TriggeredEvent),
  );
  // On a phone it is the keyboard that resizes the page.
  if (!('orientation' in window)) menu.listen(document.body, 'resize.open', () => menu.handleCloseEvent());
  const close = (): unknown => menu.whileOpen(CLOSE_DELAY_MS, () => menu.close());
  menu.listen(window, 'scroll.open', close);
  // A context menu belongs to what was pressed: a row moves, and the list around it stays.
  const pressed = menu.settings.trigger === 'click' ? undefined : elementOf(openedBy?.target);
  const opener = pressed?.isConnected ? $(pressed) : menu.element;
  const hasMoved = watchDistance(opener, menu.wrapper);
  menu.listen(opener.parents(), 'scroll.open', () => hasMoved() && close());
}

/** Hears clicks inside the page's frames, which never reach its document. A frame of another site shows no body. */
export function bindFrames(menu: PopupMenu): void {
  for (const frame of document.querySelectorAll('iframe')) {
    const bind = (): void => {
      const body = frame.contentDocument?.body;
      if (body) menu.listen(body, 'click.open', () => menu.close());
    };
    bind();
    menu.listen(frame, 'load.open', bind);
  }
}
