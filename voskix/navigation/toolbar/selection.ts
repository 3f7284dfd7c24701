// Clicks on a toolbar's items, and the way from a choice in its more menu to the real button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { handlersOf } from '../../core/handlers';
import { originalOf, repeatChoice } from './mirrors';
import type { Toolbar } from './Toolbar';

const PRESSES = ['click', 'touchend', 'touchcancel'] as const;

export function triggerSelect(this: Toolbar, item: JQuery): void {
  if (!item.is(this.more) && !item.is('.btn-menu, li.submenu')) this.ask('selected', item);
}

export function handleClick(this: Toolbar, event: JQuery.TriggeredEvent): boolean {
  const item = $(event.currentTarget as HTMLElement);
  this.setActiveButton(item);
  this.triggerSelect(item);
  // A box whose click is refused would jump back.
  return item.is(':checkbox, :radio');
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
  this.setActiveButton(original);
  if (original.is('[data-popdown].is-overflowed')) lendPopdown(this, original);
  const [trigger, state] = repeatChoice(original);
  if (forwardPress(this, original)) return;
  if (trigger.length) trigger.triggerHandler('selected', [original, state] as JQuery.PlainObject[]);
  else this.triggerSelect(original);
}

/** Presses the real button in the way that someone listens for. False when nobody does. */
function forwardPress({ element }: Toolbar, original: JQuery): boolean {
  const [button] = original;
  if (!button) return false;
  const isBound = original.is('[ng-click], [data-ng-click]');
  for (const type of PRESSES) {
    const isHeard = isBound || !!handlersOf(button)?.[type] || button.hasAttribute(`on${type}`);
    if (!isBound && handlersOf(element[0])?.[type]?.delegateCount)
      element.trigger($.Event(type, { target: button }));
    else if (!isHeard) continue;
    // A true click also reaches the listeners that were not bound through jQuery.
    else if (type === 'click' && !original.is('a')) button.click();
    else original.trigger(type);
    return true;
  }
  return false;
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

/** Lets a menu button's source fill its menu when the copy of that menu is about to show. */
export function handleTransferToMenuButtonItem(
  this: Toolbar,
  event: JQuery.TriggeredEvent,
  item: JQuery,
): void {
  const button = originalOf(item.children('a')).filter('.btn-menu');
  const menu = controlOf(button, 'popupmenu');
  if (!menu?.settings.beforeOpen) return;
  menu.callSource(event);
  this.buildMoreActionsMenuItem(button);
  controlOf(this.more, 'popupmenu')?.markupItems();
}
