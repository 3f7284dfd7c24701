// Coloured days, and the list under the table that says what the colours mean.
import $ from 'jquery';
import { dateOf, daysBetween, partsOfKey, readDate } from '../days';
import { type DayLegendItem, legendHex, legendTint } from '../legend';
import type { MonthView } from './MonthView';

/**
 * An in-page view colours the text of a day, other views the whole cell. Whichever it is bears
 * `data-hex`, by which the hover handler finds it.
 */
const targetOf = (view: MonthView, cell: JQuery): JQuery =>
  view.settings.inPage ? cell.find('.day-text') : cell;

/** The colour of the first item that names a day: empty where none does, and nothing without a legend. */
export function getLegendColor(
  this: MonthView,
  year: number,
  month: number,
  day: number,
): string | undefined {
  const { showLegend, legend } = this.settings;
  if (!showLegend || !legend) return undefined;
  const date = dateOf(this, year, month, day);
  // Weekdays count from 0 for Sunday. The order of the legend decides between items: with a first
  // item for weekday 6 and a second that lists one Saturday by date, that Saturday takes the first
  // colour.
  const namesDay = ({ dayOfWeek, dates }: DayLegendItem) =>
    dayOfWeek?.includes(date.getDay()) || dates?.some((each) => daysBetween(readDate(each), date) === 0);
  return legend.find(namesDay)?.color ?? '';
}

export function setLegendColor(
  this: MonthView,
  cell: JQuery,
  year: number,
  month: number,
  day: number,
): void {
  if (!this.settings.showLegend) return;
  // Cells are used again, so a day without a colour must also lose the old one's mark: an empty
  // `hex` becomes null, at which jQuery removes `data-hex`.
  const hex = legendHex(this.getLegendColor(year, month, day) ?? '');
  targetOf(this, cell.toggleClass('is-colored', hex !== ''))
    .attr('data-hex', hex || null)
    .css(this.settings.inPage ? '--legendcolor' : 'background-color', legendTint(hex));
}

export function addLegend(this: MonthView): void {
  const { showLegend, legend, inPage, hideDays } = this.settings;
  // Removing the former list first lets `loadLegend` call this again, and clears the list when the
  // settings no longer ask for one.
  this.legend.remove();
  if (!showLegend || !legend || hideDays) return;
  const items = legend.map(({ name, color }) =>
    $('<div class="monthview-legend-item">').append(
      $('<span class="monthview-legend-swatch">').css('background-color', legendTint(legendHex(color))),
      $('<span class="monthview-legend-text">').text(name),
    ),
  );
  this.legend = $('<div class="monthview-legend">').append(items).insertAfter(this.table);
  // Positions can be compared once the list is in the page: if the first and last items differ in
  // their top, the items take more than one line.
  if (inPage)
    this.legend.toggleClass('is-wrapped', items[0]?.position().top !== items.at(-1)?.position().top);
}

/** Takes another legend, and colours the shown days by it. */
export function loadLegend(this: MonthView, items?: readonly DayLegendItem[] | null): void {
  // An empty list leaves the present legend as it is.
  if (!items?.length) return;
  this.settings.legend = items;
  this.addLegend();
  for (const { key, elem } of this.dayMap) this.setLegendColor(elem, ...partsOfKey(key));
}

export function handleLegendHover(view: MonthView): void {
  view.off('.legend');
  // The listener sits on the table body and reads `data-hex` at the time of the event, so days
  // coloured later need no listener of their own.
  view.listen(view.days, 'mouseenter.legend mouseleave.legend', '[data-hex]', (event) => {
    const target = $(event.currentTarget);
    const isOver = String(event.type) === 'mouseenter';
    const { inPage } = view.settings;
    const tint = legendTint(target.attr('data-hex') ?? '', isOver);
    // On leaving, an in-page day drops its inline ground, as its colour rests in `--legendcolor`;
    // other views need the plain tint written back.
    target.css('background-color', inPage && !isOver ? '' : tint);
    if (inPage) target.css('color', isOver ? view.dayNames.find('th').css('color') : '');
    // A selected day keeps its own ground, on which its number is white.
    const inner = target.not('.is-selected').find('.day-container, .day-text');
    // Leaving clears the style without asking for `is-selected`, so a day selected under the
    // pointer does not stay transparent.
    if (isOver) inner.css('background-color', 'transparent');
    else target.find('.day-container, .day-text').css('background-color', '');
  });
}
