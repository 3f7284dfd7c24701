// A dropdown tab opens a menu of further tabs.
import $ from 'jquery';
import { activateChosen } from './activation';
import { anchorOf, hrefOf, isURL, menuAnchorsOf } from './items';
import type { Tabs } from './Tabs';

export const isCloseKey = ({ altKey, key }: JQuery.KeyDownEvent): boolean =>
  altKey && (key === 'Backspace' || key === 'Delete');

function listOf(item: JQuery): JQuery {
  const id =
    item.attr('data-popupmenu') ?? item.attr('aria-controls') ?? anchorOf(item).attr('aria-controls');
  const named = $(document.getElementById(id?.replace('#', '') ?? '') ?? []);
  return named.length ? named : item.find('ul').add(item.next('ul')).first();
}

/** Gives a dropdown tab its menu, and returns the anchors in it. */
export function setUpDropdownTab(tabs: Tabs, item: JQuery): JQuery {
  const anchor = anchorOf(item);
  const list = listOf(item);
  const focusTab = (): void => anchor[0]?.focus();
  const popup = tabs.childControl(item, 'popupmenu', {
    menu: list,
    attachToBody: true,
    returnFocus: focusTab,
  });
  if (!popup || !list.length) return $();
  tabs.setClass(list, 'dropdown-tab');
  // The item is only presentation: screen readers must find these on the tab itself.
  tabs.setAttr(item, { 'aria-controls': null, 'aria-haspopup': null });
  tabs.setAttr(anchor, { 'aria-controls': list.attr('id'), 'aria-haspopup': 'menu' });

  const choose = (chosen: JQuery): void => {
    if (!activateChosen(tabs, chosen)) return;
    focusTab();
    tabs.positionFocusState(anchor);
    tabs.scrollTabList(item);
  };
  tabs.listen(item, 'beforeopen', () => {
    if (tabs.isDisabled() || item.is('.is-disabled')) return false;
    anchor.attr('aria-expanded', 'true');
    return true;
  });
  tabs.listen(item, 'close', () => void anchor.attr('aria-expanded', 'false'));
  tabs.listen(item, 'selected', (event, chosen: JQuery) => {
    event.stopPropagation();
    choose(chosen);
  });
  // The menu would follow an address that the tab is to load.
  tabs.listen(list, 'click', 'li:not(.is-disabled) > a', (event) => {
    const chosen = $(event.currentTarget);
    if (!isURL(hrefOf(chosen)) || tabs.settings.lazyLoad !== true) return true;
    popup.close();
    choose(chosen);
    return false;
  });
  tabs.listen(list, 'keydown', (event) => {
    if (!isCloseKey(event) || !item.is('.dismissible')) return;
    event.preventDefault();
    popup.close();
    tabs.remove(item);
  });
  return menuAnchorsOf(item);
}
