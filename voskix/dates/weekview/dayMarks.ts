// The columns of disabled and of coloured days.
import { dateOfKey, keyOf, readDate } from '../days';
import { legendHex, legendTint } from '../legend';
import type { WeekView } from './WeekView';

/** The cells below a day's header, in either layout. */
function cellsUnder({ container }: WeekView, head: JQuery): JQuery {
  // index counts from 0 and nth-child from 1, so a header with the index 4 leads to the fifth cell
  // of each row. This holds as long as header and body rows begin with the same number of cells.
  return container
    .find('td, .week-view-body-cell, .week-view-footer-cell')
    .filter(`:nth-child(${head.index() + 1})`);
}

export function renderDisable(this: WeekView): void {
  const { dayOfWeek } = this.settings.disable;
  // The weekday is taken from the real date behind the key, with 0 for Sunday, so it is right in
  // any calendar.
  for (const { key, elem } of this.dayMap)
    if (dayOfWeek?.includes(dateOfKey(this, key).getDay())) this.renderDisableToContainer(elem);
}

export function renderDisableToContainer(this: WeekView, head: JQuery): void {
  head.add(cellsUnder(this, head)).addClass('is-disabled');
}

export function renderLegend(this: WeekView): void {
  const { showLegend, legend } = this.settings;
  if (!showLegend || this.isStackedView()) return;
  for (const { color, dates = [] } of legend ?? []) {
    const hex = legendHex(color);
    // A colour without a hex value gets no keys and marks nothing. Where two entries name the same
    // day, the later one wins.
    const keys = hex ? dates.map((date) => keyOf(this, readDate(date))) : [];
    for (const { elem } of this.dayMap.filter(({ key }) => keys.includes(key)))
      cellsUnder(this, elem)
        .children('.week-view-cell-wrapper')
        .add(elem.find('.week-view-all-day-wrapper'))
        .addClass('is-colored')
        .attr('data-hex', hex)
        .css('background-color', legendTint(hex));
  }
}
