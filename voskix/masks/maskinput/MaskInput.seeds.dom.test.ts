// Random keys in number fields. After each one the field holds what a person reads in it: no digit is lost, added or
// moved, and what the field cannot take is refused whole.
import $ from 'jquery';
import { afterEach, describe, expect, test } from 'vitest';
import { Locale } from '../../locale/english';
import '../../page/findComponents';
import { inCulture } from '../../testing/cultures';
import { type Chance, chanceOf, seedsUpTo } from '../../testing/seeded';
import { backspace, deleteForwards, insert } from '../../testing/typing';
import './MaskInput';

afterEach(() => void $('body').destroy().empty());

/**
 * The number that a person reads in a text, with a point, as "-1234.5". A group sign has a full group behind it; any other
 * point or comma begins a fraction.
 */
function readingOf(text: string, group: string) {
  const last = [...text].findLastIndex((char) => /[.,]/.test(char));
  const isGroup = text[last] === group && /^\d{3}(?!\d)/.test(text.slice(last + 1));
  const chars = [...text].map((char, i) => (i === last && !isGroup ? '.' : /[\d-]/.test(char) ? char : ''));
  const number = chars.join('');
  return {
    number,
    hasOpenGroup: text[last] === group && !isGroup,
    /** How much of the number stands in front of a place in the text. */
    before: (place: number): number => chars.slice(0, place).join('').length,
  };
}
/** The same number without zeros in front. */
const plain = (number: string): string => number.replace(/^(-?)0+(?=[\d.])/, '$1');

/** A number field, and whether it has room for a number. */
function fieldOf({ below, oneOf }: Chance) {
  const showSymbol = oneOf([undefined, undefined, 'currency', 'percent']);
  const patternOptions = {
    allowThousandsSeparator: below(3) > 0,
    allowNegative: below(2) === 0,
    integerLimit: oneOf([0, 7]),
    decimalLimit: oneOf([2, 3]),
  };
  const { allowThousandsSeparator, allowNegative, integerLimit, decimalLimit } = patternOptions;
  const input = $<HTMLInputElement>('<input>').appendTo('body');
  input.mask({ process: 'number', showSymbol, patternOptions });
  const { decimal, group = '' } = Locale.currentLocale.data.numbers ?? {};
  // A field that has neither groups nor a symbol takes a comma for the point, where that is the decimal sign.
  const isPlain = !showSymbol && !allowThousandsSeparator;
  const form = new RegExp(
    `^${allowNegative ? '-?' : ''}\\d{0,${integerLimit || ''}}(\\.\\d{0,${decimalLimit}})?$`,
  );
  return {
    input: input[0] as HTMLInputElement,
    group: isPlain ? (decimal === ',' ? '' : ',') : group,
    fits: (number: string): boolean => form.test(plain(number)),
    story: [JSON.stringify({ showSymbol, ...patternOptions })],
    stored: [5, 12.05, 100, -1250, 1234.5, 12_345_678, allowThousandsSeparator ? 7 : 1.125],
  };
}

/** What a step does to the number that was read: something else takes the place of what was selected. */
interface Change {
  from?: number;
  to?: number;
  entered?: string;
}

describe.each(['en-US', 'de-DE', 'fr-FR', 'hi-IN'])('%s', (culture) => {
  test.each(seedsUpTo(40))('seed %i', async (seed) => {
    await inCulture(culture);
    const chance = chanceOf(seed);
    const { below, oneOf } = chance;
    const { input, group, fits, story, stored } = fieldOf(chance);
    input.focus();
    /** What the page has written, as long as it stands there so. */
    let written = '';
    const read = () => readingOf(input.value, input.value === written ? '' : group);

    for (let step = 0; step < 40; step++) {
      const text = input.value;
      const [start, end] = [input.selectionStart ?? 0, input.selectionEnd ?? 0];
      const before = read();
      const selected = { from: before.before(start), to: before.before(end) };
      const select = (first: number, last = first): undefined => void input.setSelectionRange(first, last);

      const steps: Record<string, () => Change | undefined> = {
        type() {
          // A second sign at the end of a number may show that the first was a group's.
          const isSigned = /[.,]/.test(text) && !/\d/.test(text.slice(end));
          const key = oneOf([...`00112233445566778899${isSigned ? '' : '.,'}-`]);
          insert(input, key);
          return { entered: key };
        },
        paste() {
          const number = oneOf([7, 12, 1234, 1234.5, -3, 0.25]);
          const figure = oneOf([
            String(number),
            Locale.formatNumber(number, { minimumFractionDigits: 0 }) ?? '',
          ]);
          insert(input, figure, 'insertFromPaste');
          return { entered: readingOf(figure, group).number };
        },
        backspace() {
          backspace(input);
          return { from: start === end ? Math.max(0, selected.from - 1) : selected.from };
        },
        delete() {
          deleteForwards(input);
          // A group sign stays, but what stands in front of the number goes with the first digit.
          const next = Math.max(before.before(end + 1), selected.from ? 0 : 1);
          return start === end ? { to: next } : {};
        },
        home: () => select(0),
        end: () => select(text.length),
        left: () => select(Math.max(0, start - 1)),
        right: () => select(end + 1),
        select() {
          const first = below(text.length + 1);
          return select(first, first + below(text.length + 1));
        },
        leave() {
          input.blur();
          input.focus();
          return undefined;
        },
        write() {
          written = String(oneOf(stored));
          $(input).val(written);
          if (below(2)) $(input).trigger(oneOf(['change', 'input']));
          return undefined;
        },
      };
      const name = oneOf([...Object.keys(steps), ...Array<string>(9).fill('type'), 'backspace', 'backspace']);
      const change = steps[name]?.();
      const now = read();
      story.push(`${name} at ${start}-${end} of "${text}": "${input.value}"`);
      const what = story.join('\n');
      if (!change) {
        expect(plain(now.number), what).toBe(plain(name === 'write' ? written : before.number));
        continue;
      }

      const { from, to, entered = '' } = { ...selected, ...change };
      const removed = before.number.slice(from, to);
      const rest = before.number.slice(to);
      let meant = before.number.slice(0, from) + entered.replace(',', '.') + rest;
      // A group sign that somebody types is one as soon as its group is full.
      if (before.hasOpenGroup || (entered && entered === group))
        meant = meant.replace(/^(-?0*[1-9]\d*)\.(\d{3})$/, '$1$2');
      // What is left of a number is nothing, not its point, and its minus only where the field takes one. What was too long
      // before may be so still.
      if (removed && !entered && /^-?\.?$/.test(meant)) meant = fits('-') ? meant.replace('.', '') : '';
      if (!fits(meant) && (entered || removed.includes('.'))) expect(input.value, what).toBe(text);
      else {
        expect(plain(now.number), what).toBe(plain(meant));
        const behind = now.number.slice(now.before(input.selectionStart ?? 0));
        expect(behind, `${what}, the caret`).toBe(meant && rest);
      }
    }
  });
});
