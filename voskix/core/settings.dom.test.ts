/*
 * Checks the two steps behind a control's settings: reading the relaxed notation in the markup,
 * and laying markup and caller over the defaults.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { mergeSettings, parseSettings } from './settings';

const withOptions = (options: string) => $('<div>', { 'data-options': options });

// A word is left bare only if it starts with a digit or minus or is exactly a keyword. So `1e3`
// becomes the number 1000, while `.5` and `nullable` become texts. Without a brace there are no
// options.
test.each<[string, object]>([
  [`{ 'pattern' : '###' }`, { pattern: '###' }],
  [
    '{hitbox: true, noSearch: "true", max: 1e3, none: null}',
    { hitbox: true, noSearch: 'true', max: 1000, none: null },
  ],
  ['{placement: bottom, offset: {x: -10}}', { placement: 'bottom', offset: { x: -10 } }],
  ['{color: #fff, b: .5, unset: nullable}', { color: '#fff', b: '.5', unset: 'nullable' }],
  [
    `{"title": "It's 5:30", 'url': 'https://a.example/b?c=d,e'}`,
    { title: "It's 5:30", url: 'https://a.example/b?c=d,e' },
  ],
  [`{'say': 'a "word", it\\'s said'}`, { say: `a "word", it's said` }],
  ['plain', {}],
])('options in the markup: %s', (text, expected) => {
  expect(parseSettings(withOptions(text))).toEqual(expected);
});

test('options that cannot be read are no silent defaults', () => {
  // The date is one token that starts with a digit, so it stays unquoted and `JSON.parse` throws.
  expect(() => parseSettings(withOptions('{date: 2020-01-01}'))).toThrow();
});

test('caller over markup over defaults: records key by key, everything else as it was given', () => {
  const defaults = { offset: { x: 0, y: 5 }, list: [1, 2, 3], placement: 'top', owner: null as unknown };
  const owner = $('body');
  const settings = mergeSettings(
    withOptions('{offset: {x: 2}, placement: left}'),
    { list: [9], placement: 'right', owner, offset: undefined },
    defaults,
  );
  // `y` comes from the defaults and `x` from the markup, as the caller's undefined `offset` is
  // skipped.
  expect(settings).toEqual({ offset: { x: 2, y: 5 }, list: [9], placement: 'right', owner });
  // A jQuery collection is no plain record, so it is handed on and not copied.
  expect(settings.owner).toBe(owner);
  expect(defaults.offset).toEqual({ x: 0, y: 5 });
});
