// Finds the page's markup, and gives it its roles and links.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { createIconElement } from '../../core/icons';
import { uniqueId } from '../../core/uniqueId';
import { setUpDropdownTab } from './dropdownTabs';
import { anchorOf, hrefOf, itemsOf, labelOf, linked, NO_TAB } from './items';
import { tabContainerTypes } from './settings';
import type { Tabs } from './Tabs';

/**
 * The trailing space parts the number from the label, and also counts in the comparison on undo:
 * only a count that still reads exactly this is removed.
 */
const NO_COUNT = '0 ';

export const closeIcon = (): JQuery => createIconElement({ icon: 'close', classes: 'close' });

/**
 * Fills `tablist`, `tablistContainer` and `container`, which the rest of the set works with. Where
 * the page lacks the wrapper or the panel container, it makes one and registers an undo for it.
 */
export function findParts(tabs: Tabs): void {
  const { element, settings } = tabs;
  if (!tabContainerTypes.some((type) => element.hasClass(type))) tabs.setClass(element, 'horizontal');
  tabs.setClass(element, 'tab-container');
  if (settings.tabCounts && settings.countsPosition)
    tabs.setClass(element, `counts-${settings.countsPosition}`);

  let list = element.find('.tab-list').first();
  if (!list.length) list = $('<ul class="tab-list">').prependTo(element);
  tabs.tablist = list;
  if (!list.parent().is('.tab-list-container') && !tabs.isModuleTabs()) {
    list.wrap('<div class="tab-list-container">');
    // The selector keeps `unwrap` from removing some other parent, should the list have been moved
    // by then.
    tabs.undo(() => void list.unwrap('.tab-list-container'));
  }
  // Finds the wrapper made above as well as one from the page's markup. It can be empty for module
  // tabs, so users of this field have to check its length.
  tabs.tablistContainer = list.parent('.tab-list-container');
  tabs.setAttr(list, { role: 'tablist', 'aria-multiselectable': false });

  tabs.container = $((settings.containerElement ?? []) as HTMLElement).first();
  // Without a container in the settings, only the element's immediate next sibling will do.
  if (!tabs.container.length) tabs.container = element.next('.tab-panel-container');
  if (tabs.container.length) return;
  const made = $('<div class="tab-panel-container">').insertAfter(element);
  tabs.container = made;
  // The container goes only if nothing is left in it, so panels that were put there are not lost
  // with it.
  tabs.undo(() => void made.filter(':empty').remove());
}

/** Makes the items that stand in the list its tabs. */
export function adoptItems(tabs: Tabs): void {
  tabs.undo(() => release(tabs));
  for (const item of itemsOf(tabs)) adoptItem(tabs, $(item));
}

/**
 * Items are taken in to three degrees. A separator gets a role only, the other `NO_TAB` items also
 * join `tabs.anchors`, and real tabs go on to a count, a tooltip and a panel.
 */
export function adoptItem(tabs: Tabs, item: JQuery): void {
  const { settings } = tabs;
  const anchor = anchorOf(item);
  // The list item is hidden from assistive technology as an item, so that the tab list appears to
  // hold its tabs directly.
  item.attr('role', 'presentation');
  if (item.is('.separator')) return;
  anchor.attr({ role: 'tab', 'aria-expanded': 'false', 'aria-selected': 'false', tabindex: '-1' });
  if (item.is('.is-disabled')) anchor.attr('aria-disabled', 'true');
  if (item.is('.dismissible') && !item.find('.close.icon').length) item.append(closeIcon());
  if (item.is(NO_TAB)) {
    tabs.anchors = tabs.anchors.add(anchor);
    return;
  }
  if (settings.tabCounts && !anchor.children('.count').length) addCount(tabs, anchor);
  if (settings.moduleTabsTooltips || settings.multiTabsTooltips)
    tabs.childControl(anchor, 'tooltip', {
      content: () => escapeHTML(labelOf(anchor)),
      // The tooltip appears only for a label that `adjustModuleTabs` has found to be cut off.
      // Until that has measured the tab there is no mark, and no tooltip.
      beforeShow: (respond) => respond(anchor.data('cutoffTitle') === 'yes'),
    });
  adoptAnchor(tabs, anchor);
  // The anchors inside a dropdown tab's menu are adopted too, so `getAnchor` finds them and each
  // can have its own panel.
  if (item.is('.has-popupmenu')) for (const each of setUpDropdownTab(tabs, item)) adoptAnchor(tabs, $(each));
}

/** Gives a tab a count of zero. A number that the page has written into it since outlives `updated`. */
function addCount(tabs: Tabs, anchor: JQuery): void {
  const count = $('<span class="count">').text(NO_COUNT).prependTo(anchor);
  tabs.undo(() => void (count.text() === NO_COUNT && count.remove()));
}

/**
 * An anchor joins the set even when its panel is not in the page; `linkPanel` then does nothing.
 * `add` leaves out duplicates, so adopting an anchor twice does not list it twice.
 */
function adoptAnchor(tabs: Tabs, anchor: JQuery): void {
  tabs.anchors = tabs.anchors.add(anchor);
  linkPanel(tabs, anchor, tabs.getPanel(hrefOf(anchor)));
}

/**
 * Ties the two together in both directions: `panel-link` leads from tab to panel, and `tab-link`
 * is how `handlePanelKeydown` gets back from panel to tab.
 */
export function linkPanel(tabs: Tabs, anchor: JQuery, panel: JQuery): void {
  if (!panel.length || !anchor.length) return;
  tabs.panels = tabs.panels.add(panel);
  anchor.data('panel-link', panel);
  panel.data('tab-link', anchor);
  // The anchor needs its id before the panel can be labelled by it below.
  if (!anchor.attr('id')) tabs.setAttr(anchor, { id: uniqueId(anchor, 'tab') });
  tabs.setAttr(anchor, { 'aria-controls': panel.attr('id') });
  tabs.setAttr(panel, { role: 'tabpanel', 'aria-labelledby': anchor.attr('id') });
  tabs.setClass(panel, 'tab-panel');
  tabs.listen(panel, 'keydown', (event) => tabs.handlePanelKeydown(event));
}

/** Takes an anchor and its panel out of the set, and out of the page. */
export function dropAnchor(tabs: Tabs, anchor: JQuery): void {
  const panel = linked(anchor, 'panel-link');
  tabs.panels = tabs.panels.not(panel);
  tabs.anchors = tabs.anchors.not(anchor);
  controlOf(anchor, 'tooltip')?.destroy();
  // An open more menu may hold a copy of this tab, which goes as well. With no menu the link is
  // empty and nothing happens. The anchor's own list item is not removed here.
  linked(anchor, 'moremenu-link').parent().remove();
  panel.destroy().remove();
}

function release(tabs: Tabs): void {
  const items = itemsOf(tabs).removeAttr('role style').removeClass('is-selected is-focused');
  items.children('a').removeAttr('role aria-expanded aria-selected aria-disabled tabindex style');
  items.find('.close.icon').remove();
  // Reaches the items inside dropdown menus, which are not among the list's own children.
  tabs.anchors.parent().removeClass('is-selected');
  tabs.anchors.removeData('panel-link moremenu-link cutoffTitle focused-by-click');
  tabs.panels.removeAttr('style').removeClass('can-show is-visible').removeData('tab-link');
  tabs.element.removeClass('has-more-button has-placeholder scrolled-left scrolled-right');
  // Must come last, since the lines above find what they clear through these two sets.
  tabs.anchors = tabs.panels = $();
}
