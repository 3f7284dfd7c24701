/*
 * Calls the checks in the registry directly, without a form validator, and compares which values
 * they accept. `passes` looks a rule up by name and hands it a value, a field and perhaps a grid
 * context; `picker` makes a field that carries date picker settings as jQuery data. The rules are
 * objects shared by the whole file, and a check may change the message of its rule, so a test
 * reads the message after the check it belongs to.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { Locale } from '../locale/english';
import { cultureNames, inCulture, loadCulture } from '../testing/cultures';
import type { DisabledDays } from './rules/disabledDays';
import { Validation, type ValidationRule } from './Validation';

const rule = (name: string) => Validation.rules[name] as ValidationRule;
const passes = (name: string, value: unknown, field = $('<input>'), context?: object) =>
  !!rule(name).check(value, field, context);
const picker = (settings: object, more: object = {}) =>
  $('<input>').data('datepicker', { pattern: 'M/d/yyyy', settings, ...more });

// Each row lists values that must pass, then values that must fail. Both lists are filtered
// together and must leave exactly the first, so one wrong verdict in either direction breaks the
// row.
test.each<[string, unknown[], unknown[]]>([
  ['required', ['a', '<5 bar', 0, true, ['a']], ['', ' <p> </p>', Number.NaN, false, [], null]],
  [
    'email',
    ['', 'm.berg@a.example.co.uk', "jörg.o'neil+site@b.de "],
    ['a@b.c', '.a@b.de', `a@b.${'c'.repeat(17)}`, 'a b@c.de'],
  ],
  ['passwordReq', ['', 'Abcdefg1!x'], ['Abcdefg1!', 'Abcdefg1 !x', 'abcdefg1!x']],
  ['date', ['', '2/29/2024', '2/29/2024 3:05 PM', new Date()], ['2/30/2024', '2/3/24', 'soon', new Date('')]],
  ['time', ['', '3:05 PM'], ['13:05 PM', '3:5 PM']],
  ['test', ['1'], [' 1']],
])('the rule %s', (name, good, bad) => {
  expect([...good, ...bad].filter((value) => passes(name, value))).toEqual(good);
});

// 3/4/2024 is a Monday, day 1. The first row shows that both limits are themselves unavailable.
// `isEnable` turns a list of dates into the allowed ones, whatever their time of day, but does not
// turn the callback round: its true for 5 and 6 March still blocks them. The callback counts
// months from zero, so 2 is March.
test.each<[DisabledDays, string[]]>([
  [{ minDate: '2024-03-04', maxDate: '3/6/2024' }, ['3/5/2024']],
  [{ dayOfWeek: [1], dates: '3/6/2024' }, ['3/5/2024']],
  [{ years: 2024 }, []],
  [{ dates: [new Date(2024, 2, 4, 15)], isEnable: true }, ['3/4/2024']],
  [{ callback: (_year, month, day) => month === 2 && day > 4, isEnable: true }, ['3/4/2024']],
])('with the disabled days %o, available are %o', (disable, available) => {
  const days = ['3/4/2024', '3/5/2024', '3/6/2024'];
  expect(days.filter((day) => passes('availableDate', day, picker({ disable })))).toEqual(available);
});

test('what is no date is left to the rule "date"; a grid column brings its own format and days', () => {
  // The array is evaluated from left to right, so the message is the one left by the failed check.
  // It is empty, so that the field does not get a second complaint beside that of "date".
  expect([passes('availableDate', 'soon'), rule('availableDate').message]).toEqual([false, '']);
  const column = { sourceFormat: 'yyyyMMdd', editorOptions: { disable: { dayOfWeek: [1] } } };
  expect(
    ['20240304', '20240305'].map((day) => passes('availableDate', day, $('<input>'), { column })),
  ).toEqual([false, true]);
});

test('the disabled days also hold in the Umm al-Qura calendar', async () => {
  await inCulture('ar-SA');
  const field = picker(
    { disable: { dates: ['3/11/2024'] } },
    { pattern: 'yyyy/MM/dd', locale: { name: 'ar-SA' } },
  );
  // 1 Ramadan 1445 is 11 March 2024. The list names the day in the Gregorian calendar while the
  // field is written in the other one, so the two must be compared as days and not as text.
  expect(['1445/09/01', '1445/09/02'].map((day) => passes('availableDate', day, field))).toEqual([
    false,
    true,
  ]);
});

test('the date and time that any culture writes pass in it', async () => {
  // Collecting the names makes a failure list every culture that is refused instead of stopping at
  // the first.
  const refused: string[] = [];
  for (const locale of cultureNames) {
    await loadCulture(locale);
    const { dateFormat, timeFormat } = Locale.calendar(locale);
    const written = (pattern: string) =>
      Locale.formatDate(new Date(2024, 2, 5, 15, 7), {
        locale,
        pattern,
        toUmalqura: Locale.isIslamic(locale),
      });
    const timeField = $('<input>').data('timepicker', { settings: { locale } });
    const dateField = picker({}, { pattern: dateFormat.short, locale: { name: locale } });
    if (
      !passes('date', written(dateFormat.short), dateField) ||
      !passes('time', written(timeFormat), timeField)
    )
      refused.push(locale);
  }
  expect(refused).toEqual([]);
});

test('who changes a password repeats the new one, not the old one before it', () => {
  const [old, fresh] = ['Abcdefg0!x', 'Abcdefg1!x'];
  // The last field is the one being judged, and its text reaches the rule as an argument. With two
  // password fields before it, the nearer one must count: the old password fails and the new one
  // passes.
  const form = $('<form>').append([old, fresh, ''].map((text) => $('<input type="password">').val(text)));
  const matches = [old, fresh].map((text) => passes('passwordConfirm', text, form.children().last()));
  expect(matches).toEqual([false, true]);
});

// A half that still shows the pattern counts as not filled in and passes. The other half is judged
// all the same: in the last row 3/4/2024 is a disabled Monday.
test.each([
  ['3/5/2024 - 3/6/2024', undefined],
  ['M/d/yyyy - 3/6/2024', undefined],
  ['3/4/2024 - 3/32/2024', 'This is not a date (3/32/2024)'],
  ['3/4/2024 - M/d/yyyy', 'This date is not available (3/4/2024)'],
])('the range "%s"', (range, message) => {
  const isValid = passes('rangeDate', range, picker({ disable: { dayOfWeek: [1] } }));
  expect(isValid ? undefined : rule('rangeDate').message).toBe(message);
});

test('a sign-in form wants its password twice, and a strong one', () => {
  const form = $('<form class="signin"><input type="password"><input type="password"><button type="submit">');
  const [first, second] = [form.children().eq(0), form.children().eq(1)];
  for (const [password, isValid] of [
    ['weak', false],
    ['Abcdefg1!x', true],
  ] as const) {
    first.val(password);
    passes('enableSubmit', password, second);
    expect([passes('passwordConfirm', password, second), form.children('button').is(':enabled')]).toEqual([
      isValid,
      isValid,
    ]);
  }
  const button = form.children('button').prop('disabled', true); // the page signs in
  // Both passwords are as good as in the last round, yet this further check must not enable the
  // button that the page has disabled meanwhile.
  passes('enableSubmit', 'Abcdefg1!x', second);
  expect(button.is(':disabled')).toBe(true);
});
