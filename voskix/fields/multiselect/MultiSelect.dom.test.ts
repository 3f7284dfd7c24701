/*
 * Checks that a MultiSelect and the dropdown on its element stay one pair through a second plugin
 * call, a late change of settings and the end of both.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../locale/english';
import { MultiSelect } from './MultiSelect';

test('drives one dropdown, which starts with nothing chosen and reads the same settings', () => {
  const select = $('<select class="multiselect"><option>A<option>B</select>').appendTo('body');
  const source = vi.fn();
  const multiselect = new MultiSelect(select, { cssClass: 'wide' });
  const { dropdown } = multiselect;
  expect(select.val()).toEqual([]);

  select.multiselect({ source });
  // Written after the update, this reaches the source only because both controls hold the same
  // settings object.
  multiselect.settings.sourceArguments = { row: 3 };
  select.trigger('openlist');
  expect(controlOf(select, 'dropdown')).toBe(dropdown);
  expect([$('#dropdown-list').is('.wide.multiple'), source.mock.calls[0]?.[2]]).toEqual([true, { row: 3 }]);

  multiselect.destroy();
  expect($('#dropdown-list, .dropdown-wrapper').length).toBe(0);
});
