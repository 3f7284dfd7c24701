// Finds the tabs, their anchors and their panels.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { nodesExcept } from '../../overlays/nodesExcept';
import type { Tabs } from './Tabs';

/** The items of the list that can never be selected. */
export const NO_TAB = '.separator, .application-menu-trigger, .add-tab-button';
const UNREACHABLE = '.separator, .is-disabled, .hidden';

/** A tab as callers name it: by an event on it, by its item or anchor, or by its id. */
export type TabRef = JQuery.TriggeredEvent | JQuery | string | null | undefined;

export const hashOf = (id: string): string => (id.startsWith('#') ? id : `#${id}`);
export const hrefOf = (anchor: JQuery): string => anchor.attr('href') ?? '';
export const anchorOf = (item: JQuery): JQuery => item.children('a').first();
export const labelOf = (anchor: JQuery): string => nodesExcept(anchor, '.count, svg').text().trim();
/** The element that is stored on another under a key, such as "panel-link". */
export const linked = (element: JQuery, key: string): JQuery => element.data(key) ?? $();
export const menuOf = (item: JQuery): JQuery => controlOf(item, 'popupmenu')?.menu ?? $();
export const menuAnchorsOf = (item: JQuery): JQuery => menuOf(item).find('li > a');

/** The list's items, without what a drag puts among them. */
export const itemsOf = (tabs: Tabs): JQuery =>
  tabs.tablist.children('li').not('.arrange-placeholder, .arrange-copy');
/** The items that the arrow keys stop at. */
export const reachableItems = (tabs: Tabs): JQuery => itemsOf(tabs).not(UNREACHABLE);
export const selectableItems = (tabs: Tabs): JQuery => reachableItems(tabs).not(NO_TAB);
export const selectedItem = (tabs: Tabs): JQuery => itemsOf(tabs).filter('.is-selected').first();

/** The item that stands for an anchor in the list: its own, or the dropdown tab whose menu holds it. */
export function listItemOf(tabs: Tabs, anchor: JQuery): JQuery {
  return itemsOf(tabs).filter(
    (_index, item) =>
      $(item)
        .add(menuOf($(item)))
        .find(anchor).length > 0,
  );
}

/** Whether an address names something to load, and not a panel of the page. */
export const isURL = (href: string | undefined): boolean =>
  !!href && !href.startsWith('#') && /[/.?:]/.test(href);

export function getAnchor(this: Tabs, href: string | JQuery | undefined): JQuery {
  if (typeof href !== 'string') return href?.is('li') ? anchorOf(href) : (href ?? $());
  if (hashOf(href) === '#') return $();
  return this.anchors.filter((_index, each) => [href, hashOf(href)].includes(hrefOf($(each)))).first();
}

export function getPanel(this: Tabs, href: string | undefined): JQuery {
  const id = href?.replace(/^#/, '');
  if (!id) return $();
  // The set's own panels come first: the new tabs of two sets have the same ids.
  const own = this.panels.add(this.container.children()).filter((_index, each) => each.id === id);
  return own.length ? own.first() : $(document.getElementById(id) ?? []);
}

export function getTab(this: Tabs, event?: TabRef, ref?: TabRef): JQuery | null {
  const given = [ref, event];
  const elements = given.find((each): each is JQuery => each instanceof $ && (each as JQuery).length > 0);
  if (elements) return elements.is('a') ? elements.parent() : elements;
  let item: JQuery;
  if (event && typeof event === 'object' && 'currentTarget' in event)
    item = $(event.currentTarget).closest('.tab');
  else {
    const id = given.find((each) => typeof each === 'string');
    if (id === undefined) return $();
    item = this.getAnchor(id).parent();
  }
  return item.length ? item : null;
}

/** The nearest tab before an item that can be selected; for the first, the nearest after it. */
export function getPreviousTab(this: Tabs, ref: TabRef): JQuery {
  const item = this.getTab(null, ref) ?? $();
  const before = item.prevAll().filter(selectableItems(this)).first();
  return before.length ? before : item.nextAll().filter(selectableItems(this)).first();
}
