/*
 * Checks which candidates ListFilter keeps: first by mode, then by the kind of candidate, then
 * under changed settings. The filter needs no element, so each test builds one straight from its
 * settings. Arrays without a match give false, while a jQuery collection gives a collection even
 * then.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { inCulture } from '../../testing/cultures';
import { type FilterMode, ListFilter } from './ListFilter';

test.each<[FilterMode, matching: string[], others: string[]]>([
  ['wordStartsWith', ['BRO', 'quick b', 'k bro'], ['own', 'ck', ' bro', 'den', '.*']],
  ['phraseStartsWith', ['quick b'], ['brown']],
  ['contains', ['own', 'x\nd'], ['brown  fox']],
  ['keyword', ['cat fox', 'fox '], ['cat ', '  ']],
  ['unknown' as FilterMode, ['bro'], ['own']],
])('the mode %s', (filterMode, matching, others) => {
  const filter = new ListFilter({ filterMode });
  // Each term is tried alone, so the result lists the terms that hit. The empty one must never do
  // so. Words end only at blanks: "den" follows a line break and therefore begins no word.
  const found = [...matching, ...others, ''].filter((term) => filter.filter([' Quick brown fox\nden'], term));
  expect(found).toEqual(matching);
});

test('records are searched in their values, elements in their text, and nothing in its scripts', () => {
  const filter = new ListFilter({ filterMode: 'contains' });
  const pump = { id: 7, name: 'Pump', node: document.body };
  expect(filter.filter([{ id: 8 }, pump], '7 pu')).toEqual([pump]);
  // The node turns into "[object HTMLBodyElement]" among the joined values, so "object" is found
  // until the flag leaves that key out.
  expect([false, true].map((flag) => filter.filter([pump], 'object', flag))).toEqual([[pump], false]);
  const texts = ['<em>x</em><script>alert(1)</script>', 'p<q & r'];
  expect(['em', 'alert', 'p<q &'].map((term) => filter.filter(texts, term))).toEqual([
    [texts[0]],
    false,
    [texts[1]],
  ]);

  const items = $('<li>Pump</li><li>Valve</li>');
  expect((filter.filter(items, 'val') as JQuery).text()).toBe('Valve');
  expect(filter.filter(items, 'boiler')).toHaveLength(0);
  // Inside an array the collection is one candidate, whose texts run together as "PumpValve".
  expect(filter.filter([items], 'pumpv')).toEqual([items]);
  expect(filter.filter(null, 'pump')).toBe(false);
});

test('settings: case, a text of the caller, the old name of a mode', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const filter = new ListFilter({ filterMode: 'startsWith', caseSensitive: true });
  expect(warn).toHaveBeenCalledOnce();
  expect(filter.filter(['Pump', 'pump'], 'P')).toEqual(['Pump']);
  filter.updated({ caseSensitive: false, searchableTextCallback: ({ city }: { city?: string }) => city });
  await inCulture('tr-TR');
  // Turkish lowers "I" to "ı". The second record has no city, so its text is empty.
  expect(filter.filter([{ city: 'ISPARTA' }, { name: 'ısparta' }], 'ıs')).toEqual([{ city: 'ISPARTA' }]);
});
