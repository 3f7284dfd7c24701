/*
 * Lays out a compact form in a real browser with the full style sheet and compares the measured
 * cells.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import '../../css/index.css';
import '../../locale/english';
import '../dropdown/Dropdown';
import './FormCompact';

test('a drop-down is as high as the other fields, and has no frame of its own', () => {
  const form = $(`<div class="form-compact-container"><form>
    <div class="columns"><label for="name">Name</label><input id="name"></div>
    <div class="columns"><label for="van">Van</label><select id="van"><option>Van 12</select></div>
  </form></div>`).appendTo('body');
  onTestFinished(() => void form.destroy().remove());
  form.formcompact().find('select').dropdown();
  // The form is attached to the body first, because offsetHeight is 0 for an element without
  // layout.
  const [input, dropdown] = [...form.find('.columns')].map((each) => each.offsetHeight);
  expect(dropdown).toBe(input);
  // A transparent colour reads back from the computed style in this form.
  expect(form.find('div.dropdown').css('border-color')).toBe('rgba(0, 0, 0, 0)');
});
