// The lists for hours, minutes, seconds and the day period.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Dropdown } from '../../fields/dropdown/Dropdown';
import { pad } from '../../locale/formatDate';
import type { Clock } from '../../locale/parseTime';
import { textIn } from '../culture';
import type { TimePicker } from './TimePicker';
import { partsOf, type TimeParts } from './timeParts';

const PARTS = {
  hours: { text: 'Hours', id: 'hoursId' },
  minutes: { text: 'Minutes', id: 'minutesId' },
  seconds: { text: 'Seconds', id: 'secondsId' },
  period: { text: 'Period', id: 'periodId' },
} as const;

const option = (value: string): JQuery => $('<option>').val(value).text(value);

const steps = (step: number): string[] =>
  Array.from({ length: Math.ceil(60 / step) }, (_each, index) => pad(index * step));

function hoursOf(picker: TimePicker, period?: string): string[] {
  const last = picker.getMaxHourRange(picker.initValues, picker.hasPeriodList, period);
  const isTwelveHour = !picker.is24HourFormat();
  const hours = Array.from(
    { length: isTwelveHour ? 12 : 24 },
    (_each, index) => index + Number(isTwelveHour),
  );
  // The first hour of each half of the day is 12.
  return hours
    .filter((hour) => hour <= last || (isTwelveHour && hour === 12))
    .map((hour) => picker.hourText(hour));
}

/** Selects a value of a list. One that is off the step is put first. */
export function offer(select: JQuery, value: string): void {
  if (!select.children().is((_index, each) => each.textContent === value)) select.prepend(option(value));
  controlOf(select.val(value), 'dropdown')?.updated();
}

/** Draws the lists, set to the time in the field. */
export function drawSelectors(picker: TimePicker): JQuery {
  const { settings } = picker;
  picker.initValues = picker.getTimeFromField();
  const parts = $('<div class="time-parts">');
  const colon = (text: string): JQuery => $('<span class="label colons" aria-hidden="true">').text(text);
  const add = (name: keyof TimeParts, values: readonly string[], isSeparated = false): JQuery => {
    const id = picker[PARTS[name].id];
    const select = $(`<select class="${name} dropdown" data-options="{'noSearch': 'true'}">`)
      .attr({ id })
      .append(values.map(option));
    // The field's time is offered whatever the settings say: nobody has asked for another.
    offer(select, picker.initValues[name] ?? '');
    $('<div class="time-part">')
      .append($('<label>').attr('for', id).text(textIn(picker, PARTS[name].text)), select)
      .append(isSeparated ? colon(picker.getTimeSeparator()) : $())
      .appendTo(parts);
    const dropdown = new Dropdown(select);
    picker.mark(dropdown.pseudoElem, name);
    picker.drawn.push(() => dropdown.destroy());
    return select;
  };

  picker.hourSelect = add('hours', hoursOf(picker), true);
  picker.minuteSelect = add('minutes', steps(settings.minuteInterval), picker.hasSeconds());
  picker.secondSelect = picker.hasSeconds() ? add('seconds', steps(settings.secondInterval)) : $();
  if (picker.hasPeriodList) parts.append(colon(''));
  picker.periodSelect = picker.hasPeriodList ? add('period', picker.dayPeriods) : $();
  return $('<div class="timepicker-popup-content">').append(parts);
}

/** Sets the lists to the time of a date. */
export function showClock(picker: TimePicker, date: Date): void {
  const { hourSelect, minuteSelect, secondSelect, periodSelect } = picker;
  const clock: Clock = [date.getHours(), date.getMinutes(), date.getSeconds()];
  const { hours, minutes, seconds = '', period = '' } = partsOf(clock, picker.format, picker.dayPeriods);
  if (periodSelect.length) offer(periodSelect, period);
  offer(hourSelect, hours);
  offer(minuteSelect, minutes);
  if (secondSelect.length) offer(secondSelect, seconds);
}

/** The time that the lists show. They keep it after they have left the page. */
export function selectedParts({
  hourSelect,
  minuteSelect,
  secondSelect,
  periodSelect,
}: TimePicker): TimeParts {
  const read = (select: JQuery): string => String(select.val() ?? '');
  return {
    hours: read(hourSelect),
    minutes: read(minuteSelect),
    seconds: read(secondSelect),
    period: read(periodSelect),
  };
}

export function bindSelectors(picker: TimePicker): void {
  const { popup, hourSelect, periodSelect } = picker;
  // Morning and afternoon may end at different hours.
  picker.listen(periodSelect, 'change.popup', () => {
    const { hours, period } = selectedParts(picker);
    const values = hoursOf(picker, period);
    offer(hourSelect.empty().append(values.map(option)), values.includes(hours) ? hours : picker.hourText(1));
  });
  picker.listen(popup, 'keydown.popup', 'div.dropdown', ({ key, currentTarget }) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
    if (!step) return true;
    const lists = popup.find('div.dropdown');
    lists.get((lists.index(currentTarget) + step) % lists.length)?.focus();
    return false;
  });
}
