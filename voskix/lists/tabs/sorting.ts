// Drags tabs into another order, and from the set of one section into that of another.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { moveTab } from './editing';
import { anchorOf, hrefOf, itemsOf } from './items';
import type { Tabs } from './Tabs';

const OPTIONS = '{"placeholderCssClass": "tab arrange-placeholder", "useItemDimensions": "true"}';

const sectionOf = (tabs: Tabs): JQuery => tabs.element.closest('.multitabs-section');
/**
 * The sections that a tab could be dropped into although they are not shown. The set's own section
 * is left out.
 */
const hiddenSections = (tabs: Tabs): JQuery => $('.multitabs-section.is-hidden').not(sectionOf(tabs));

/**
 * Runs once at the start and again after each added tab, so new items get their exclusion and hand
 * over their keys too.
 */
function arrangeItems(tabs: Tabs): void {
  const items = itemsOf(tabs);
  tabs.setAttr(items.filter('.is-disabled, .separator, .application-menu-trigger'), {
    'data-arrange-exclude': true,
  });
  tabs.childControl(tabs.tablist, 'arrange');
  // The item is only presentation: screen readers must find the keys on the tab itself.
  for (const item of items.filter('[aria-keyshortcuts]')) {
    tabs.setAttr(anchorOf($(item)), { 'aria-keyshortcuts': item.getAttribute('aria-keyshortcuts') });
    // Without the attribute the item no longer passes the filter above, so a second run leaves its
    // tab alone.
    item.removeAttribute('aria-keyshortcuts');
  }
}

/**
 * Does nothing unless `sortable` is set. On touch devices rows are left out as well, while module
 * tabs and vertical tabs can still be sorted there.
 */
export function createSortable(this: Tabs): void {
  const { element, tablist } = this;
  const isRow = !this.isModuleTabs() && !this.isVerticalTabs();
  if (!this.settings.sortable || (Environment.features.touch && isRow)) return;
  this.setClass(tablist, 'arrange');
  this.setAttr(tablist, { 'data-options': OPTIONS });
  arrangeItems(this);

  // Clears the namespace first, so that a second call does not make each listener answer twice.
  this.off('.sorting');
  this.on('aftertabadded.sorting', () => arrangeItems(this));
  if (isRow && !this.isHeaderTabs())
    this.listen(tablist, 'draggingarrange.sorting', () => void element.addClass('has-placeholder'));
  this.listen(tablist, 'beforearrange.sorting', () => !this.isDisabled());
  this.listen(tablist, 'arrangeupdate.sorting', () => {
    element.removeClass('has-placeholder');
    this.handleResize();
  });
  // Browsers refuse a drop on an element unless the default of `dragover` is prevented.
  this.listen(tablist.add('.tab-panel-container'), 'dragover.sorting', (event) => event.preventDefault());
  this.listen(tablist, 'pointerdown.sorting', '> li', (event) => watchDrag(this, $(event.currentTarget)));
}

/**
 * Follows one press from `pointerdown` to its end. Only an item that has got the class
 * `arrange-dragging` counts as dragged, so a plain click never reaches `drop`.
 */
function watchDrag(tabs: Tabs, item: JQuery): void {
  const section = sectionOf(tabs);
  let isDragged = false;
  tabs.off('.dragged');
  tabs.listen(document, 'pointermove.dragged', () => {
    if (isDragged || !item.is('.arrange-dragging')) return;
    isDragged = true;
    if (hiddenSections(tabs).length)
      section.find(section.is('.alternate') ? '.overlay-left' : '.overlay-right').addClass('has-overlay');
  });
  tabs.listen(document, 'pointerup.dragged pointercancel.dragged', ({ type, clientX = 0, clientY = 0 }) => {
    tabs.off('.dragged');
    if (!isDragged) return;
    // Looked up while the overlay still shows, so the point is what the user saw under the
    // pointer. Outside the viewport there is no element, and the set is empty.
    const point = $(document.elementFromPoint(clientX, clientY) ?? []) as JQuery;
    section.find('.has-overlay').removeClass('has-overlay');
    tabs.element.removeClass('has-placeholder');
    // A cancelled drag is cleaned up like a finished one, but moves no tab.
    if (type === 'pointerup') drop(tabs, item, point);
  });
}

/**
 * Finds the set that a dragged tab goes to and moves it there. With an empty `point` the selector
 * `*` matches the section's own content, so letting go outside the viewport counts as below the
 * list.
 */
function drop(tabs: Tabs, item: JQuery, point: JQuery): void {
  // A drop on the set's own list only sorts.
  const isBelowOwnList =
    sectionOf(tabs).has(point[0] ?? '*').length > 0 && !point.closest(tabs.element).length;
  // Below the own list the goal is the last set of module tabs in the hidden sections, and
  // elsewhere the set under the pointer.
  const set = isBelowOwnList
    ? hiddenSections(tabs).find('.module-tabs').last()
    : point.closest('.module-tabs');
  const target = controlOf(set, 'tabs');
  const [from, to] = [tabs.element.parent(), set.parent()];
  // Nothing moves without a set to go to, or when both sets have the same parent.
  if (!target || from.is(to)) return;
  moveTab(tabs, target, hrefOf(anchorOf(item)), true, () => {
    // A parent whose set has lost its last tab is hidden, and the one that received the tab is
    // shown.
    if (!itemsOf(tabs).length) from.addClass('is-hidden');
    to.removeClass('is-hidden');
    for (const each of [tabs, target]) each.handleResize();
  });
}
