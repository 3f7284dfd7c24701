/*
 * Starts, by `initialize` alone, the controls whose mapping has no `run`, each on its own markup.
 * The examples are loaded before the tests are declared. A test draws one of them, starts it,
 * changes its selects, checkboxes and text fields, and then starts the same stage again. The
 * values read before and after that second start must be equal.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../components';
import { controlOf } from '../core/Control';
import '../locale/english';
import '../page/findComponents';
import { PLUGIN_MAPPINGS } from '../page/Initialize';
import { catalogue } from './catalogue';
import { SAMPLE_DATA } from './Example';
import { MARKUP } from './testing/markup';

const examples = await Promise.all([...catalogue.values()].map((load) => load()));

afterEach(() => void $('body').destroy().empty());

test.each(PLUGIN_MAPPINGS.filter(({ run }) => !run))(
  'initialize starts $name on its markup',
  ({ name, selector = `.${name}` }) => {
    const example = examples.find(({ control }) => control === name);
    const stage = $('<div>')
      .append(MARKUP[name] ?? example?.draw(SAMPLE_DATA) ?? '')
      .appendTo('body');
    const host = stage.find(selector).first();
    stage.initialize();
    // A mapping without an example fails here as well, because `example?.control` is then
    // undefined.
    expect(example?.control && controlOf(host, example.control)).toBeDefined();

    // A second start takes back nothing that the user has chosen.
    for (const select of stage.find('select'))
      $(select)
        .val($(select).find('option').last().val() ?? '')
        .trigger('change');
    for (const box of stage.find<HTMLInputElement>(':checkbox')) box.click();
    const isTyped = ':text:not([readonly], :disabled, .slider), textarea';
    for (const field of stage.find<HTMLInputElement>(isTyped).not('.calendar-toolbar *, .hidden *')) {
      field.focus();
      field.select();
      // Goes through the browser's own editing, so the field gets input events as from typing. The
      // "7" replaces the text selected just before.
      document.execCommand('insertText', false, '7');
      field.blur();
    }
    const values = () =>
      stage
        .find('select, textarea, input')
        .not('.calendar-toolbar *') // a choice of views, which the page answers
        .get()
        .map((each) => ($(each).is(':checkbox') ? $(each).prop('checked') : $(each).val()));
    const chosen = values();
    stage.initialize();
    expect(values()).toEqual(chosen);
  },
);
