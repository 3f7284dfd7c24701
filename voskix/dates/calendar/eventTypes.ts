// The types of events: the check boxes that filter by them, and the legend of their colours.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { freeId } from '../../core/uniqueId';
import { textIn } from '../culture';
import type { Calendar } from './Calendar';

/**
 * Can be called repeatedly: only the boxes, labels and breaks directly in the container are
 * replaced. What the user chose comes from `checkedTypes`.
 */
export function renderEventTypes(this: Calendar): void {
  const container = this.eventTypeContainer;
  container.children('.checkbox, .checkbox-label, br').remove();
  if (!container.length) return;
  for (const { id, label, translationKey, color = '', custom, checked, disabled } of this.settings
    .eventTypes) {
    // A plain colour `red` becomes the class `red07`, while a custom one is used as it is. The
    // user's `false` wins over a type's `checked: true`, since `??` falls back only where nothing
    // was chosen. The name keeps the type's id for `filterEventTypes`, as the element's id may
    // differ.
    const box = $('<input type="checkbox" class="checkbox calendar-color">')
      .addClass(custom ? color : `${color}07`)
      .attr({
        name: id,
        id: freeId(id),
        checked: (this.checkedTypes.get(id) ?? checked) ? 'true' : null,
        disabled: disabled ? 'true' : null,
      });
    addAttributes(box, this, this.settings.attributes, `legend-${id}`);
    const text = $('<label class="checkbox-label">').text(
      translationKey ? textIn(this, translationKey) : label,
    );
    container.append(box, text.attr('for', box.attr('id') ?? id), '<br>');
  }
}

/** The ids of the types whose box is not checked. */
export function filterEventTypes(this: Calendar): string[] {
  // Reads the boxes on the page, so without a container no type is filtered out.
  const boxes = this.eventTypeContainer.find<HTMLInputElement>('input.checkbox').toArray();
  return boxes.filter((box) => !box.checked).map((box) => box.name);
}

export function renderEventLegend(this: Calendar): void {
  // Removed before the setting is read, so turning the legend off also takes away the old one.
  this.eventLegend.remove();
  if (!this.settings.showEventLegend) return;
  const items = this.settings.eventTypes.map(({ id, label, color = '' }) => {
    const item = $('<div class="calendar-event-legend-item">').append(
      $('<span class="calendar-event-legend-swatch calendar-color">').addClass(color),
      $('<span class="calendar-event-legend-text">').text(label),
    );
    addAttributes(item, this, this.settings.attributes, `legend-mobile-${id}`);
    return item;
  });
  this.eventLegend = $('<div class="calendar-event-legend">').append(items);
  // The legend needs the month's table to stand after, so `build` draws the month first.
  this.monthView?.table.after(this.eventLegend);
}

export function getEventTypeLabel(this: Calendar, id: string | undefined): string {
  // Only a single match gives a label: two types with the same id give an empty string, as does a
  // missing id.
  const [type, second] = this.settings.eventTypes.filter((each) => id && each.id === id);
  return type && !second ? type.label : '';
}
