/*
 * Fills a menu or submenu from the page's beforeOpen function. callSource picks the list, hands
 * the source a respond callback and returns; the answer may come at once or later. respond drops
 * outdated answers, swaps the items, has them marked up and, if asked, opens the menu or submenu
 * with fromSource set, so that the source is not called again.
 */
import $ from 'jquery';
import { watchFocus } from '../../core/focus';
import { sanitizeHTML } from '../../core/sanitize';
import { pageFunction } from '../pageFunction';
import type { PopupMenu } from './PopupMenu';
import { submenuOf } from './records';
import type { MenuSource, PointerPlace } from './settings';

function listToFill(menu: PopupMenu, given: JQuery | undefined): JQuery {
  if (given?.is('.popupmenu')) return given;
  if (!given?.is('li.submenu')) return menu.menu;
  // A submenu item without a list gets an empty one.
  if (!submenuOf(given).length) menu.mount?.own($('<ul class="popupmenu">').appendTo(given));
  return submenuOf(given);
}

function itemsOf(content: string | JQuery | Element): JQuery {
  const nodes = typeof content === 'string' ? $('<ul>').html(sanitizeHTML(content)).children() : $(content);
  // A source may answer with a whole list, as `renderItem` writes one.
  return (nodes.length === 1 && nodes.is('ul') ? nodes.children() : nodes) as JQuery;
}

/** Asks the setting `beforeOpen` for the items of the menu or of a submenu, and opens it if told to. */
export function callSource(
  this: PopupMenu,
  event?: PointerPlace | null,
  opensAfter = false,
  given?: JQuery,
  isSubmenu = false,
  whenFilled?: () => void,
): void {
  const source = pageFunction<MenuSource>(this.settings.beforeOpen);
  if (!source || given?.hasClass('is-open')) return;
  const list = listToFill(this, given);
  const isOwn = list.is(this.menu);
  const isNewest = this.ticket(isOwn ? 'source' : 'submenu');
  const question = {};
  if (isOwn && this.mount) this.mount.question = question;
  // For the menu's own list, a later call replaces the question on the mount, which makes earlier
  // answers stale.
  const isCurrent = (): boolean => isNewest() && (!isOwn || this.mount?.question === question);

  const isAwaited = watchFocus(this.element);
  const respond: Parameters<MenuSource>[0] = (content) => {
    if (!isCurrent()) return false;
    const items = content === false ? $() : itemsOf(content);
    // Predefined items stay, as do elements that the answer hands back. An answer of false also
    // empties the rest, then stops before opening.
    list.children().not(this.predefinedItems).not(items).remove();
    if (content === false) return false;
    list.append(items);
    this.ajaxContent = this.ajaxContent
      .filter((_index, item) => item.isConnected)
      .add(items.not(this.predefinedItems));
    this.markupItems();
    whenFilled?.();
    if (!isOwn) list.parent('.wrapper').removeAttr('style');
    if (!opensAfter || !isAwaited()) return true;
    if (isOwn) this.open(event, true);
    else this.openSubmenu(list.closest('li'), true);
    return true;
  };
  source(respond, { element: this.element, isSubmenu, ...(!isOwn && { contextElement: list }) });
}
