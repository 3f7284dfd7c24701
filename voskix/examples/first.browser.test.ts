// The first settings that a page gives count in full, also where `initialize` has started the control without any.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../components';
import '../css/index.css';
import { controlOf } from '../core/Control';
import '../locale/english';
import '../page/findComponents';
import { PLUGIN_MAPPINGS } from '../page/Initialize';
import { modalManager } from '../page/modalManager';
import { catalogue } from './catalogue';
import { SAMPLE_DATA } from './Example';
import { createControl, drawStage, settingsOf } from './stage';
import { seen } from './testing/seen';

/**
 * The examples are loaded before the tests are declared, because `test.each` needs its list of
 * cases at once.
 */
const examples = await Promise.all([...catalogue.values()].map((load) => load()));
const settled = () => new Promise((done) => setTimeout(done, 300));
/**
 * A control's first example with settings bears its name alone, and a second one gets " 2" after
 * it. Mappings with a `run` are left out.
 */
const CASES = PLUGIN_MAPPINGS.filter(({ run }) => !run).flatMap(({ name }) =>
  examples
    .filter(({ control, settings }) => control === name && settings)
    .map((example, place) => [place ? `${name} ${place + 1}` : name, example] as const),
);
afterEach(() => {
  modalManager.destroyAll();
  $('body').destroy().empty();
});

// The first round creates the control directly and gives the measure. In the second, `initialize`
// has been there before the settings come.
test.each(CASES)('%s', async (_name, example) => {
  $.fx.off = true;
  const shown: string[][] = [];
  for (const isInitialized of [false, true]) {
    const { stage, host } = drawStage(example, SAMPLE_DATA);
    stage.appendTo('body');
    if (isInitialized) stage.initialize('en-US');
    await settled();
    const control = createControl(example, host, settingsOf(example, SAMPLE_DATA));
    // Both rounds initialize here, so they differ only in the earlier start. This call must also
    // leave the control that was just created on its host.
    stage.initialize('en-US');
    await settled();
    expect(example.control && controlOf(host, example.control)).toBe(control);
    shown.push(seen(/ripple|hide-focus|has-tooltip|has-close-icon-button/));
    // The page is emptied inside the loop too, or the second round would also show what the first
    // one drew.
    modalManager.destroyAll();
    $('body').destroy().empty();
  }
  expect(shown[1]).toEqual(shown[0]);
});
