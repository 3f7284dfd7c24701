// The tab stop of a toolbar, and the arrow keys that move it.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { isHiddenByPage } from '../../core/hiddenByPage';
import type { Toolbar } from './Toolbar';

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

const usable = (items: JQuery): JQuery => items.not('.separator, :disabled, :hidden');

export function getFirstVisibleButton(this: Toolbar): JQuery {
  return usable(this.items).first();
}
export function getLastVisibleButton(this: Toolbar): JQuery {
  return usable(this.items.not(this.more)).last();
}

/** Lets Tab reach every item, until one of them has been used, and picks the active one. */
export function setTabStops(bar: Toolbar): void {
  const { items, more } = bar;
  bar.setAttr(items, { tabindex: 0 });
  const selected = items.filter('.is-selected');
  bar.setClass(selected.slice(1), 'is-selected', false);
  const candidates = [
    selected,
    bar.isHidden ? items.not(':disabled') : usable(items.not(more)),
    more.not(':disabled'),
  ];
  bar.activeButton = candidates.find((each) => each.length)?.first() ?? $();
  if (bar.activeButton.is(more)) bar.setClass(more, 'is-selected');
}

export function setActiveButton(this: Toolbar, item: JQuery, noFocus = false): void {
  const { more } = this;
  if (!item.length || item.is(this.activeButton)) return;
  if (item.is(more)) controlOf(more, 'tooltip')?.hide();
  const isAway =
    item.is('a') ||
    item.is(more) ||
    isHiddenByPage(item) ||
    (!item.is('.searchfield') && this.isItemOverflowed(item));
  const hasMore = !this.moreButtonIsDisabled() && this.moreButtonIsVisible();
  const fallback = hasMore || (item.is(more) && more.is(':visible')) ? more : this.getLastVisibleButton();
  const active = isAway ? fallback : item;
  this.setAttr(this.items, { tabindex: -1 });
  this.setClass(this.items, 'is-selected', false);
  this.setAttr(active, { tabindex: 0 });
  this.setClass(active, 'is-selected');
  this.activeButton = active;
  if (noFocus) return;
  active[0]?.focus();
  this.ask('navigate', active);
}

/** Hands the tab stop on when its item has left the bar, where Tab would no longer find the toolbar. */
export function keepTabStop(bar: Toolbar, hadFocus: boolean): void {
  if (bar.isHidden) return;
  const hasLostFocus = hadFocus && !usable(bar.items).is(document.activeElement ?? []);
  if (!hasLostFocus && !bar.activeButton.is(':hidden')) return;
  bar.activeButton = $();
  bar.setActiveButton(usable(bar.items).last(), !hasLostFocus);
}

export function navigate(this: Toolbar, direction: number): void {
  const items = usable(this.items);
  const position = items.index(this.activeButton) + direction;
  this.setActiveButton(items.eq(position >= items.length ? 0 : Math.max(position, -1)));
}

export function handleKeys(this: Toolbar, event: JQuery.TriggeredEvent): void {
  const { key = '' } = event;
  const target = $(event.currentTarget as HTMLElement);
  const step = STEPS[key];
  const isFieldsKey = target.is(key === 'ArrowLeft' || key === 'ArrowRight' ? 'input' : 'input.is-open');
  if (!step || isFieldsKey) return;
  event.preventDefault();
  // Tab may have brought the focus to another item than the active one.
  this.activeButton = target;
  this.navigate(isRTL() ? -step : step);
}

/** Takes the focus back into the bar when a button's menu has closed. */
export function returnFocus(bar: Toolbar, button: JQuery): void {
  if (!controlOf(button, 'popupmenu')?.hasFocusToReturn) return;
  if (button.hasClass('is-overflowed')) bar.getLastVisibleButton()[0]?.focus();
  else {
    button[0]?.focus();
    bar.buttonset.scrollTop(0);
  }
}
