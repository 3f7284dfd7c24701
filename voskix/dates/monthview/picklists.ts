// The month list and the year list of the pane.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { createIcon } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import type { MonthView } from './MonthView';

/**
 * The word serves twice: as the `is-` class of a list and as the `data-` attribute that holds a
 * link's value.
 */
export type Unit = 'month' | 'year';

const ARROW_TEXTS = {
  month: { up: 'PreviousMonth', down: 'NextMonth' },
  year: { up: 'PreviousYear', down: 'NextYear' },
};

/**
 * An item that stands in no list counts as a month, so this is for items already in theirs.
 */
export const unitOf = (item: JQuery): Unit =>
  item.closest('.picklist').hasClass('is-year') ? 'year' : 'month';
const valueItems = (list: JQuery): JQuery => list.children().not('.up, .down');
/**
 * Months count from 0, as in the `data-month` attribute. An empty set gives NaN.
 */
const numberOf = (item: JQuery): number => Number(item.children('a').attr(`data-${unitOf(item)}`));

function item(view: MonthView, link: JQuery, suffix: string): JQuery {
  link.attr('role', 'button').toggleClass('is-ripple', view.settings.inPage);
  addAttributes(link, view, view.settings.attributes, `btn-picklist-${suffix}`);
  return $('<li class="picklist-item">').append(link);
}

function valueItem(view: MonthView, unit: Unit, value: number): JQuery {
  // Without month names the number from 1 is shown, so the value 0 reads "1".
  const text = unit === 'year' ? value : (view.currentCalendar.months?.wide[value] ?? value + 1);
  const link = $('<a href="#" tabindex="-1">').attr(`data-${unit}`, value).text(text);
  // Six months in a row have six different remainders, so the suffixes stay unique within the
  // list, also after scrolling.
  return item(view, link, String(unit === 'year' ? value : value % 6));
}

function arrowItem(view: MonthView, unit: Unit, way: 'up' | 'down'): JQuery {
  const link = $('<a tabindex="0">')
    .attr('href', way === 'up' ? '#' : null)
    .append(audibleText(Locale.translate(ARROW_TEXTS[unit][way])), createIcon(`caret-${way}`));
  return item(view, link, `${unit}-${way}`).addClass(way);
}

/** Makes an item the selected one of its list; with an empty set, the list has none. */
export function selectItem(list: JQuery, selected: JQuery): void {
  // The old mark goes first, so that an empty `selected` simply leaves the list without one.
  const before = list.children('.is-selected').removeClass('is-selected');
  before.children('a').removeAttr('aria-current').attr('tabindex', -1);
  selected.addClass('is-selected').children('a').attr({ tabindex: 0, 'aria-current': 'true' });
}

export function appendMonthYearPicker(this: MonthView, month: number, year: number): void {
  const { showMonthYearPicker, yearsBack, yearsAhead } = this.settings;
  if (!showMonthYearPicker || !this.monthYearPane.length) return;
  const draw = (unit: Unit, first: number, count: number, selected: number): void => {
    const values = Array.from({ length: count }, (_, index) => valueItem(this, unit, first + index));
    const list = $(`<ul class="picklist is-${unit}">`);
    list.append(arrowItem(this, unit, 'up'), values, arrowItem(this, unit, 'down'));
    // The difference is the index of the selected value: month 7 in a list from 6 is at 1.
    selectItem(list, values[selected - first] ?? $());
    this.monthYearPane.find(`.picklist-section.is-${unit}`).empty().append(list);
  };
  // The months come as the half of the year around the given one, the years as a window: 2024 with
  // 2 back and 3 ahead gives 2022 to 2027.
  draw('month', month < 6 ? 0 : 6, 6, month);
  draw('year', year - yearsBack, yearsBack + 1 + yearsAhead, year);
  this.monthYearPane.toggleClass('is-yearfirst', this.yearFirst);
}

/** Moves a list by one value, in the direction of its arrow item. */
export function scrollList(view: MonthView, arrow: JQuery): void {
  const [list, unit] = [arrow.parent(), unitOf(arrow)];
  const items = valueItems(list);
  // Counted with the arrow item in front, and read before the items change; -1 if nothing is
  // selected.
  const place = list.children('.is-selected').index();
  // Months go round, so -1 becomes 11 and 12 becomes 0; years simply go on.
  const itemFor = (value: number): JQuery =>
    valueItem(view, unit, unit === 'month' ? (value + 12) % 12 : value);
  if (arrow.hasClass('up')) {
    arrow.after(itemFor(numberOf(items.first()) - 1));
    items.last().remove();
  } else {
    arrow.before(itemFor(numberOf(items.last()) + 1));
    items.first().remove();
  }
  // The place stays and the value moves: with 2022 to 2027 and 2024 selected, "up" selects 2023.
  // In the page a selected value is given up instead.
  const keepsPlace = place >= 0 && (!view.settings.inPage || arrow.hasClass('is-selected'));
  selectItem(list, keepsPlace ? list.children().eq(place) : $());
}

/** The month and the year that are selected in the pane. A list without a selected value gives its last. */
export function getPaneSelection(this: MonthView): Record<Unit, number> {
  const read = (unit: Unit): number => {
    const items = valueItems(this.monthYearPane.find(`.picklist.is-${unit}`));
    return numberOf(items.is('.is-selected') ? items.filter('.is-selected') : items.last());
  };
  return { month: read('month'), year: read('year') };
}
