// Numbers, dates and times as people enter them, in any culture and any kind of field. What a field cannot take is
// refused where it stands: no value becomes another.
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { editors } from '../datagrid/editors';
import { formatters } from '../datagrid/formatters';
import { editable } from '../datagrid/testing/edits';
import { makeGrid, texts } from '../datagrid/testing/grids';
import { Calendar } from '../dates/calendar/Calendar';
import { DatePicker } from '../dates/datepicker/DatePicker';
import { errorsOf, newField } from '../dates/testing/fields';
import { TimePicker } from '../dates/timepicker/TimePicker';
import { Locale } from '../locale/english';
import type { DateParts } from '../locale/state';
import '../page/findComponents';
import { cultureNames, inCulture } from '../testing/cultures';
import { chanceOf, seedsUpTo } from '../testing/seeded';
import { insert, type } from '../testing/typing';

// The time zone is stubbed for one seed only and has to be given back.
afterEach(() => {
  $('body').destroy().empty();
  vi.unstubAllEnvs();
});

// A seed settles the zone, the culture and whether texts are pasted or typed; these hold for all
// four rounds. The zone is set before any date is made, so that building and reading dates agree
// on it.
test.each(seedsUpTo(12))('seed %i', async (seed) => {
  const { below, oneOf } = chanceOf(seed);
  vi.stubEnv('TZ', oneOf(['America/New_York', 'Europe/Berlin', 'Asia/Tokyo']));
  const culture = oneOf(cultureNames);
  await inCulture(culture);
  const isPasted = below(2) === 0;
  /** Enters a text into an empty field, and leaves it. */
  const enter = (field: JQuery, text: string): void => {
    // The field is emptied first, so nothing of an earlier entry mixes with the text. "change"
    // comes before "blur", as in a browser when somebody leaves a field.
    const input = field.val('')[0] as HTMLInputElement;
    input.focus();
    if (isPasted) insert(input, text);
    else type(input, text);
    field.trigger('change').trigger('blur');
  };
  const what = (text: string): string => `${culture}, ${isPasted ? 'pasted' : 'typed'}: ${text}`;

  for (let round = 0; round < 4; round++) {
    // ---- Numbers
    const number = oneOf([7, 52, 0.5, 1.5, 0.125, 12.75, 1234, 1234.5, 98_765.43]);
    // The same number is written with the culture's grouping, without grouping, with a dot and
    // with a comma: 1234.5 also comes as "1234,5".
    const text = oneOf([
      Locale.formatNumber(number, { minimumFractionDigits: 0 }),
      Locale.formatNumber(number, { minimumFractionDigits: 0, group: '' }),
      String(number),
      String(number).replace('.', ','),
    ]) as string;
    // What counts is how the culture reads the text, not `number` itself, since a dot or comma may
    // mean something else there. The masked field, the cell and the filter must all agree with
    // this reading.
    const meant = Locale.parseNumber(text);
    const masked = newField();
    // Three decimals are needed for 0.125. Grouping may be on or off, because the result is parsed
    // before it is compared.
    masked.mask({
      process: 'number',
      locale: culture,
      patternOptions: { decimalLimit: 3, allowThousandsSeparator: below(2) === 0 },
    });
    enter(masked, text);
    expect(Locale.parseNumber(String(masked.val())), what(text)).toBe(meant);

    // The cell starts with 3, which is none of the numbers above, so an entry that was ignored
    // cannot pass.
    const rows = [{ value: 3 }, { value: meant }];
    const grid = editable({ numberFormat: { minimumFractionDigits: 0 } }, rows);
    grid.makeCellEditable(0, 0);
    // If no editor is open, the empty set has no element and `enter` throws at its focus.
    enter(grid.editor?.input ?? $(), text);
    grid.commitCellEdit();
    expect(rows[0]?.value, `a cell in ${what(text)}`).toBe(meant);

    const columns = [{ id: 'value', field: 'value', name: 'Value', filterType: 'decimal' }];
    // A filter that is ignored leaves two rows, and one that reads another number leaves none.
    // Only the right reading leaves one.
    const filtered = makeGrid({ columns, dataset: [{ value: 3 }, { value: meant }], filterable: true });
    const filter = filtered.element.find('[data-column-id="value"] input');
    enter(filter, text);
    filter.trigger($.Event('keydown', { key: 'Enter' }));
    expect(texts(filtered), `a filter in ${what(text)}`).toHaveLength(1);

    // ---- Dates, without zeros and with any separator
    const date = new Date(2020 + below(9), below(12), 1 + below(28), below(24), below(60));
    // Under an Islamic calendar the text is written with that calendar's parts, while the expected
    // day stays the Gregorian `date`.
    const parts = Locale.isIslamic() ? (Locale.gregorianToUmalqura(date) as DateParts) : date;
    const separator = oneOf(['.', '/', '-']);
    // Zeros go only where no digit stands before them: "05.01.2024" becomes "5.1.2024", then
    // perhaps "5/1/2024". A separator is exchanged only before a digit, so a dot at the end stays.
    const day = (Locale.formatDate(parts, { date: 'short' }) ?? '')
      .replace(/(?<!\d)0(?=\d)/g, '')
      .replace(/[./-](?=\s?\d)/g, separator);
    const picker = new DatePicker(newField());
    enter(picker.element, day);
    expect([picker.currentDate?.toDateString(), errorsOf(picker)], what(day)).toEqual([
      date.toDateString(),
      '',
    ]);

    // The old day lies before 2020, outside the years that are drawn, so an unchanged cell cannot
    // pass.
    const jobs = [{ value: new Date(2019, 0, 1) }];
    const dated = editable({ editor: editors.Date, formatter: formatters.Date }, jobs);
    dated.makeCellEditable(0, 0);
    enter(dated.editor?.input ?? $(), day);
    dated.commitCellEdit();
    expect(new Date(jobs[0]?.value ?? '').toDateString(), `a cell in ${what(day)}`).toBe(date.toDateString());

    // What another culture writes, or what somebody stops typing, is that day or none.
    const numbersOf = (each: string): number[] =>
      (each.match(/\d+/g) ?? []).map((digits) => Number(digits) % 100);
    const foreign = oneOf(
      ['M/d/yyyy', 'd.M.yyyy', 'yyyy-MM-dd', 'dd/MM/yy'].map((each) => Locale.formatDate(date, each) ?? ''),
    );
    // The second text is the day cut after one or more characters. Numbers are compared in order
    // and modulo 100, so "24" may become 2024, but day and month may not change places. An emptied
    // field or one with an error passes.
    for (const strange of [foreign, day.slice(0, 1 + below(day.length))]) {
      enter(picker.element, strange);
      if (picker.text && !errorsOf(picker))
        expect(numbersOf(picker.text), what(strange)).toEqual(numbersOf(strange));
    }

    // ---- Times
    const time = (Locale.formatDate(date, { date: 'hour' }) ?? '').replace(/(?<!\d)0(?=\d:)/g, '');
    // The time has lost a zero only from its hour: "09:05" is entered as "9:05".
    const clock = new TimePicker(newField());
    enter(clock.element, time);
    clock.openTimePopup();
    expect([clock.selectedClock.slice(0, 2), errorsOf(clock)], what(time)).toEqual([
      [date.getHours(), date.getMinutes()],
      '',
    ]);
    clock.closeTimePopup();
    const [hours, minutes] = [date.getHours(), String(date.getMinutes()).padStart(2, '0')];
    // Five past one in the afternoon gives "13:05", "1305" or "1:05 PM". Midnight's hour is 0 in
    // the first two and 12 in the last, where `0 % 12 || 12` gives 12.
    const strange = oneOf([
      `${hours}:${minutes}`,
      `${String(hours).padStart(2, '0')}${minutes}`,
      `${hours % 12 || 12}:${minutes} ${hours < 12 ? 'AM' : 'PM'}`,
    ]);
    enter(clock.element, strange);
    // Refusing the text is allowed here; taking it as another time is not.
    if (clock.text && !errorsOf(clock)) {
      clock.openTimePopup();
      expect(clock.selectedClock.slice(0, 2), what(strange)).toEqual([date.getHours(), date.getMinutes()]);
      clock.closeTimePopup();
    }

    // The event ends at 23:59, so no time that is drawn puts its start after its end.
    const event = { id: 'a', starts: new Date(2024, 0, 17, 1), ends: new Date(2024, 0, 17, 23, 59) };
    const host = $('<div><div class="calendar-monthview"></div></div>').appendTo('body');
    const calendar = new Calendar(host, { year: 2024, month: 0, day: 17, events: [event] });
    calendar.updateEvent({ id: 'a', startsHourLocale: time });
    const starts = new Date(calendar.settings.events[0]?.starts ?? '');
    expect([starts.getHours(), starts.getMinutes()], `an event in ${what(time)}`).toEqual([
      date.getHours(),
      date.getMinutes(),
    ]);
    calendar.destroy();
  }
});
