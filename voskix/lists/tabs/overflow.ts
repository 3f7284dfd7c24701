// What happens when the tabs do not fit: module tabs wrap out of sight, the others scroll sideways.
import $ from 'jquery';
import { Environment } from '../../core/Environment';
import { smoothScrollTo } from '../../core/smoothScrollTo';
import { Locale } from '../../locale/Locale';
import { breakpoints } from '../../page/breakpoints';
import { anchorOf, itemsOf, selectableItems } from './items';
import type { Tabs } from './Tabs';

/**
 * In pixels. Once an equal share would be narrower than this, tabs keep this width and wrap out of
 * sight.
 */
const LEAST_MODULE_WIDTH = 120;
const MORE_BUTTON_WIDTH = 101;
const SIDE_BY_SIDE_ALLOWANCE = 25;
/** The room that scrolling leaves between a tab and the edge. */
const EDGE = 40;
const SCROLL_MS = 250;

/**
 * Scrollable tabs overflow in width, wrapping ones in height, and vertical ones do not count. One
 * pixel of height is forgiven: a list 40 high with content of 41 fits, with 42 it does not.
 */
function overflows(tabs: Tabs): boolean {
  const [scroller, list] = [tabs.tablistContainer[0], tabs.tablist[0]];
  if (tabs.isScrollableTabs()) return !!scroller && scroller.scrollWidth > scroller.clientWidth;
  return !tabs.isVerticalTabs() && !!list && list.scrollHeight > list.clientHeight + 1;
}

/**
 * Call this whenever the tabs or the room for them change. The scroll position is read first and
 * put back after the layout has been switched to and fro.
 */
export function setOverflow(this: Tabs): void {
  const scrolled = this.tablistContainer.scrollLeft() ?? 0;
  // Measured without the more button, which must not stay only because it takes room itself.
  this.element.removeClass('has-more-button');
  this.adjustModuleTabs();
  if (overflows(this)) {
    this.element.addClass('has-more-button');
    // The more button now takes part of the row, so the widths found without it no longer hold.
    this.adjustModuleTabs();
    this.tablistContainer.scrollLeft(scrolled);
  }
  this.adjustSpilloverNumber();
  this.updateAria(this.activeAnchor);
  this.renderEdgeFading();
}

/**
 * A wrapping tab has overflowed when its top lies below the first row. Vertical, scrollable and
 * hidden tabs do not overflow, nor does anything during a drag.
 */
export function isTabOverflowed(this: Tabs, item?: JQuery | HTMLElement | null): boolean {
  const [list, element] = [this.tablist[0], $(item ?? [])[0]];
  if (!list || !element || this.isVerticalTabs() || this.isScrollableTabs()) return false;
  if (list.querySelector('.arrange-dragging') || element.matches('.hidden')) return false;
  // If the list has been scrolled to a wrapped row, the tops would be measured from the wrong
  // place. Asking therefore resets the list's scroll position.
  list.scrollTop = 0;
  // Module tabs get one more pixel of tolerance. A list at 99.6 gives 101, or 102 for module tabs,
  // so a tab at 100 is in the first row and one at 140 is not.
  const firstRow = Math.round(list.getBoundingClientRect().top + 1) + Number(this.isModuleTabs());
  return Math.round(element.getBoundingClientRect().top) > firstRow;
}

export function getOverflowTabs(this: Tabs): JQuery {
  return itemsOf(this)
    .not('.separator')
    .filter((_index, item) => this.isTabOverflowed(item));
}

export function adjustSpilloverNumber(this: Tabs): void {
  const { length } = this.getOverflowTabs();
  // When every selectable tab is out of sight, the button stands for the whole set and reads
  // "Tabs". With five tabs and three overflowed it reads "More" with a count of 3.
  const isAll = selectableItems(this).length <= length;
  this.moreButton.find('.more-text').text(isAll ? Locale.translate('Tabs') : Locale.translate('More'));
  const label = this.moreButton.children('span').first();
  if (!label.children('.count').length) label.prepend('<span class="count">');
  label.children('.count').text(`${length} `);
}

/** Shares the list's width equally among the module tabs that fit. */
export function adjustModuleTabs(this: Tabs): void {
  if (!this.isModuleTabs()) return;
  const candidates = itemsOf(this).not('.separator, .application-menu-trigger, .hidden, .arrange-dragging');
  // The widths from the last pass have to go first, or they would decide which tabs fit this time.
  candidates.add(candidates.children('a')).add(this.moreButton).removeAttr('style');
  const trigger = this.tablist.children('.application-menu-trigger');
  const room = (this.tablist.outerWidth() ?? 0) - (trigger.outerWidth() ?? 0);
  const fitting = candidates.filter((_index, item) => !this.isTabOverflowed(item));
  // Where not even one tab fits, the more button takes the whole row.
  if (!fitting.length) {
    this.moreButton.css('width', room + MORE_BUTTON_WIDTH);
    return;
  }
  // With 600 pixels for four tabs each gets 149. With 400 the share of 99 is raised to 120, which
  // is too much for one row, so some tabs wrap.
  const share = Math.max(LEAST_MODULE_WIDTH, room / fitting.length - 1);
  const { moduleTabsTooltips, multiTabsTooltips } = this.settings;
  if (moduleTabsTooltips === true || multiTabsTooltips) {
    // The first tab's padding stands for that of all. With a share of 149 and a padding of 20, a
    // label wider than 129 is marked as cut off.
    const first = anchorOf(fitting);
    const padding = (first.innerWidth() ?? 0) - (first.width() ?? 0);
    for (const anchor of fitting.children('a'))
      $(anchor).data('cutoffTitle', anchor.scrollWidth > share - padding ? 'yes' : 'no');
  }
  const isSideBySide = Environment.os.name === 'ios' && this.element.is('.side-by-side *');
  fitting.add(fitting.children('a')).css('width', share - (isSideBySide ? SIDE_BY_SIDE_ALLOWANCE : 0));
  // The new widths can push tabs into the next row, so the number is counted again.
  this.adjustSpilloverNumber();
}

/**
 * Does nothing without a target or for tabs that do not scroll. The distance is relative, and
 * negative towards the left.
 */
export function scrollTabList(this: Tabs, target?: JQuery): void {
  const [box, view] = [
    target?.[0]?.getBoundingClientRect(),
    this.tablistContainer[0]?.getBoundingClientRect(),
  ];
  if (!box || !view || !this.isScrollableTabs()) return;
  let distance = 0;
  // A tab at 80 in a view that starts at 100 gives -60, which brings it to 140, clear of the edge.
  if (box.left < view.left + EDGE) distance = -(Math.abs(box.left - view.left) + EDGE);
  // Comes second, so for a tab that is too wide for the view the right edge decides.
  if (box.right > view.right - EDGE) distance = Math.abs(box.right - view.right) + EDGE;
  // Also without a distance, which ends the way to a tab that was activated just before.
  if (this.hasMoreButton()) void smoothScrollTo(this.tablistContainer, distance, SCROLL_MS);
}

export function renderEdgeFading(this: Tabs): void {
  const [scroller] = this.tablistContainer;
  if (!scroller || !this.isScrollableTabs()) return;
  // In right-to-left pages `scrollLeft` runs below zero, hence the absolute value.
  const scrolled = Math.abs(scroller.scrollLeft);
  this.element.toggleClass('scrolled-right', scrolled > 1);
  // Set while content remains beyond the far end. With 900 pixels of content in a view of 600, it
  // is on at the start and off once 300 have been scrolled.
  this.element.toggleClass('scrolled-left', scroller.scrollWidth - scrolled - 1 > scroller.clientWidth);
}

export function checkResponsive(this: Tabs, rebuild = false): void {
  const { element } = this;
  const isNarrow = breakpoints.isBelow('phone-to-tablet');
  // Acts only when the width has crossed the breakpoint, so the many other resize events cost
  // little.
  if (!this.isResponsiveVerticalTabs() || isNarrow === element.hasClass('is-in-responsive-mode')) return;
  this.setClass(element, 'is-in-responsive-mode header-tabs', isNarrow);
  this.setClass(element, 'alternate', isNarrow && !element.hasClass('is-personalizable'));
  this.setClass(element, 'vertical', !isNarrow);
  if (!rebuild) return;
  // The menu goes before its button can. The listeners come off before the render and go on after
  // it, so new buttons get theirs and surviving ones do not get them twice.
  this.popupmenu?.destroy();
  this.removeHelperMarkupEvents();
  this.renderHelperMarkup();
  this.setupHelperMarkupEvents();
}

/**
 * The layout is settled first, then the overflow, and the indicator last, since it is placed by
 * where the tabs have ended up.
 */
export function handleResize(this: Tabs, isInitial = false): void {
  if (!isInitial) this.checkResponsive(true);
  this.setOverflow();
  const focused = anchorOf(itemsOf(this).filter('.is-focused'));
  // A focused tab keeps the indicator as visible as it was, so resizing does not reveal it after a
  // click.
  if (focused.length) this.positionFocusState(focused, this.focusState.is('.is-visible'));
  else this.positionFocusState();
  this.handleVerticalTabResize();
  this.renderVisiblePanel();
}
