// The more button and its menu, as the toolbar and the contextual flex toolbar both have them.
import $ from 'jquery';
import { type AutomationAttribute, type AutomationAttributes, attributeValues } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { type Control, controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import { uniqueId } from '../../core/uniqueId';
import { Locale } from '../../locale/Locale';
import { PopupMenu, type PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';

export interface MenuOwner
  extends Control<{ attributes: AutomationAttributes; moreMenuSettings?: Given<PopupMenuSettings> | null }> {
  more: JQuery;
  moreMenu: JQuery;
  buttonsetItems: JQuery;
  /** The entries that stay when a source refills the menu. */
  defaultMenuItems: JQuery;
  /** The menu buttons whose menus the toolbar has started. They end with it. */
  readonly madeMenus: JQuery[];
  getItemText(button?: JQuery | null): string;
  buildMoreActionsMenuItem(button: JQuery): JQuery | undefined;
  refreshMoreActionsMenu(list?: JQuery): void;
  handleTransferToMenuButtonItem(event: JQuery.TriggeredEvent, item: JQuery): void;
  teardownMoreActionsMenuItem(item: JQuery, removes?: boolean): void;
}

/** The toolbar's automation attributes with an ending, for a control inside it. */
export function suffixed(
  owner: Control<{ attributes: AutomationAttributes }>,
  suffix: string,
): AutomationAttribute[] | null {
  const pairs = Object.entries(attributeValues(owner, owner.settings.attributes, suffix));
  return pairs.length ? pairs.map(([name, value]) => ({ name, value })) : null;
}

/** The buttons of button sets, and the inputs inside them, in the order of the page. */
export const itemsOf = (buttonsets: JQuery): JQuery =>
  buttonsets.children('button').add(buttonsets.find('input').not('.popupmenu *'));

/** Finds the more button, or makes it in a section with these classes. */
export function findMoreButton(owner: MenuOwner, sectionClasses: string): JQuery {
  const { element } = owner;
  const found = element.find('.btn-actions').first();
  if (found.length || element.hasClass('no-actions-button')) return found;
  const section = element.find('.more').first();
  const button = $('<button type="button" class="btn-actions">')
    .attr('title', Locale.translate('More'))
    .append(createIcon('more'), audibleText(Locale.translate('MoreActions')))
    .appendTo(section.length ? section : owner.own($('<div>').addClass(sectionClasses).appendTo(element)));
  return owner.own(button);
}

function findList(owner: MenuOwner, id: string): JQuery {
  const { more } = owner;
  const candidates = [
    controlOf(more, 'popupmenu')?.menu,
    $(document.getElementById(more.attr('aria-controls') ?? '') ?? []),
    more.next('.popupmenu, .popupmenu-wrapper'),
  ];
  const found = candidates.find((each) => each?.parent().length);
  if (found) return found.is('.popupmenu-wrapper') ? found.children('.popupmenu') : found;
  const list = $('<ul class="popupmenu">').attr('id', document.getElementById(id) ? uniqueId(null, id) : id);
  more.after(list);
  return owner.own(list);
}

/** Puts an entry for each button at the top of the more menu, and starts the menu. */
export function buildMoreMenu(owner: MenuOwner, id: string | number): void {
  const { more, settings } = owner;
  const list = findList(owner, `popupmenu-toolbar-${id}`);
  owner.moreMenu = list;
  const buttons = owner.buttonsetItems.filter('.buttonset > *, .inline > *').not('.ignore-in-menu').not(more);
  const entries = [...buttons].flatMap((button) => owner.buildMoreActionsMenuItem($(button)) ?? []);
  list.prepend(entries.filter((entry) => entry.children('a').text().trim()));
  owner.undo(() => {
    for (const entry of entries) owner.teardownMoreActionsMenuItem(entry, true);
    owner.defaultMenuItems = $();
  });
  owner.defaultMenuItems = list.find('li').not('.separator');
  if (!more.length) return;

  const given = settings.moreMenuSettings?.attributes;
  const menuSettings: Given<PopupMenuSettings> = {
    ...settings.moreMenuSettings,
    trigger: 'click',
    menu: list,
    attributes: Array.isArray(given) && given.length ? given : suffixed(owner, 'actionbutton'),
    predefined: owner.defaultMenuItems,
  };
  owner.listen(more, 'beforeopen', () => owner.refreshMoreActionsMenu(list));
  owner.listen(more, 'show-submenu', (event, item: JQuery) =>
    owner.handleTransferToMenuButtonItem(event, item),
  );
  if (controlOf(more, 'popupmenu')) more.triggerHandler('updated', [menuSettings]);
  else new PopupMenu(more, menuSettings);
  owner.undo(() => controlOf(more, 'popupmenu')?.destroy());
}

export function destroyMadeMenus(owner: MenuOwner): void {
  for (const button of owner.madeMenus.splice(0)) controlOf(button, 'popupmenu')?.destroy();
}
