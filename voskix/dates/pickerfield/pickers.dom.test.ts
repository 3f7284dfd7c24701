// What the pickers write, they and their masks and rules read back.
import $ from 'jquery';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { Locale } from '../../locale/english';
import '../../page/findComponents';
import type { Given } from '../../core/settings';
import { Trackdirty } from '../../fields/trackdirty/Trackdirty';
import { cultureNames, inCulture, loadCulture } from '../../testing/cultures';
import { backspace, insert, type } from '../../testing/typing';
import { DatePicker, type DatePickerSettings } from '../datepicker/DatePicker';
import { errorsOf, newField } from '../testing/fields';
import { TimePicker } from '../timepicker/TimePicker';

/**
 * Midnight's hour, half past noon and the evening, where clocks of 12 and of 24 hours differ most.
 * Months count from 0, so these are in March, December and September.
 */
const MOMENTS = [new Date(2024, 2, 5, 0, 5), new Date(2025, 11, 31, 12, 30), new Date(2026, 8, 9, 21, 45)];

/** Puts a text into a field as pasting does, through its mask, and leaves the field. */
function paste({ element }: DatePicker | TimePicker, text: string): void {
  // The field is emptied before the focus, at which the picker notes what it holds. So the pasted
  // text counts as a change even where it equals the one before.
  element.val('').trigger('focus').val(text).trigger('input').trigger('blur');
}
// Pickers also listen on the document element, which emptying the body does not reach, so they are
// destroyed first.
afterEach(() => void $('body').destroy().empty());

// One picker writes each moment and a second one, which gets nothing but the text, has to arrive
// at the same date without a message.
test.each(cultureNames)('%s', async (name) => {
  await inCulture(name);
  const kinds = [{}, { showTime: true }, { dateFormat: 'd MMMM yyyy' }];
  for (const settings of kinds) {
    const [writer, reader] = [new DatePicker(newField(), settings), new DatePicker(newField(), settings)];
    for (const moment of MOMENTS) {
      writer.setValue(moment);
      paste(reader, writer.text);
      // Without a time part the date is read as midnight: 31 December 2025 12:30 becomes 31
      // December 2025 0:00.
      const expected = 'showTime' in settings ? moment : new Date(moment.toDateString());
      expect([reader.text, reader.currentDate, errorsOf(reader)]).toEqual([writer.text, expected, '']);
    }
  }

  // As people type it: without zeros, with any separator.
  const typist = new DatePicker(newField(), { showTime: true });
  // The index also picks the separator: a dot for the first moment, a slash for the second and a
  // hyphen for the third.
  for (const [index, moment] of MOMENTS.entries()) {
    typist.setValue(moment);
    const { text } = typist;
    // Only zeros at the start of a number go, and only separators before a digit change. In German
    // the third moment, "09.09.2026 21:45", is typed as "9-9-2026 21:45".
    const typed = text.replace(/(?<!\d)0(?=\d)/g, '').replace(/[./-](?=\d)/g, './-'[index] ?? '');
    typist.element.trigger('focus').val('');
    type(typist.element[0] as HTMLInputElement, typed);
    typist.element.trigger('blur');
    // The typed text serves as the message, to tell which of the moments failed.
    expect([typist.text, typist.currentDate, errorsOf(typist)], typed).toEqual([text, moment, '']);
  }

  // A range has to come back whole: both as the picker's range value and as the text of its field.
  const written = new DatePicker(newField(), {
    range: { useRange: true, start: MOMENTS[0], end: MOMENTS[1] },
  });
  const read = new DatePicker(newField(), { range: { useRange: true } });
  paste(read, written.text);
  expect([read.getRangeValue(), read.text, errorsOf(read)]).toEqual([written.text, written.text, '']);

  const time = new TimePicker(newField());
  for (const moment of MOMENTS) {
    const text = Locale.formatDate(moment, time.format) ?? '';
    paste(time, text);
    time.openTimePopup();
    // The clock counts 24 hours whatever the format, so 9:45 PM must give 21, 45 and 0 seconds.
    expect(time.selectedClock).toEqual([moment.getHours(), moment.getMinutes(), 0]);
    // Confirming the unchanged clock must write the very text that was read.
    $('.set-time').trigger('click');
    expect([time.text, errorsOf(time)]).toEqual([text, '']);
  }
});

// Dates get the culture's separators, but their numbers keep their order: 31.12.2024 in en-US
// becomes 31/12/2024 and is refused, as there is no month 31. In a time without a colon the last
// two of three or four digits are the minutes, so 130 is 1:30, while one or two digits are the
// hour alone.
test.each([
  ['en-US', '31.12.2024', '31/12/2024', 'This is not a date'],
  ['en-US', '2024-12-31', '2024/12/31', 'This is not a date'],
  ['sv-SE', '13.5.2024', '13-5-2024', 'Det här är inte ett giltigt datum'],
  ['en-US', '21:30', '9:30 PM', ''],
  ['en-US', '2130', '9:30 PM', ''],
  ['de-DE', '9:30 pm', '21:30', ''],
  ['de-DE', '9 pm', '21:00', ''],
  ['en-US', '9 pm', '9:00 PM', ''],
  ['en-US', '130', '1:30 AM', ''],
  ['ko-KR', '9:30', '오전 9:30', ''],
  ['ko-KR', '1930', '오후 7:30', ''],
  ['zh-TW', '12:30 pm', '下午12:30', ''],
  ['es-ES', '12312024', '12/31/2024', 'La fecha no es válida'],
  ['en-US', '130pm', '1:30 PM', ''],
  ['en-US', '9', '9:00 AM', ''],
  ['de-DE', '1030pm', '22:30', ''],
  ['de-DE', '215', '02:15', ''],
  ['de-DE', '930', '09:30', ''],
  ['de-DE', '12', '12:00', ''],
])('in %s, %s as others write it becomes no other value', async (name, typed, text, error) => {
  await inCulture(name);
  // Dots, hyphens or eight digits in a row mark the rows for a date; the others are times.
  const picker = /[.-]|\d{8}/.test(typed) ? new DatePicker(newField()) : new TimePicker(newField());
  picker.focusField();
  type(picker.element[0] as HTMLInputElement, typed);
  picker.element.trigger('blur');
  expect([picker.text, errorsOf(picker)]).toEqual([text, error]);
});

const RANGE = { range: { useRange: true } };
// Text that cannot be read stays visible with its message. 20121011 is split with the year first
// and refused in de-DE, though its digits would also fit 20.12.1011. The two dates of a range may
// be parted by a dash, a hyphen or a mere space, and come out with " - "; a start without its year
// is not completed from the end.
test.each<[name: string, settings: Given<DatePickerSettings>, pasted: string, text: string, error: string]>([
  ['en-US', {}, '4 March 2024', '4 March 2024', 'This is not a date'],
  ['en-US', {}, '20240304', '2024/03/04', 'This is not a date'],
  ['de-DE', {}, '20121011', '2012.10.11', 'Dies ist kein gültiges Datum'],
  ['en-US', {}, '11/2024', '11/2024', 'This is not a date'],
  ['en-US', {}, ' 3/4/2024 ', '3/4/2024', ''],
  ['sv-SE', {}, ' 3/4/2024', '3-4-2024', 'Det här är inte ett giltigt datum'],
  ['en-US', { showTime: true }, '3/4/2024 130pm', '3/4/2024 1:30 PM', ''],
  ['de-DE', { showTime: true }, '4.3.2024 215', '04.03.2024 02:15', ''],
  ['de-DE', { showTime: true }, '4.3.2024 9', '04.03.2024 09:00', ''],
  ['en-US', RANGE, '2/3/2024 – 12/15/2024', '2/3/2024 - 12/15/2024', ''],
  ['en-US', RANGE, '2/3/2024-12/15/2024', '2/3/2024 - 12/15/2024', ''],
  ['en-US', RANGE, '2/3/2024 12/15/2024', '2/3/2024 - 12/15/2024', ''],
  ['en-US', RANGE, '2/3-10/11/2024', '2/3-10/11/2024', 'This is not a date (2/3-10/11/2024)'],
])('in %s with %j a pasted "%s" becomes "%s"', async (name, settings, pasted, text, error) => {
  await inCulture(name);
  const picker = new DatePicker(newField(), settings);
  picker.focusField();
  // The text arrives as one input of the type that browsers report for pasting, not key by key.
  insert(picker.element[0] as HTMLInputElement, pasted, 'insertFromPaste');
  picker.element.trigger('blur');
  expect([picker.text, errorsOf(picker)]).toEqual([text, error]);
});

// 20 without its last digit is 2, and 030 after it makes 2030. Korean writes the day period before
// the digits, so it changes in front of the place where the typing goes on.
test('a time goes on where its last digit was taken back, also where its day period has changed with it', async () => {
  await inCulture('ko-KR');
  const picker = new TimePicker(newField());
  const input = picker.element[0] as HTMLInputElement;
  picker.focusField();
  type(input, '20');
  backspace(input);
  type(input, '030');
  expect(picker.text).toBe('오후 8:30');
});

test.each([
  ['4.1.20', '27', '04.01.2027', DatePicker],
  ['10', ':45', '10:45', TimePicker],
])('"%s" goes on with "%s" after a look into another window', async (half, rest, text, Picker) => {
  await inCulture('de-DE');
  const picker = new Picker(newField());
  const input = picker.element[0] as HTMLInputElement;
  picker.focusField();
  type(input, half);
  // The handlers run while the field stays the active element, and the event claims to come from
  // the browser. By these two signs the picker takes the window as left, and neither completes nor
  // judges the half-typed text.
  picker.element.triggerHandler($.Event('blur', { originalEvent: { isTrusted: true } }));
  await new Promise((done) => setTimeout(done, 350)); // rules wait for a pause
  expect($('.message-text').text()).toBe('');
  picker.element.triggerHandler('focus');
  type(input, rest);
  // Now the focus really leaves the field, so the text is read and put into its proper form.
  picker.element.trigger('blur');
  expect(picker.text).toBe(text);
});

test('a field that is only passed through keeps its text and says nothing', async () => {
  await inCulture('de-DE');
  // Neither text is in the form that the pickers write, 05.03.2024 and 09:30, so a needless
  // rewriting would show.
  const pickers = [new DatePicker(newField('5.3.2024')), new TimePicker(newField('9:30'))];
  const changes = vi.fn();
  for (const { element } of pickers) element.on('change', changes).trigger('focus').trigger('blur');
  expect([...pickers.map(({ text }) => text), changes.mock.calls]).toEqual(['5.3.2024', '9:30', []]);
  expect(pickers.map(errorsOf)).toEqual(['', '']);
});

test("pickers of another culture than the page's write and check in their own", async () => {
  await loadCulture('ar-SA');
  const date = new DatePicker(newField(), { locale: 'ar-SA', showTime: true });
  date.setValue(new Date(2024, 2, 11, 15, 0));
  const { text } = date;
  paste(date, text);
  // The hour closes the parts that are compared. The Islamic months count from 0 too, so 8 is
  // Ramadan, the ninth, whose first day in 1445 was 11 March 2024.
  expect([date.text, date.currentDateIslamic?.slice(0, 4), errorsOf(date)]).toEqual([
    text,
    [1445, 8, 1, 15],
    '',
  ]);

  await loadCulture('de-DE');
  const time = new TimePicker(newField());
  // The picker began in the page's culture; the new setting alone must bring the German format.
  expect(time.updated({ locale: 'de-DE' }).format).toBe('HH:mm');
});

test('a field whose culture does not come changes no date, and writes when it has come', async () => {
  // The events on the script element play the arrival or the failure of the culture's file, at a
  // moment that the test chooses.
  const arrive = (type: 'load' | 'error') =>
    $('script[src$="nl-NL.js"]').last()[0]?.dispatchEvent(new Event(type));
  await loadCulture('nl-NL');
  const dutch = Locale.cultures['nl-NL'] ?? {};
  // The culture is taken out again, so that the pickers have to wait for it.
  delete Locale.cultures['nl-NL'];
  // The day comes first here: read with the month first, this would be 3 April and not 4 March.
  const field = newField('04-03-2024');
  const picker = new DatePicker(field, { locale: 'nl-NL' });
  const [blank, cleared] = [newField(), newField('05-03-2024')].map(
    (each) => new DatePicker(each, { locale: 'nl-NL' }),
  );
  const texts = () => [picker, blank, cleared].map((each) => each?.text);
  field.trigger('blur');
  // Setting a date before the culture has come leaves the field empty; the day is kept and written
  // later.
  blank?.setValue(new Date(2024, 2, 6));
  cleared?.setValue('');
  expect(texts()).toEqual(['04-03-2024', '', '']);
  arrive('error');
  field.trigger('blur');
  expect(texts()).toEqual(['04-03-2024', '', '']);

  // The data has to be in place when the load event is heard, as a real script would have run by
  // then.
  Locale.addCulture('nl-NL', dutch);
  arrive('load');
  field.trigger('blur');
  // The waiting day is written now, the cleared field stays empty, and the page's text is read as
  // 4 March.
  expect([...texts(), picker.currentDate]).toEqual(['04-03-2024', '06-03-2024', '', new Date(2024, 2, 4)]);
});

test('a month that was only looked at does not become the date when the format changes', () => {
  const picker = new DatePicker(newField());
  picker.setValue(new Date(2024, 2, 5));
  picker.openCalendar();
  $('.btn-monthyear-pane').trigger('click');
  // Months count from 0, so this is May, while the chosen day is in March.
  $('.picklist.is-month [data-month="4"]').trigger('click');
  $('.popup-footer .btn-primary').trigger('click');
  picker.closeCalendar();
  expect(picker.updated({ dateFormat: 'yyyy-MM-dd' }).text).toBe('2024-03-05');
});

test('a started page gets another culture: what its pickers have written is the same day and time there', async () => {
  const settings = [{}, { showTime: true }, { range: { useRange: true } }];
  const pickers = settings.map((each) => new DatePicker(newField(), each));
  const time = new TimePicker(newField());
  const texts = ['3/5/2024', '3/5/2024 9:30 PM', '3/5/2024 - 4/6/2024', '9:30 PM'];
  const all = [...pickers, time];
  for (const [index, { element }] of all.entries()) {
    element.trigger('focus');
    type(element[0] as HTMLInputElement, texts[index] ?? '');
    element.trigger('blur');
  }
  // The page's own text is written for the culture that the page was about to get.
  const given = new DatePicker(newField('5.3.2024'));
  // The listener comes after the typing, so it hears only what the change of culture sets off,
  // which must be nothing.
  const changes = vi.fn();
  $('body').on('change', changes);
  await inCulture('de-DE');
  expect(all.map(({ text }) => text)).toEqual([
    '05.03.2024',
    '05.03.2024 21:30',
    '05.03.2024 - 06.04.2024',
    '21:30',
  ]);
  expect([given.text, ...[...all, given].map(errorsOf), changes.mock.calls]).toEqual([
    '5.3.2024',
    '',
    '',
    '',
    '',
    '',
    [],
  ]);
  // Emptying the body removes what is in it, but not a listener on the body itself.
  $('body').off('change');
});

test('a day and a time stay the same where the next culture differs only in its calendar or names', async () => {
  const [day, time] = [new DatePicker(newField('3/4/2027')), new TimePicker(newField('3:45 PM'))];
  const texts: string[][] = [];
  // Spanish has the slashes of en-US but the day first, so a text left as it was would pass for
  // another day. Coming back to ar-SA and en-US shows that nothing shifts on the way.
  for (const culture of ['ar-SA', 'es-ES', 'ar-SA', 'en-US']) {
    await inCulture(culture);
    texts.push([day.text, time.text]);
  }
  const arabic = ['25/9/1448', '3:45 م'];
  expect(texts).toEqual([arabic, ['4/3/2027', '15:45'], arabic, ['3/4/2027', '3:45 PM']]);
});

test('a reset gives back the same day, period and time after a change of language', async () => {
  // The attribute, and not only the present value, is what a form's reset gives back.
  const fieldOf = (text: string) => newField().attr('value', text);
  const pickers = [
    new DatePicker(fieldOf('3/4/2027')),
    new DatePicker(fieldOf('3/4/2027 - 5/6/2027'), RANGE),
    new TimePicker(fieldOf('3:45 PM')),
    new DatePicker(fieldOf('2027-03-04')),
  ];
  $('.field').wrapAll('<form>');
  await inCulture('de-DE');
  document.forms[0]?.reset();
  // The last text is not in the form that an en-US picker writes, so it is left alone; the others
  // are rewritten as the same day, period and time.
  const texts = ['04.03.2027', '04.03.2027 - 06.05.2027', '15:45', '2027-03-04'];
  expect(pickers.map(({ text }) => text)).toEqual(texts);
});

test.each([
  ['day', DatePicker, '3/4/2027', '5/6/2027', '04.03.2027'],
  ['time', TimePicker, '3:45 PM', '4:00 PM', '15:45'],
])('a %s that is first changed and then put right is unchanged, also in another language', async (...row) => {
  // The last entry is the first value as German writes it.
  const [, Picker, first, other, again] = row;
  const { element } = new Picker(newField(first).attr('data-trackdirty', 'true'));
  new Trackdirty(element);
  const isMarkedAt = (text: string) => element.val(text).trigger('change').hasClass('dirty');
  expect(isMarkedAt(other)).toBe(true);
  // The original that changes are told by has to be rewritten with the culture; otherwise the
  // German text of the same day or time would count as changed.
  await inCulture('de-DE');
  expect(isMarkedAt(again)).toBe(false);
});

test('what the page has written goes with its culture, unless it was written for the one on its way', async () => {
  const texts = ['5/8/2027', '5/8/2027 6:30 PM', '5/8/2027 - 6/9/2027', '6:30 PM'];
  const start = (values = texts) => [
    new DatePicker(newField(values[0])),
    new DatePicker(newField(values[1]), { showTime: true }),
    new DatePicker(newField(values[2]), { range: { useRange: true } }),
    new TimePicker(newField(values[3])),
  ];
  await loadCulture('en-GB');
  const british = Locale.cultures['en-GB'] ?? {};
  // The first pickers get their texts while en-US is in force; the second ones start empty and are
  // filled once British is on its way.
  const [known, filled] = [start(), start([])];
  delete Locale.cultures['en-GB'];
  // Registered before the culture is set, so that the page returns to en-US even if a check fails.
  onTestFinished(() => void Locale.set('en-US'));
  // Not awaited, since the data comes only when the test adds it below.
  void Locale.set('en-GB');
  for (const [index, { element }] of filled.entries()) element.val(texts[index] ?? '').trigger('change');
  // These start with their texts while the culture is awaited, so they count as written for it,
  // like the filled ones.
  const early = start();
  // The file of another culture comes first.
  for (const picker of known) picker.startAgain();
  Locale.addCulture('en-GB', british);
  $('script[src$="en-GB.js"]')[0]?.dispatchEvent(new Event('load'));
  const shown = (pickers: typeof known) => pickers.map((picker) => picker.startAgain() ?? picker.text);
  // Written in en-US, 5/8/2027 is 8 May, and so 08/05/2027 in Britain.
  expect(shown(known)).toEqual(['08/05/2027', '08/05/2027 18:30', '08/05/2027 - 09/06/2027', '18:30']);
  // The same texts written for Britain mean 5 August, so the day and the month keep their places.
  const forBritain = ['5/8/2027', '5/8/2027 6:30 PM', '05/08/2027 - 06/09/2027', '18:30'];
  expect([shown(filled), shown(early)]).toEqual([forBritain, forBritain]);
});

test('a label says how to choose also where it and its field are not in the page yet', () => {
  // Field and label are never put into the document, so a search of the page would not find the
  // label by the field's id.
  const parts = $('<label for="day">Day</label><input id="day">');
  new DatePicker(parts.last());
  expect(parts.first().text()).toBe('Day. Press Down to choose');
});
