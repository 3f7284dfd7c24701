// Random typing, pasting, dictating and deleting in each kind of field: it holds what was meant, or says that it cannot
// be read. Only a single key may be refused without a word.
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import type { Given } from '../core/settings';
import { DatePicker, type DatePickerSettings } from '../dates/datepicker/DatePicker';
import { errorsOf, newField } from '../dates/testing/fields';
import { TimePicker, type TimePickerSettings } from '../dates/timepicker/TimePicker';
import { ColorPicker } from '../fields/colorpicker/ColorPicker';
import { Slider } from '../fields/slider/Slider';
import { Spinbox } from '../fields/spinbox/Spinbox';
import { Locale } from '../locale/english';
import '../page/findComponents';
import type { DateParts } from '../locale/state';
import { inCulture } from '../testing/cultures';
import { type Chance, chanceOf, seedsUpTo } from '../testing/seeded';
import { backspace, insert, type } from '../testing/typing';

const CULTURES = ['en-US', 'de-DE', 'fr-FR', 'da-DK', 'sv-SE', 'ko-KR', 'ar-SA'];

// The test clears the page itself after each seed. This also covers a run that throws halfway, and
// gives back the time zone that was stubbed.
afterEach(() => {
  $('body').destroy().empty();
  vi.unstubAllEnvs();
});

/** A field, what it stands for at present, and texts by which people mean a value. */
interface Kind {
  /**
   * The input that gets the keys. For a slider this is its box, not the element the control was
   * made from.
   */
  readonly field: JQuery;
  /** What the field stands for: nothing when it says that it cannot be read. */
  read(): unknown;
  /** A random value as `read` gives it, and the ways in which it is written. */
  meant(): { value: unknown; texts: readonly string[] };
}

/**
 * Without grouping: 1234.5 with a comma as the point gives "1234,5".
 */
const plain = (value: number, point = '.'): string => String(value).replace('.', point);

/**
 * One number in the ways people write it: bare, in the locale's format, with a true minus sign,
 * between spaces, and below one also without its zero, so -0.25 gives "-.25" too. Zero itself is
 * kept out of that last form, since nothing would be left of its text.
 */
function numberTexts(value: number): string[] {
  const { decimal = '.' } = Locale.currentLocale.data.numbers ?? {};
  return [
    plain(value, decimal),
    Locale.formatNumber(value, { minimumFractionDigits: 0, maximumFractionDigits: 3 }) ?? '',
    plain(value, decimal).replace('-', '\u2212'),
    ` ${plain(value, decimal)} `,
    ...(Math.abs(value) < 1 && value ? [plain(value, decimal).replace('0', '')] : []),
  ];
}

/**
 * Makes the setup for a masked number field. A symbol takes the place of the `locale` setting and
 * does not join it, so the fields for money and percent are given no culture of their own.
 */
const masked =
  (patternOptions: object, showSymbol?: string) =>
  ({ oneOf }: Chance, culture: string): Kind => {
    const field = newField();
    const settings = showSymbol ? { showSymbol } : { locale: culture };
    field.mask({
      process: 'number',
      ...settings,
      patternOptions: { allowNegative: true, ...patternOptions },
    });
    return {
      field,
      // Read back through the locale, so "1.234,5" and "1234,5" can count as the same number.
      read: () => Locale.parseNumber(String(field.val())),
      meant() {
        // The scientific form is tried with 1234 alone, and with a point in each culture:
        // 1.234E+03 is 1234.
        const value = oneOf([7, 52, -5, 0.5, -0.25, 12.75, 1234, -1234.5, 98_765.43]);
        const scientific = value === 1234 ? ['1.234E+03'] : [];
        return { value, texts: [...numberTexts(value), ...scientific] };
      },
    };
  };

/**
 * Takes its values from both ends of the range, where a limit that is off by one would show. With
 * steps of 0.5 the text is the plain number with a point.
 */
function spinbox({ below, oneOf }: Chance): Kind {
  const [min, max, step] = oneOf([
    [-20, 0, 1],
    [0, 5000, 1],
    [-3, 3, 0.5],
  ] as const);
  const { element: field } = new Spinbox(newField(), { min, max, step });
  return {
    field,
    read: () => Number(field.val()),
    meant() {
      const value = oneOf([min, min + step, max - step, max]);
      if (!Number.isInteger(step)) return { value, texts: [String(value)] };
      // Lies between two steps: from -20 this is -18.5. The field is expected to hold it as
      // written, not rounded to a step.
      const fraction = min + 1.5;
      if (below(4) === 0) return { value: fraction, texts: numberTexts(fraction) };
      return { value, texts: [String(value), Locale.formatNumber(value, { style: 'integer' }) ?? ''] };
    },
  };
}

/**
 * Typing goes into the box, reading comes from the control, so the test covers the way between
 * them.
 */
function slider({ below }: Chance): Kind {
  const control = new Slider(newField(), { min: 0, max: 200, sliderBox: true });
  return {
    field: control.sliderBox,
    read: () => control.value()[0],
    meant() {
      // The box counts in percent of the range: 50 typed there must put the slider at 100 of 200.
      const value = below(101);
      return { value: value * 2, texts: [String(value)] };
    },
  };
}

/**
 * Where the locale uses the Islamic calendar, a date must be converted before it is formatted, or
 * the text would name another day than the one meant.
 */
const inCalendar = (date: Date): Date | DateParts =>
  Locale.isIslamic() ? (Locale.gregorianToUmalqura(date) as DateParts) : date;
const written = (date: Date, pattern: string): string => Locale.formatDate(inCalendar(date), pattern) ?? '';

/**
 * The seven places in this list matter: `range` draws one number below 7 and takes that place for
 * both of its ends. Whoever adds a form must raise that number too. The last three forms are given
 * the date as it is, without `inCalendar`.
 */
function dayTexts(date: Date, { below }: Chance): string[] {
  const short = written(date, Locale.calendar().dateFormat.short);
  // Drops zeros that lead a number: "05/03/2024" becomes "5/3/2024". The zero in 2024 stays, as a
  // digit stands before it.
  const bare = short.replace(/(?<!\d)0(?=\d)/g, '');
  return [
    short,
    bare,
    bare.replace(/[./-](?=\s?\d)/g, './-'[below(3)] ?? ''),
    ` ${short}`,
    Locale.formatDate(date, 'yyyy-MM-dd') ?? '',
    Locale.formatDate(date, 'yyyyMMdd') ?? '',
    Locale.formatDate(date, 'd MMMM yyyy') ?? '',
  ];
}
/**
 * Stops at day 28, which each month has, so that the date cannot roll over into the next month.
 */
const aDay = ({ below }: Chance): Date => new Date(2001 + below(28), below(12), 1 + below(28));

const dayField =
  (settings: Given<DatePickerSettings>) =>
  (chance: Chance): Kind => {
    const picker = new DatePicker(newField(), settings);
    return {
      field: picker.element,
      // Three answers: undefined when the field shows an error, the empty text when it holds
      // nothing, otherwise the day without its time. The empty text is no excuse for typed input,
      // so a text that vanishes without a word fails the test.
      read: () => (errorsOf(picker) ? undefined : picker.text && picker.currentDate?.toDateString()),
      meant() {
        const date = aDay(chance);
        return { value: date.toDateString(), texts: dayTexts(date, chance) };
      },
    };
  };

function pattern({ below }: Chance): Kind {
  const field = newField();
  field.mask({ pattern: '+49 ### ####' });
  return {
    field,
    // The fixed prefix counts as well, therefore the expected value starts with 49.
    read: () => String(field.val()).replace(/\D/g, ''),
    meant() {
      // Seven digits, one for each # of the pattern, and the first is not zero. 1234567 is also
      // written as "123 4567" and "+49 123 4567", and is read as 491234567 each time.
      const digits = String(1_000_000 + below(8_999_999));
      const parted = `${digits.slice(0, 3)} ${digits.slice(3)}`;
      return { value: `49${digits}`, texts: [digits, parted, `+49 ${parted}`, `+49${digits}`, ` ${digits}`] };
    },
  };
}

function numberRange({ below }: Chance): Kind {
  const field = newField();
  field.mask({ process: 'rangeNumber', patternOptions: { integerLimit: 3 } });
  return {
    field,
    read: () => field.val(),
    meant() {
      // The low end stays below 500 and the high end starts there, so the two are in order and fit
      // the limit of three digits. The shorter texts leave out brackets or the hyphen: "12)600)"
      // must become "(12)-(600)".
      const [low, high] = [below(500), 500 + below(499)];
      const value = `(${low})-(${high})`;
      return { value, texts: [value, `${low})${high})`, `${low}-${high})`] };
    },
  };
}

/**
 * Full hours get three more forms without minutes, such as "3 pm", "3pm" and "15".
 */
function timeTexts(hours: number, minutes: number, { oneOf }: Chance): string[] {
  const mm = String(minutes).padStart(2, '0');
  const half = hours < 12 ? 'am' : 'pm';
  // Hours 0 and 12 both give 12, and 15 gives 3.
  const clock = hours % 12 || 12;
  return [
    written(new Date(2024, 0, 1, hours, minutes), Locale.calendar().timeFormat),
    `${hours}:${mm}`,
    `${hours}${oneOf(['.', ',', '-', ' ', 'h'])}${mm}`,
    `${String(hours).padStart(2, '0')}${mm}`,
    `${hours}${mm}`,
    `${clock}:${mm}${half}`,
    `${clock}:${mm} ${half.toUpperCase()}`,
    `${clock}${mm}${half}`,
    ...(minutes ? [] : [`${clock} ${half}`, `${clock}${half}`, String(hours)]),
  ];
}
/**
 * Zero has a place of its own among the four, so that full hours, which have the short forms, come
 * up often.
 */
const aTime = ({ below, oneOf }: Chance): [hours: number, minutes: number] => [
  below(24),
  oneOf([0, 5, 30, below(60)]),
];

/**
 * The test calls each kind with the chance and the culture. These two wrappers drop the culture,
 * which `timeField` would otherwise take for its settings.
 */
const time = (chance: Chance): Kind => timeField(chance);
const seconds = (chance: Chance): Kind => timeField(chance, { timeFormat: 'HH:mm:ss' });
function timeField(chance: Chance, settings: Given<TimePickerSettings> = {}): Kind {
  const picker = new TimePicker(newField(), settings);
  return {
    field: picker.element,
    read: () =>
      errorsOf(picker) ? undefined : picker.text && Object.values(picker.getTimeFromField()).join(),
    meant() {
      const [hours, minutes] = aTime(chance);
      // The picker reads its own format to give the expected parts. What is tested is that the
      // other ways of writing a time lead to the same parts.
      const text = written(new Date(2024, 0, 1, hours, minutes), picker.format);
      return {
        value: Object.values(picker.getTimeFromField(text)).join(),
        texts: timeTexts(hours, minutes, chance),
      };
    },
  };
}

/**
 * A day and a time in one field. Both sides are compared as ISO text, so a wrong hour fails as
 * well as a wrong day. Each form of the time gets a randomly drawn form of the same day before it.
 */
function moment(chance: Chance): Kind {
  const picker = new DatePicker(newField(), { showTime: true });
  return {
    field: picker.element,
    read: () => (errorsOf(picker) ? undefined : picker.text && picker.currentDate?.toISOString()),
    meant() {
      const date = aDay(chance);
      const [hours, minutes] = aTime(chance);
      date.setHours(hours, minutes);
      const days = dayTexts(date, chance);
      return {
        value: date.toISOString(),
        texts: timeTexts(hours, minutes, chance).map((each) => `${chance.oneOf(days)} ${each}`),
      };
    },
  };
}

function range(chance: Chance): Kind {
  const picker = new DatePicker(newField(), { range: { useRange: true } });
  const { short } = Locale.calendar().dateFormat;
  return {
    field: picker.element,
    read: () => (errorsOf(picker) ? undefined : picker.text),
    meant() {
      // Put in order, since the expected text names the earlier day first. Both may be the same
      // day.
      const [from, to] = [aDay(chance), aDay(chance)].sort((a, b) => a.getTime() - b.getTime());
      const [one, other] = [from, to].map((each) => written(each as Date, short));
      // One form for both ends, as nobody writes the first day in words and the second in digits.
      // The spaces of a form are trimmed, because the separators bring their own.
      const form = chance.below(7);
      const [first, second] = [from, to].map((each) => dayTexts(each as Date, chance)[form]?.trim());
      return {
        value: `${one} - ${other}`,
        texts: [' - ', ' \u2013 ', '-', ' ', '  -  ', ' to '].flatMap((each) => [
          `${one}${each}${other}`,
          `${first}${each}${second}`,
        ]),
      };
    },
  };
}

const digitsIn = (text: string): number => text.replace(/\D/g, '').length;

/** Presses a key that has no place here, or one too many, and takes it back. */
function slip(input: HTMLInputElement, key: string, last: string, story: string[]): void {
  // Kept to tell whether the field took the key. If it refused it, a backspace would delete a
  // character that was meant.
  const shown = input.value;
  insert(input, key);
  if (input.value !== shown) backspace(input);
  // A separator may go with the digit behind it.
  if (!/[\d\p{L}]/u.test(last) && input.value !== shown) type(input, last);
  story.push(`${key} behind "${shown}", then "${input.value}"`);
}

function colour({ oneOf }: Chance): Kind {
  const picker = new ColorPicker(newField());
  return {
    field: picker.element,
    // In capitals, so that the text in small letters can be compared with the same value.
    read: () => picker.getHexValue()?.toUpperCase(),
    meant() {
      const value = oneOf(['#1D5F8A', '#FFFFFF', '#00A0C4']);
      return { value, texts: [value, value.toLowerCase(), value.slice(1), ` ${value}`] };
    },
  };
}

/**
 * The keys become the titles of the tests. A kind is a function and not a finished field, because
 * it must run after the culture and the time zone are set: fields and texts take their formats
 * from the locale at that moment.
 */
const KINDS = {
  number: masked({}),
  grouped: masked({ allowThousandsSeparator: true }),
  money: masked({ allowThousandsSeparator: true }, 'currency'),
  percent: masked({}, 'percent'),
  spinbox,
  slider,
  day: dayField({}),
  named: dayField({ dateFormat: 'd MMM yyyy' }),
  written: dayField({ dateFormat: 'd MMMM yyyy' }),
  time,
  seconds,
  moment,
  range,
  colour,
  pattern,
  numberRange,
};

// 16 kinds in 7 cultures make 112 tests.
test.each(
  Object.entries(KINDS).flatMap(([name, kind]) => CULTURES.map((culture) => ({ name, kind, culture }))),
)('$name in $culture', async ({ kind, culture }) => {
  await inCulture(culture);
  for (const seed of seedsUpTo(5)) {
    const chance = chanceOf(seed);
    const { below, oneOf } = chance;
    // Set before the field is made, since the dates below are built in local time.
    vi.stubEnv('TZ', oneOf(['America/New_York', 'Europe/Berlin', 'Asia/Seoul']));
    const { field, read, meant } = kind(chance, culture);
    const input = field[0] as HTMLInputElement;
    const story: string[] = [];
    const leave = (): void => void field.trigger('change').trigger('blur');

    // The four rounds share one field, so that each new text meets what the last one left. In the
    // first round there is no earlier value to compare with.
    for (let round = 0; round < 4; round++) {
      const before = round ? read() : undefined;
      const { value, texts } = meant();
      const text = oneOf(texts);
      input.focus();
      // Over the old text, as after Tab, or once it is deleted.
      input.select();
      // Otherwise the old text stays selected, and the first key or the pasted text replaces it.
      if (below(2) === 0) backspace(input);
      const way = oneOf(['typed', 'pasted', 'dictated']);
      story.push(`${way} "${text}"`);
      let isRefused = false;
      if (way === 'typed')
        for (const key of text.trim()) {
          const shown = input.value;
          type(input, key);
          // Digits that were held back come with the last one of their group.
          if (digitsIn(input.value) > digitsIn(shown) + 1) isRefused = false;
          // A digit or letter that changes nothing marks the text as refused; a separator does
          // not. The mark outlasts later keys until one key brings two or more digits at once:
          // from "12" to "1234" lifts it, from "12" to "123" does not.
          isRefused ||= /[\d\p{L}]/u.test(key) && input.value === shown;
          if (below(8) === 0) slip(input, oneOf(['x', '?', '0']), key, story);
        }
      else insert(input, text, way === 'pasted' ? 'insertFromPaste' : 'insertText');
      leave();
      const held = read();
      story.push(`→ "${input.value}"`);
      // Taking the entries out empties the story, so the next message tells of its own round
      // alone.
      const what = `seed ${seed}: ${story.splice(0).join(', ')}`;
      // Compares unless the field has given a sign. Undefined means that it shows an error. Typed
      // text is let off when a key was refused, pasted or dictated text when the old value stayed
      // or the field is empty. Whatever else the field holds must be what was meant.
      if (held !== undefined && !(way === 'typed' ? isRefused : held === before || input.value === ''))
        expect.soft(held, what).toEqual(value);
    }
    $('body').destroy().empty();
  }
});
