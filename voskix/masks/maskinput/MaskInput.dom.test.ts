import $ from 'jquery';
import { expect, test } from 'vitest';
import { controlOf } from '../../core/Control';
import './MaskInput';

/** Types at the end of the field, as a browser would report it. */
function type(input: HTMLInputElement, text: string): void {
  for (const data of text) {
    input.value += data;
    input.setSelectionRange(input.value.length, input.value.length);
    input.dispatchEvent(new InputEvent('input', { data, inputType: 'insertText', bubbles: true }));
  }
}

test('writes the masked text at once, tells of it, and leaves the field when destroyed', () => {
  const field = $('<input>').appendTo('body');
  const input = field[0] as HTMLInputElement;
  const written: unknown[] = [];
  field.on('write.mask', (_event, text) => written.push(text));
  field.mask({ process: 'number', patternOptions: { allowDecimal: true, decimalLimit: 1, integerLimit: 3 } });
  input.focus();
  type(input, '12x34.56');
  expect(input.value).toBe('123.5');
  expect(written).toEqual(['1', '12', '123', '123.', '123.5']);
  expect(field.hasClass('is-number-mask')).toBe(true);

  controlOf(field, 'mask')?.destroy();
  type(input, 'x');
  expect(input.value).toBe('123.5x');
  expect(field.hasClass('is-number-mask')).toBe(false);
});

test('reads the attributes of older pages', () => {
  const field = $('<input data-mask="###.00" data-mask-mode="number">').appendTo('body').mask();
  type(field[0] as HTMLInputElement, '1234.567');
  expect(field.val()).toBe('123.56');
  const percent = $('<input>').appendTo('body').mask({ process: 'number', showSymbol: 'percent' });
  type(percent[0] as HTMLInputElement, '7');
  expect(percent.val()).toBe('7 %');
});

test('another symbol takes the place of the first', () => {
  const field = $('<input value="12">').appendTo('body').mask({ process: 'number', showSymbol: 'currency' });
  const texts = [field.val(), ...['percent', ''].map((showSymbol) => field.mask({ showSymbol }).val())];
  expect(texts).toEqual(['$12', '12 %', '12']);
});
