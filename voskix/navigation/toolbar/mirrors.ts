// The entries of a more menu that stand for a toolbar's buttons. A button keeps its entry's anchor in the data
// "action-button-link", and the anchor keeps the button in "original-button".
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isHiddenByPage, labelsOf } from '../../core/hiddenByPage';
import { stripHTML } from '../../core/sanitize';
import '../../overlays/popdown/Popdown';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { submenuArrow } from '../../overlays/popupmenu/records';
import { type MenuOwner, suffixed } from './moreMenu';

export const mirrorOf = (button: JQuery): JQuery => $(button.data('action-button-link') ?? []);
export const originalOf = (mirror: JQuery): JQuery => $(mirror.data('original-button') ?? []);

function link(original: JQuery, mirror: JQuery): void {
  original.data('action-button-link', mirror);
  mirror.data('original-button', original);
}
export function unlink(mirror: JQuery): void {
  originalOf(mirror).removeData('action-button-link');
  mirror.removeData('original-button');
}

/** The name of a button: its title or tooltip, else its label. */
export function getItemText(button?: JQuery | null): string {
  if (!button?.length) return '';
  const hint = controlOf(button, 'tooltip')?.settings.content;
  const label = button.find('span').not('.hitbox-area, .notification-badge-container').first();
  const text = (label.length ? label : button).text();
  const name =
    button.attr('title') || (typeof hint === 'string' && stripHTML(hint)) || labelsOf(button).text().trim();
  return name || (text.trim() ? text : (button.attr('aria-label') ?? ''));
}

/** Makes a button's entry, or draws the one that it has anew. */
export function buildMoreActionsMenuItem(this: MenuOwner, button: JQuery): JQuery | undefined {
  if (button.data('skipit') === true) {
    button.data('skipit', false);
    return undefined;
  }
  if (!mirrorOf(button).length) link(button, $('<a href="#">').appendTo('<li>'));
  const anchor = mirrorOf(button);
  const item = anchor.parent();
  showDisabled(anchor, button.is(':disabled'));

  const icons = button
    .children('.icon')
    .filter((_index, icon) => !/^$|dropdown/.test($(icon).getIconName() ?? ''));
  const text = this.getItemText(button);
  if (icons.length || button.hasClass('btn-menu'))
    anchor.empty().append(icons.clone(), $('<span>').text(text));
  else anchor.text(text);

  if (button.hasClass('btn-menu')) copyMenu(menuOf(this, button), item);
  if (button.is('[data-popdown]') && !controlOf(button, 'popdown')) this.childControl(button, 'popdown');
  return item;
}

/** The menu of a menu button. One that is made here outlives updates, so that the page may adjust it. */
function menuOf(owner: MenuOwner, button: JQuery): JQuery {
  const present = controlOf(button, 'popupmenu');
  if (present) return present.menu;
  const index = owner.buttonsetItems.not('.searchfield').index(button);
  const made = new PopupMenu(button, { attributes: suffixed(owner, `menubutton-${index}`) });
  owner.madeMenus.push(button);
  return made.menu;
}

/** Copies a menu button's menu when its copy is about to show: it may have been filled since, or be filled now. */
export function handleTransferToMenuButtonItem(
  this: MenuOwner,
  event: JQuery.TriggeredEvent,
  item: JQuery,
): void {
  const button = originalOf(item.children('a')).filter('.btn-menu');
  if (!button.length) return;
  const copy = (): void => {
    this.buildMoreActionsMenuItem(button);
    controlOf(this.more, 'popupmenu')?.markupItems();
  };
  copy();
  controlOf(button, 'popupmenu')?.callSource(event, false, undefined, false, copy);
}

/** The attribute that takes the id of a copied element, so that the page has each id once. */
const ID_HOLDERS: Readonly<Record<string, string>> = {
  ul: 'data-original-menu',
  li: 'data-original-menu-item',
  a: 'data-original-menu-anchor',
};

function copyMenu(source: JQuery, item: JQuery): void {
  const copy = source.clone().removeClass('is-open').removeAttr('style aria-hidden aria-labelledby');
  const anchors = copy.find('li > a');
  for (const [index, anchor] of source.find('li > a').get().entries()) link($(anchor), anchors.eq(index));
  for (const each of copy.find('[id]').addBack('[id]')) {
    const holder = ID_HOLDERS[each.localName];
    if (holder) each.setAttribute(holder, each.id);
    each.removeAttribute('id');
  }
  item.addClass('submenu').children('a').append(submenuArrow());
  if (!item.children('.wrapper').length) item.append('<div class="wrapper">');
  item.children('.wrapper').empty().append(copy);
}

function showDisabled(anchor: JQuery, isDisabled: boolean): void {
  anchor.prop('disabled', isDisabled).parent().toggleClass('is-disabled', isDisabled);
  if (isDisabled) anchor.attr('tabindex', -1);
}

/** Brings the entries of a list, at every depth, in line with what they stand for. */
export function refreshMoreActionsMenu(this: MenuOwner, list: JQuery = this.moreMenu): void {
  for (const each of list.find('li > a')) {
    const anchor = $(each);
    const original = originalOf(anchor);
    if (!original.length) continue;
    const labels = anchor.children('span');
    (labels.length ? labels.first() : anchor).text(this.getItemText(original).trim());
    showDisabled(anchor, original.is(':disabled, .is-disabled > *'));
    // Whether a button's own entry shows is decided by the room in the bar.
    if (!original.is('a')) continue;
    anchor
      .parent()
      .toggleClass('hidden', isHiddenByPage(original))
      .toggleClass('is-checked', original.parent().hasClass('is-checked'));
  }
}

/** Makes in a menu button's own menu the choice that was made in its copy. Gives the button, and the entry's state. */
export function repeatChoice(anchor: JQuery): [trigger: JQuery, state?: string] {
  press(anchor);
  const triggers = anchor
    .parents('.popupmenu')
    .get()
    .map((list) => $(list).data('trigger') as JQuery | undefined);
  const trigger = triggers.find((each) => each?.length) ?? $();
  const menu = controlOf(trigger, 'popupmenu');
  const item = anchor.parent();
  if (menu?.isSelectable(item)) return [trigger, menu.select(anchor)[1]];
  item.filter('.is-toggleable').toggleClass('is-checked');
  return [trigger];
}

/** Clicks an entry for those who listen to it. Its address is left to the copy, whose menu follows it. */
function press([entry]: JQuery): void {
  entry?.addEventListener('click', (event) => event.preventDefault(), { capture: true, once: true });
  entry?.click();
}

/** Unlinks an entry and those under it. One that stands for a button loses its content, or goes altogether. */
export function teardownMoreActionsMenuItem(item: JQuery, removes = false): void {
  const isMirror = originalOf(item.children('a')).length > 0;
  for (const anchor of item.find('a')) unlink($(anchor));
  if (isMirror) (removes ? item : item.children('a, .wrapper')).remove();
}
