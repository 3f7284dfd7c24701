// How an item reports that it, or an entry of its menu, was chosen.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { originalOf, repeatChoice } from '../toolbar/mirrors';
import type { ToolbarFlexItem } from './ToolbarFlexItem';

export function triggerSelectedEvent(this: ToolbarFlexItem): void {
  if (this.isSearch) return;
  if (this.hasMenu && this.selectedAnchor) this.raise('selected', this, this.selectedAnchor);
  else this.raise('selected', this);
}

/** Turns the "selected" of an item's menu into that of the item which the entry stands for. */
export function relay(
  item: ToolbarFlexItem,
  event: JQuery.TriggeredEvent,
  anchor?: JQuery | ToolbarFlexItem,
): void {
  if (item.selectedAnchor) return; // the item's own event, on its way up
  event.stopPropagation();
  const entry = item.type === 'actionbutton' && anchor && 'jquery' in anchor ? anchor.parent() : $();
  // A contextual toolbar answers its own entries, by pressing the buttons that they stand for.
  if (originalOf(entry.children('a')).length) return;
  const outermost = entry.closest(item.predefinedItems);
  const target = controlOf(originalOf(outermost), 'toolbarflexitem') ?? item;
  const source = $((entry.data('original-menu-element') ?? []) as HTMLElement).children('a');
  if (source.length) {
    event.preventDefault();
    const [trigger, state] = repeatChoice(source);
    if (target !== item) {
      // The button tells it as if its own menu had been open, and so do the item and the toolbar.
      trigger.triggerHandler('selected', [source, state] as JQuery.PlainObject[]);
      return;
    }
  }
  // What acts at a click gets one, which the toolbar reports unless it leaves its items to themselves.
  if (target !== item && !target.hasMenu && target.type !== 'colorpicker') {
    target.element[0]?.click();
    if (!target.settings.allowTabs) return;
  }
  target.selectedAnchor = source.length ? source : (anchor ?? item);
  target.selected = true;
  // A page may have opened the colours when it heard of the choice.
  const colors = target === item ? undefined : controlOf(target.element, 'colorpicker');
  if (colors && !colors.isPickerOpen) colors.toggleList();
}
