/*
 * Checks which operator a field filter announces, whether it is set by code or picked in the
 * dropdown, and that grouped entries of a source lead back to their own records. `create` puts a
 * labelled input into the page and collects the `data` of each `filtered` event; the body is
 * emptied after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../locale/english';
import { FieldFilter, type FieldFilterSettings, type FilterType } from './FieldFilter';

const dataset = [
  { value: 'eq', text: 'Is' },
  { value: 0, text: 'Is empty' },
];
function create(settings: Partial<FieldFilterSettings>) {
  const input = $('<div class="field"><label>City</label><input id="city"></div>')
    .appendTo('body')
    .find('input');
  const heard: unknown[] = [];
  input.on('filtered', (_event, { data }: FilterType) => void heard.push(data));
  return { filter: new FieldFilter(input, settings), heard };
}
afterEach(() => void $('body').empty());

// The filter starts at "eq", so asking for that again stays silent, as do the places 2 and -1,
// which hold no option. The number 1 is a place, whereas the text "0" matches a value.
test.each([
  [1, [dataset[1]]],
  ['0', [dataset[1]]],
  ['Is empty', [dataset[1]]],
  ['eq', []],
  [2, []],
  [-1, []],
])('setFilterType(%j) announces %j', (operator, expected) => {
  const { filter, heard } = create({ dataset });
  filter.setFilterType(operator);
  expect(heard).toEqual(expected);
});

test('is named after its field, takes operators from a source and announces a pick', () => {
  const [is, isNot] = [{ value: 'eq', label: 'Is' }, 'Is not'];
  const source = [
    { group: 'Whole', options: [is, isNot] },
    { group: 'Part', options: ['Has'] },
  ];
  // An array as source answers at once, so the type is known right after construction.
  const { filter, heard } = create({ dropdownOpts: { source } });
  expect([filter.filtered?.data, $('#city-ff-shdo').attr('aria-label')]).toEqual([is, 'City, Is']);
  filter.ddApi?.selectOption('Is not');
  expect(heard).toEqual(['Is not']);
  filter.updated({ dataset });
  expect([$('select').length, $('option').text()]).toEqual([1, 'IsIs empty']);
});
