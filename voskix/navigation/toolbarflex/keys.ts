// The keys and clicks of a flex toolbar, and its one tab stop.
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import type { Target } from '../../core/elementOf';
import type { ToolbarFlexItem } from '../toolbarflexitem/ToolbarFlexItem';
import type { ToolbarFlex } from './ToolbarFlex';

type Event = JQuery.TriggeredEvent;

const STEPS: Readonly<Record<string, number>> = { Left: -1, Up: -1, Right: 1, Down: 1 };

const isOnItem = ({ items }: ToolbarFlex, { target }: Event): boolean =>
  items.some((item) => item.element[0]?.contains(target));

export function bindKeysAndClicks(bar: ToolbarFlex): void {
  bar.keydownListener = (event) => bar.handleKeydown(event);
  bar.keyupListener = () => bar.handleKeyup();
  bar.clickListener = (event) => bar.handleClick(event);
  bar.on('keydown', bar.keydownListener);
  bar.on('keyup', bar.keyupListener);
  bar.on('click', bar.clickListener);
  // A menu keeps the click that opens it from the toolbar.
  const triggers = bar.items.filter((item) => item.hasMenu).flatMap((item) => item.element.get());
  bar.listen($(triggers), 'click', (event) => {
    event.stopPropagation();
    bar.handleClick(event);
  });
}

export function handleKeydown(this: ToolbarFlex, event: Event): void {
  // A key that the item has used, as a colour picker uses Down, does not also move the focus.
  if (isOnItem(this, event) && !event.isDefaultPrevented()) this.handleItemKeydown(event);
}

export function handleItemKeydown(this: ToolbarFlex, event: Event): void {
  const item = this.getItemFromElement(event.target);
  const key = event.key?.replace('Arrow', '') ?? '';
  if (key === 'Enter') this.clickByEnterKey = true;
  if (key === ' ' && item.type === 'hyperlink') {
    event.preventDefault();
    item.element[0]?.click();
  }
  const step = STEPS[key];
  if (!step || (item.isSearch && (key === 'Left' || key === 'Right'))) return;
  event.preventDefault();
  this.navigate(isRTL() ? -step : step, undefined, true);
}

export function handleClick(this: ToolbarFlex, event: Event): void {
  if (isOnItem(this, event)) this.handleItemClick(event);
  this.clearClickByEnter();
}

export function handleItemClick(this: ToolbarFlex, event: Event): void {
  const item = this.getItemFromElement(event.target);
  // The tab stop first: whoever hears "selected" may take the toolbar apart.
  if (item.focusable) this.focusedItem = item;
  this.select(item);
}

export function clearClickByEnter(this: ToolbarFlex): void {
  this.clickByEnterKey = false;
}

export function select(this: ToolbarFlex, given: ToolbarFlexItem | Target): void {
  const item = this.getItemFromElement(given);
  const usesEnter = item.hasMenu || item.type === 'searchfield';
  if (!(usesEnter && this.clickByEnterKey)) item.selected = true;
}

/** Moves the tab stop by some items, around the ends, and on to the next one that can take the focus. */
export function navigate(this: ToolbarFlex, steps: number, start?: number | null, movesFocus = false): void {
  const { items, focusedItem } = this;
  const from = (start ?? focusedItem?.index ?? 0) + steps;
  const onward = steps > 0 ? 1 : -1;
  const way = items.map((_item, count) => items.at((from + count * onward) % items.length));
  const next = way.find((item) => item?.focusable);
  if (!next || (next === focusedItem && items.length === 1)) return;
  this.focusedItem = next;
  if (movesFocus && this.canManageFocus) next.element[0]?.focus();
}

/** Hands the tab stop on when its item cannot take the focus, and with it the focus that such an item had. */
export function keepTabStop(this: ToolbarFlex, focus: Element | null = null): void {
  const { focusedItem } = this;
  if (!this.settings.allowTabs && focusedItem && !focusedItem.focusable) this.navigate(1);
  const holder = this.items.find((item) => item.element[0] === focus);
  if (holder && !holder.focusable) this.focusedItem?.element[0]?.focus();
}
