// Clicks on a toolbar's items, and the way from a choice in its more menu to the real button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { fieldInUse, hasNoFocus } from '../../core/focus';
import { originalOf, repeatChoice } from './mirrors';
import type { Toolbar } from './Toolbar';

/** Whether a click does nothing but press: on a link, or on a button that sends and resets no form. */
function isPlain(item: JQuery): boolean {
  const [field] = item;
  if (field instanceof HTMLButtonElement) return field.type === 'button' || !field.form;
  return !(field instanceof HTMLInputElement) || field.type === 'button';
}

/** What has the focus and keeps it from the bar, if the press of an item has led there: a field, or what stands outside the bar. */
export function placeInUse({ element }: Toolbar): Element | undefined {
  const { activeElement } = document;
  const isOutside = !hasNoFocus() && !element[0]?.contains(activeElement);
  return fieldInUse() ?? ((isOutside && activeElement) || undefined);
}

export function triggerSelect(this: Toolbar, item: JQuery): void {
  if (!item.is(this.more) && !item.is('.btn-menu, li.submenu')) this.ask('selected', item);
}

export function handleClick(this: Toolbar, event: JQuery.TriggeredEvent): void {
  const item = $(event.currentTarget as HTMLElement);
  const place = placeInUse(this);
  // A handler of the button itself may have led somewhere, which keeps the focus. A press by script notes none before.
  this.setActiveButton(item, Boolean(event.originalEvent && place && place !== this.placeBefore));
  this.triggerSelect(item);
  if (isPlain(item)) event.preventDefault();
}

export function handleSelected(this: Toolbar, event: JQuery.TriggeredEvent, anchor: JQuery): void {
  if (anchor.is('.hidden > *, .is-disabled > *, [readonly], [disabled]')) {
    event.preventDefault();
    return;
  }
  const original = originalOf(anchor);
  if (!original.length) {
    this.triggerSelect(anchor);
    return;
  }
  if (original.is('[data-popdown].is-overflowed')) lendPopdown(this, original);
  if (!original.is('a')) {
    // A true click, which everybody hears who would hear it in the bar.
    original[0]?.click();
    return;
  }
  this.setActiveButton(original);
  const [trigger, state] = repeatChoice(original);
  if (trigger.length) trigger.triggerHandler('selected', [original, state] as JQuery.PlainObject[]);
  else this.triggerSelect(original);
}

/** Opens the panel of a button that has left the bar under the more button, and gives it back when it closes. */
function lendPopdown(bar: Toolbar, button: JQuery): void {
  const popdown = controlOf(button, 'popdown');
  if (!popdown) return;
  const { trigger } = popdown.settings;
  const giveBack = (): void => {
    bar.off('.lent');
    if (controlOf(button, 'popdown') === popdown && popdown.settings.trigger !== trigger)
      popdown.updated({ trigger });
  };
  bar.undo(giveBack);
  popdown.updated({ trigger: bar.more });
  popdown.off('click'); // a click on the more button stays its menu's
  bar.after(0, () => popdown.open());
  bar.listen(bar.more, 'beforeopen.lent', giveBack);
  bar.listen(document.body, 'resize.lent', giveBack);
}
