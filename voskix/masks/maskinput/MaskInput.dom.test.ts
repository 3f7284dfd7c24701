/*
 * Drives masked fields through typing, deletion, pasting, composition and writes by the page, and
 * checks the text and often the caret that remain. A test sets a culture where it needs one, masks
 * a field, edits it with the typing helpers and reads its value. The culture belongs to the page
 * and outlives a test, so cases that depend on it set it first. Two rules recur: an edit that
 * cannot be taken leaves text and selection as they were, and a stored value is rewritten only
 * where it keeps its meaning.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import { arrivals } from '../../locale/loading';
import '../../page/Initialize';
import { inCulture, loadCulture } from '../../testing/cultures';
import { backspace, insert, type } from '../../testing/typing';
import { masks } from '../masks';
import './MaskInput';

test('writes the masked text at once, tells of it, and leaves the field when destroyed', () => {
  const field = $('<input>').appendTo('body');
  const input = field[0] as HTMLInputElement;
  const written: unknown[] = [];
  field.on('write.mask', (_event, text) => written.push(text));
  field.mask({ process: 'number', patternOptions: { allowDecimal: true, decimalLimit: 1, integerLimit: 3 } });
  input.focus();
  type(input, '12x34.56');
  expect(input.value).toBe('123.5');
  // The x, the fourth digit before the point and the second decimal are refused, and a refused key
  // announces nothing: eight keys give five events.
  expect(written).toEqual(['1', '12', '123', '123.', '123.5']);
  expect(field.hasClass('is-number-mask')).toBe(true);

  controlOf(field, 'mask')?.destroy();
  // After `destroy` the listeners must be gone, so even a letter stays in the field.
  type(input, 'x');
  expect(input.value).toBe('123.5x');
  expect(field.hasClass('is-number-mask')).toBe(false);
});

test.each([
  ['.', ',', '-,5', '-.5'],
  [',', '.', '-.5', '-,5'],
])('with the signs %s and %s, "%s" is a fraction', (decimal, thousands, typed, text) => {
  // A group separator cannot follow a minus directly, so the sign typed there is read as the
  // decimal symbol, although the options name it as the one for thousands.
  const patternOptions = {
    allowNegative: true,
    allowThousandsSeparator: true,
    symbols: { decimal, thousands },
  };
  const field = $('<input>').appendTo('body');
  field.mask({ process: 'number', patternOptions })[0]?.focus();
  type(field[0] as HTMLInputElement, typed);
  field[0]?.blur();
  expect(field.val()).toBe(text);
});

test('digits are pasted into any group of an amount', () => {
  const field = $('<input>').appendTo('body');
  const input = field[0] as HTMLInputElement;
  const patternOptions = { allowThousandsSeparator: true, allowNegative: true };
  field.mask({ process: 'number', patternOptions }).trigger('focus');
  type(input, '123456');
  // Each step edits the result of the one before. At 3 in "1,234,456" the caret stands behind
  // "1,2", so "1234" gives 12|1234|34456, grouped anew as "12,123,434,456". In the last step a
  // minus within the number is refused with all that was pasted.
  for (const [start, end, pasted, text] of [
    [0, 3, '1234', '1,234,456'],
    [3, 3, '1234', '12,123,434,456'],
    [0, 2, '-1234', '-1,234,123,434,456'],
    [4, 4, '-5', '-1,234,123,434,456'],
  ] as const) {
    input.setSelectionRange(start, end);
    insert(input, pasted, 'insertFromPaste');
    expect(input.value).toBe(text);
  }
});

test('reads the attributes of older pages', () => {
  // The picture sets the limits: three places before the point and two behind it, so "1234.567"
  // loses its 4 and its 7.
  const field = $('<input data-mask="###.00" data-mask-mode="number">').appendTo('body').mask();
  type(field[0] as HTMLInputElement, '1234.567');
  expect(field.val()).toBe('123.56');
  const percent = $('<input>').appendTo('body').mask({ process: 'number', showSymbol: 'percent' });
  type(percent[0] as HTMLInputElement, '7');
  expect(percent.val()).toBe('7 %');
});

test.each([
  ['1234', '$1,234', '1.234 €'],
  ['-1234.5', '-$1,234.5', '-1.234,5 €'],
])('an amount stays the same when the page changes its culture: %s', async (typed, american, german) => {
  await inCulture('en-US');
  // The culture is loaded beforehand, so that the later switch does not have to wait for its data.
  await loadCulture('de-DE');
  const patternOptions = { allowThousandsSeparator: true, allowNegative: true };
  const field = $('<input data-mask-mode="number">').appendTo('body');
  field.mask({ process: 'number', showSymbol: 'currency', patternOptions }).trigger('focus');
  type(field[0] as HTMLInputElement, typed);
  field[0]?.blur();
  const texts = [field.val()];
  // German is set twice on purpose. A second pass that took "1.234 €" for an American text would
  // make 1.234 of it.
  for (const culture of ['de-DE', 'de-DE', 'en-US']) {
    await Locale.set(culture);
    texts.push(field.val());
  }
  expect(texts).toEqual([american, german, german, american]);
});

test('the signs of a picture are those of the page, also when that changes its culture', async () => {
  await inCulture('en-US');
  await loadCulture('de-DE');
  const field = $('<input value="1234.5" data-mask="###,###.00" data-mask-mode="number">').appendTo('body');
  const texts = [field.mask().val()];
  await Locale.set('de-DE');
  // The key comes after the switch: "1.234,5" has room for one more decimal, which shows that the
  // picture's point now stands for a comma.
  type(field[0] as HTMLInputElement, '6');
  expect([...texts, field.val()]).toEqual(['1,234.5', '1.234,56']);
});

test.each([
  ['de-DE', 'en-US'],
  ['en-US', 'de-DE'],
])('a stored fraction in a whole number stays when the page goes from %s to %s', async (from, to) => {
  await inCulture(from);
  await loadCulture(to);
  // In German "1.125" could also be read as 1125. As the field takes no decimals, a rewrite in
  // either direction would change the number, so the text must stay untouched.
  const field = $('<input value="1.125">').appendTo('body');
  field.mask({ process: 'number', patternOptions: { allowDecimal: false } });
  await Locale.set(to);
  expect(field.val()).toBe('1.125');
});

test.each([
  ['es-ES', 'currency', '12.500 €'],
  ['it-IT', undefined, '12.500'],
])('an amount waits for %s, which is still loading', async (culture, showSymbol, text) => {
  // Puts the page back to English even if the test fails, because the culture would otherwise leak
  // into the tests that follow.
  onTestFinished(() => void Locale.set('en-US'));
  // This is not awaited: the field has to be masked while the culture is still on its way.
  Locale.set(culture);
  const field = $('<input value="12500">').appendTo('body');
  field.mask({ process: 'number', showSymbol, patternOptions: { allowThousandsSeparator: true } });
  await loadCulture(culture);
  // Nothing is awaited between this call and the check, so the field must hold its final text at
  // the latest when `resolve` returns.
  arrivals[culture]?.resolve(culture);
  expect(field.val()).toBe(text);
});

test.each([
  ['', '1129', '1.129'],
  ['12.5', '9', '12,59'],
  ['1234.5', '', '1.234,5'],
])('a German price field with groups that has "%s" and gets "%s" shows %s', async (stored, typed, text) => {
  await inCulture('de-DE');
  for (const showSymbol of [undefined, 'currency']) {
    const field = $<HTMLInputElement>('<input>').appendTo('body');
    field.mask({ process: 'number', showSymbol, patternOptions: { allowThousandsSeparator: true } });
    // The page writes the number with a decimal point and reports it, so "12.5" has to appear as
    // "12,5" before the user goes on typing.
    field.val(stored).trigger('input');
    // With a currency the caret must stand before the symbol, or the 9 would not become the second
    // decimal of "12,59 €".
    type(field[0] as HTMLInputElement, typed);
    expect(field.val()).toBe(showSymbol ? `${text} €` : text);
  }
});

test('an amount stays as it is typed while the page triggers "input" at each key', () => {
  const field = $<HTMLInputElement>('<input>').appendTo('body');
  field.mask({ process: 'number', patternOptions: { allowThousandsSeparator: true } });
  // The extra event after "1," must not settle or drop the comma, since the 5 is still to come.
  // Only `change` turns it into the decimal symbol.
  for (const key of '1,5') {
    type(field[0] as HTMLInputElement, key);
    field.trigger('input');
  }
  expect(field.trigger('change').val()).toBe('1.5');
});

test('the keys of a keypad on the page count as typed', () => {
  const field = $<HTMLInputElement>('<input>').appendTo('body');
  field.mask({ process: 'number', patternOptions: { allowThousandsSeparator: true } });
  // Such a keypad replaces the whole value and knows no caret. "<" cuts off the last character:
  // "12,345" becomes "12,34", which is regrouped to "1,234".
  const texts = [...'12345<<.5'].map((key) => {
    const text = String(field.val());
    return field
      .val(key === '<' ? text.slice(0, -1) : text + key)
      .trigger('input')
      .val();
  });
  expect(texts.slice(3)).toEqual(['1,234', '12,345', '1,234', '123', '123.', '123.5']);
});

test('a number stays as a phone composes it', () => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number' });
  input.focus();
  // A composition replaces the whole text at each step, so "12," must stay as it is: a rewritten
  // or dropped comma would disturb what the phone sends next.
  const texts = ['1', '12', '12,', '12,5', '12,'].map((composed) => {
    input.select();
    insert(input, composed, 'insertCompositionText');
    return input.value;
  });
  expect(texts).toEqual(['1', '12', '12,', '12,5', '12,']);
});

test.each([
  ['12.50', '1,234.5'],
  ['1,234.5', '1,234,567'],
  ['7', '7,500'],
])('a phone that has heard "%s" may write "%s" in its place', (heard, meant) => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number', patternOptions: { allowThousandsSeparator: true } });
  input.focus();
  // The second text takes the place of the first completely. What the point meant in "12.50" must
  // not decide how the comma in "1,234.5" is read.
  for (const text of [heard, meant]) {
    input.select();
    insert(input, text, 'insertCompositionText');
  }
  expect(input.value).toBe(meant);
});

test('digits may be dragged into a number, and back to their place', () => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number', patternOptions: { allowThousandsSeparator: true } });
  input.focus();
  insert(input, '2345671', 'insertFromDrop');
  expect(input.value).toBe('2,345,671');
  // An undo is imitated in the browser's order: `beforeinput`, then the changed value and
  // selection, then `input`. The selected 1 is the digit that went back to the front, and the mask
  // only has to group the text again.
  input.dispatchEvent(new InputEvent('beforeinput', { inputType: 'historyUndo' }));
  input.value = '1234567';
  input.setSelectionRange(0, 1);
  input.dispatchEvent(new InputEvent('input', { inputType: 'historyUndo' }));
  expect(input.value).toBe('1,234,567');
});

test('a pipe may write the cents of an amount while it is typed', () => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  // The pattern matches whole digits only, so the cents are added at the first key. The 2 then
  // goes in behind the 1 of "1.00", and the caret must stay there instead of jumping to the end.
  const pipe = ({ conformedValue = '' }) => conformedValue.replace(/^\d+$/, '$&.00');
  $(input).mask({ process: 'number', pipe });
  input.focus();
  type(input, '12');
  expect([input.value, input.selectionStart]).toEqual(['12.00', 2]);
});

test('whoever leaves a field for the next record has changed nothing in it', () => {
  const form = $<HTMLFormElement>('<form><input data-mask="##">').appendTo('body');
  const field = form.children('input').mask().val('1');
  field.trigger('focus');
  type(field[0] as HTMLInputElement, '2');
  let changes = 0;
  form.on('change', () => void changes++);
  // The reset brings back the empty default without any typing. If leaving the field compared it
  // with the "1" or "12" from before, it would report a change that the user never made.
  form[0]?.reset();
  field.trigger('blur');
  expect(changes).toBe(0);
});

// A mask may tidy a stored value but not alter it: "12,00" loses only zeros and becomes "12",
// while "-5" would lose its sign and stays. "49123" could already contain the digits of its
// pattern, so it is left alone too.
test.each([
  ['-5', { process: 'number' }, '-5'],
  ['1e-7', { process: 'number' }, '1e-7'],
  ['10:30', { process: 'number' }, '10:30'],
  ['5.00-', { process: 'number' }, '5.00-'],
  ['(5.00)', { process: 'number', patternOptions: { allowNegative: true } }, '(5.00)'],
  ['none', { process: 'number' }, 'none'],
  ['1234.50', { process: 'number', patternOptions: { allowThousandsSeparator: true } }, '1,234.50'],
  ['12.5000', { process: 'number' }, '12.50'],
  ['12,00', { process: 'number', patternOptions: { allowDecimal: false } }, '12'],
  ['-10-20', { process: 'rangeNumber' }, '-10-20'],
  ['ABC-1', { pattern: '###-#' }, 'ABC-1'],
  ['1234', { pattern: '###-#' }, '123-4'],
  ['49123', { pattern: '+49 ###' }, '49123'],
  ['123', { pattern: '+49 ###' }, '+49 123'],
  ['on Monday', { process: 'date', guide: true }, 'on Monday'],
])('a stored "%s" is masked only where it stays the same: %o', (stored, settings, text) => {
  expect($('<input>').val(stored).appendTo('body').mask(settings).val()).toBe(text);
});

// Only "1.5" fits the mask and gets the German comma. The other two would lose a minus or
// decimals, so they stay as the page wrote them.
test.each([
  ['-1.5', '-1.5'],
  ['1.5555', '1.5555'],
  ['1.5', '1,5'],
])(
  '"%s", which the page writes and tells of, is the same number in a German field: "%s"',
  async (written, text) => {
    await loadCulture('de-DE');
    const field = $('<input>').appendTo('body').mask({ process: 'number', locale: 'de-DE' });
    expect(field.val(written).trigger('change').val()).toBe(text);
  },
);

test.each([
  { process: 'number', locale: 'de-DE' },
  { process: 'number', patternOptions: { allowThousandsSeparator: true } },
  { pattern: '####.000', mode: 'number' },
])('a field of the type "number" has a decimal point in every culture: %o', async (settings) => {
  // The value of an `<input type="number">` is written with a point in any language. A comma or a
  // group separator would make it invalid, so neither the culture nor the options may bring one
  // in.
  await inCulture('de-DE');
  const field = $('<input type="number" value="1.234">').appendTo('body').mask(settings).trigger('focus');
  const texts = [field.val()];
  for (const text of ['1.5', '2500']) {
    field.val(text).trigger('input').trigger('change').trigger('blur');
    texts.push(field.val());
  }
  expect(texts).toEqual(['1.234', '1.5', '2500']);
});

test('another symbol takes the place of the first', () => {
  const field = $('<input value="12">').appendTo('body').mask({ process: 'number', showSymbol: 'currency' });
  // Masking a field again changes its settings. The old symbol has to be taken off before the new
  // one is added, and an empty name leaves the bare number.
  const texts = [field.val(), ...['percent', ''].map((showSymbol) => field.mask({ showSymbol }).val())];
  expect(texts).toEqual(['$12', '12 %', '12']);
});

// Refusal is judged by the number that would result: a point behind the 1 of "12345" would leave
// four decimals where two are allowed, so it is not cut to fit.
test.each<[what: string, start: string, caret: number, entered: string, text: string]>([
  ['a digit too many in front', '12345', 0, '9', '12345'],
  ['a digit too many in the middle', '12345', 2, '9', '12345'],
  ['a digit in a number that has more than it may', '123456', 6, '7', '123456'],
  ['a second point', '12.3', 4, '.', '12.3'],
  ['the digit that stands there', '12', 0, '1', '112'],
  ['a point that leaves too many decimals', '12345', 1, '.', '12345'],
  ['a pasted date', '', 0, '5.3.2024', ''],
  ['a pasted number with a unit', '', 0, '12 pcs', '12'],
])('%s, entered into a number of five digits', (_what, start, caret, entered, text) => {
  const input = $<HTMLInputElement>('<input>').val(start).appendTo('body')[0] as HTMLInputElement;
  $(input).mask({
    process: 'number',
    patternOptions: { allowDecimal: true, decimalLimit: 2, integerLimit: 5 },
  });
  // Even "123456", one digit over the limit, survives masking, because it was stored and not
  // typed.
  expect(input.value).toBe(start);
  input.focus();
  input.setSelectionRange(caret, caret);
  insert(input, entered);
  expect(input.value).toBe(text);
  if (text === start) expect(input.selectionStart).toBe(caret);
});

test.each<
  [what: string, settings: object, text: string, entered: string, start: number, end: number, result: string]
>([
  ['a wrong key over a number', { process: 'number' }, '12.5', 'x', 0, 4, '12.5'],
  ['a wrong key over a date', { process: 'date' }, '3/5/2024', 'x', 0, 8, '3/5/2024'],
  ['a wrong key in front of a date', { process: 'date' }, '3/5/2024', '?', 0, 0, '3/5/2024'],
  ['a wrong key over a part of a date', { process: 'date' }, '3/5/2024', 'x', 2, 3, '3/5/2024'],
  ['another day over the old one', { process: 'date' }, '3/5/2024', '7', 2, 3, '3/7/2024'],
  ['a wrong key over a part of a pattern', { pattern: '###-###' }, '123-456', 'x', 1, 5, '123-456'],
  ['another number over the first', { pattern: '+49 ###' }, '+49 567', '145', 0, 7, '+49 145'],
])('%s changes only what it can', (_what, settings, text, entered, start, end, result) => {
  const input = $<HTMLInputElement>('<input>').val(text).appendTo('body')[0] as HTMLInputElement;
  $(input).mask(settings);
  input.focus();
  input.setSelectionRange(start, end);
  insert(input, entered);
  expect(input.value).toBe(result);
  // A refused key has already replaced the selection in the browser, so both its ends must be
  // restored along with the text.
  if (result === text) expect([input.selectionStart, input.selectionEnd]).toEqual([start, end]);
});

// A pasted number is refused where its sign can be read in two ways: "2.500" may be 2.5 or 2500.
// "0.500" is clear because no grouped number begins with a zero, and in "1.234,500" the second
// sign must be the decimal one, which gives "1234.50".
test.each([
  ['−5', {}, '-5'],
  ['1.5E+06', {}, ''],
  ['-.5', {}, '-.5'],
  ['007123', { allowThousandsSeparator: true, allowLeadingZeros: true }, '007,123'],
  ['12.345', {}, ''],
  ['3,5', { allowDecimal: false }, ''],
  ['12.00', { allowDecimal: false }, '12'],
  ['2.500', {}, ''],
  ['2.500 €', {}, ''],
  ['0.500', {}, '0.50'],
  ['1.234,500', {}, '1234.50'],
])('a pasted "%s" becomes "%s"', (pasted, patternOptions, text) => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  // The options of a row come last, so they can override the default.
  $(input).mask({ process: 'number', patternOptions: { allowNegative: true, ...patternOptions } });
  input.focus();
  insert(input, pasted, 'insertFromPaste');
  expect(input.value).toBe(text);
});

// The comma stays open until more digits come. In "3,5" the 5 is refused, since dropping the comma
// would make 35. In "1,500" three digits complete a group, so the comma goes and 1500 remains.
test.each([
  ['3,5', '3,'],
  ['1,500', '1500'],
  [',5', '5'],
  ['.5', '5'],
  [['1', ',', '5', '00'], '1500'],
])('"%s", typed into a whole number, becomes "%s"', (typed, text) => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number', patternOptions: { allowDecimal: false } });
  input.focus();
  // A string is typed character by character, an array piece by piece, so in the last row "00"
  // arrives as one edit.
  for (const key of typed) insert(input, key);
  expect(input.value).toBe(text);
});

test.each([
  ['de-DE', '1.234,56', {}, '1234.56'],
  ['de-DE', '1.234,56', { decimalLimit: 3 }, '1234.56'],
  ['de-DE', '12,143.', { decimalLimit: 3 }, '12.143'],
  ['fr-FR', '1.234,567', { decimalLimit: 3, allowThousandsSeparator: true }, '1\u00a0234,567'],
  ['en-US', '1.234,567', { decimalLimit: 3 }, '1234.567'],
  ['en-US', '1.234,56', { allowDecimal: false }, '1234'],
  ['en-US', '1.234|,56', {}, '1.23'],
  ['en-US', '7.5|12,50', {}, '7.51'],
  ['en-US', '1,234.5', { requireDecimal: true }, '1234.5'],
  ['de-DE', '1.234,567', { requireDecimal: true, allowThousandsSeparator: true }, '1.234,56'],
  ['de-DE', '2.500', { allowDecimal: false }, '2500'],
])('in %s, "%s" typed into a number with %o is left as %s', async (culture, typed, patternOptions, text) => {
  await inCulture(culture);
  const field = $<HTMLInputElement>('<input>').appendTo('body').mask({ process: 'number', patternOptions });
  field[0]?.focus();
  // The bar marks where the page reports a change, which settles the text so far. In English
  // "1.234" is cut to "1.23" there, and the ",56" that follows finds no room.
  for (const keys of typed.split('|')) {
    type(field[0] as HTMLInputElement, keys);
    field.trigger('change');
  }
  expect(field.val()).toBe(text);
});

test.each([
  ['de-DE', '12.25', '<', '12.2'],
  ['de-DE', '12.25', '<<3', '12,'],
  ['de-DE', '2.000', '5', '2.000'],
  ['en-US', '1.125', ',', '1.125'],
])('in %s, a stored %s in a whole number grows by no key: "%s"', async (culture, value, keys, text) => {
  await inCulture(culture);
  const field = $<HTMLInputElement>(`<input value="${value}">`).appendTo('body');
  const input = field.mask({
    process: 'number',
    patternOptions: { allowDecimal: false },
  })[0] as HTMLInputElement;
  input.focus();
  // Each stored value is five characters long, so this puts the caret at the end.
  input.setSelectionRange(5, 5);
  // "<" stands for Backspace. Decimals that were stored may be deleted, but a digit typed behind
  // "12," must not turn it into 123.
  for (const key of keys) key === '<' ? backspace(input) : insert(input, key);
  expect(input.value).toBe(text);
});

// Both texts have only zeros behind their decimal symbol, so they can be shortened to "2". Reading
// the sign as a group separator would give 2000 instead.
test.each([
  ['2,000', {}],
  ['2.000', { symbols: { decimal: '.' } }],
])('on a German page, a stored "%s" is 2 in a whole number with %o', async (value, patternOptions) => {
  await inCulture('de-DE');
  const settings = { process: 'number', patternOptions: { allowDecimal: false, ...patternOptions } };
  expect($(`<input value="${value}">`).appendTo('body').mask(settings).val()).toBe('2');
});

test('a stored minus goes with the last digit where the field takes none', () => {
  const input = $<HTMLInputElement>('<input value="-5">').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number' });
  input.focus();
  input.setSelectionRange(2, 2);
  // The minus was accepted only as part of the stored value. If it stayed behind alone, the 7
  // would become -7 in a field that allows no negative numbers.
  backspace(input);
  type(input, '7');
  expect(input.value).toBe('7');
});

test('a value that the page writes while the field has the focus stays when a key is refused', () => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number' });
  input.focus();
  type(input, '1');
  // The value is set without any event, so the "1" that was last typed is out of date. The refused
  // x must bring back "4711" and not that "1".
  input.value = '4711';
  input.setSelectionRange(2, 2);
  insert(input, 'x');
  expect(input.value).toBe('4711');
});

test('what has no room is typed over the next digit while the Insert key is held', () => {
  const field = $<HTMLInputElement>('<input>').val('1234.56').appendTo('body');
  const patternOptions = { allowThousandsSeparator: true, integerLimit: 4 };
  field
    .mask({ process: 'number', patternOptions })
    .trigger('focus')
    .trigger($.Event('keydown', { key: 'Insert' }));
  // The four places before the point are full, so each digit replaces the next one and passes over
  // the comma. The typed point steps over the existing one, and the 1 replaces the 5 of the cents.
  field[0]?.setSelectionRange(0, 0);
  type(field[0] as HTMLInputElement, '9876.1');
  expect(field.val()).toBe('9,876.16');
});

test('a date is typed with its correction on', () => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  // The pipe reads its pattern from `dateFormat` and would otherwise use the short format of the
  // culture, so the wrapper passes the pattern of this field.
  const pipe: typeof masks.autocorrectedDatePipe = (result, options) =>
    masks.autocorrectedDatePipe(result, { ...options, dateFormat: 'MM/dd/yyyy' });
  $(input).mask({ process: 'date', pipe, patternOptions: { format: 'MM/dd/yyyy' } });
  input.focus();
  // No month begins with 4 and no day with 5, so both get a zero in front: "04", then "05". The 1
  // begins the year.
  type(input, '451');
  expect(input.value).toBe('04/05/1');
  // Three digits complete the year 1999, and the final 2 has no slot left.
  type(input, '9992');
  expect(input.value).toBe('04/05/1999');
});

test('an open sign is the decimal symbol once the field is left', () => {
  const field = $<HTMLInputElement>('<input>').appendTo('body');
  const input = field[0] as HTMLInputElement;
  field.mask({ process: 'number', patternOptions: { allowThousandsSeparator: true } });
  // On leaving, "1234,5" cannot be grouped at its comma, so that is the decimal symbol. In "1,234"
  // the comma fits a group and stays one.
  const left = ['1234,5', '1,234', '12.50'].map((text) => {
    input.focus();
    input.select();
    type(input, text);
    input.blur();
    return input.value;
  });
  expect(left).toEqual(['1,234.5', '1,234', '12.50']);
});

test.each([
  ['M/d/yyyy', '3/5/2024', '|/5/2024 3|/5/2024 3/|/2024 3/5|/2024 3/5/|024 3/5/2|24 3/5/20|4 3/5/202|'],
  ['yyyy-MM-dd', '2024-12-31', '|024-12-31 2|24-12-31 20|4-12-31 202|-12-31 2024|-12-31'],
  ['h:mm a', '9:30 AM', '|:30 AM 9|:30 AM 9:|0 AM 9:3| AM'],
])('in %s a deletion takes one digit of %s and moves no other', (format, text, expected) => {
  // A blank separates two results only before a digit or a bar, so the one in "9:30 AM" does not
  // split. The result at index i comes from a Backspace behind character i + 1, with the bar
  // showing the caret.
  const left = expected.split(/ (?=[\d|])/).map((_each, index) => {
    const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
    $(input).mask({ process: 'date', keepCharacterPositions: true, patternOptions: { format } });
    input.focus();
    type(input, text);
    input.setSelectionRange(index + 1, index + 1);
    backspace(input);
    const caret = input.selectionStart ?? 0;
    return `${input.value.slice(0, caret)}|${input.value.slice(caret)}`;
  });
  expect(left.join(' ')).toBe(expected);
});

test.each(['currency', 'percent'])('an amount in %s can be emptied', (showSymbol) => {
  const input = $<HTMLInputElement>('<input>').appendTo('body')[0] as HTMLInputElement;
  $(input).mask({ process: 'number', showSymbol });
  input.focus();
  type(input, '12');
  backspace(input);
  // The symbol around the amount differs between the two styles, so only the remaining digit is
  // checked.
  expect(input.value).toMatch(/1/);
  backspace(input);
  // With the last digit the symbol has to go too, or the field would never count as empty.
  expect(input.value).toBe('');
});

// One prefix looks like a minus and the other contains a digit. Neither may reach the number when
// `change` reads the text again: it would become -12.5 or 212.5.
test.each(['- ', 'CO2 '])('what stands in front of an amount is no part of it: "%s"', (prefix) => {
  const field = $<HTMLInputElement>('<input>').appendTo('body');
  field.mask({ process: 'number', patternOptions: { prefix } });
  type(field[0] as HTMLInputElement, '12.5');
  expect(field.trigger('change').val()).toBe(`${prefix}12.5`);
});

test('the digits of a pattern itself are never taken for typed ones', () => {
  const input = $<HTMLInputElement>('<input>')
    .appendTo('body')
    .mask({ pattern: '+49 ###' })[0] as HTMLInputElement;
  input.focus();
  type(input, '12');
  // The caret stands between the 4 and the 9 of the pattern, so Backspace hits a literal. It is
  // put back, and the typed 12 stays.
  input.setSelectionRange(2, 2);
  backspace(input);
  expect(input.value).toBe('+49 12');
  input.setSelectionRange(6, 6);
  for (let i = 0; i < 2; i++) backspace(input);
  expect(input.value).toBe('');
  type(input, '567');
  expect(input.value).toBe('+49 567');
  input.select();
  insert(input, '145');
  expect(input.value).toBe('+49 145');
  // Typed with its plus, "+49" is recognized as the pattern's own beginning. In "491" there is no
  // plus, so all three digits fill slots.
  for (const [typed, value] of [
    ['+49 123', '+49 123'],
    ['491', '+49 491'],
  ] as const) {
    input.value = '';
    input.blur();
    input.focus();
    type(input, typed);
    expect(input.value).toBe(value);
  }
});
