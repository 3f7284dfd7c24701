// Pages initialize anew whenever they add something. Whoever works on a control that has started already notices nothing.
// This takes minutes for all controls, so several test files share them and run side by side.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../components';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import '../../page/listeners';
import { callPlugin } from '../../core/plugin';
import { PLUGIN_MAPPINGS } from '../../page/Initialize';
import { chanceOf } from '../../testing/seeded';
import { catalogue } from '../catalogue';
import { SAMPLE_DATA } from '../Example';
import { MARKUP } from './markup';
import { seen } from './seen';

const examples = await Promise.all([...catalogue.values()].map((load) => load()));
/** Events that tell truly of a new drawing, or pass between controls. All others would report an act of the user. */
const DRAWING =
  /^(initialized|updated|has-updated|beforeshow|resize|\w*rendered|contents-checked|recalculate-buttons|beforeplace|tooltipafterplace|reanimate|sift-|destroy|beforedestroy|remove\.|hidefocus|animate|after)/;
const KEYS = ['7', 'ArrowDown', 'ArrowRight', 'Enter', 'Escape', 'Tab', ' '];

/** The events that reach the page while something runs. */
async function heardDuring(run: () => unknown): Promise<string[]> {
  const heard: string[] = [];
  const events = $.event as unknown as { trigger: (...given: unknown[]) => unknown };
  const { trigger } = events;
  events.trigger = (...given) => {
    const [event, , target] = given as [string | Event, unknown, Element | undefined];
    heard.push(`${typeof event === 'string' ? event : event.type} on ${target?.className}`);
    return trigger.apply(events, given);
  };
  await run();
  events.trigger = trigger;
  return heard.filter((each) => !DRAWING.test(each));
}
/** Waits until what an act has set off is over: an editor tells of a change after 400 ms. */
async function atRest(): Promise<void> {
  for (let last = ''; last !== seen().join(); ) {
    last = seen().join();
    for (let i = 0; i < 4; i++) await settled();
  }
}
const settled = () => new Promise((done) => setTimeout(done, 120));

/** Each control that `initialize` starts, in each of its examples. */
const CASES = PLUGIN_MAPPINGS.filter(({ run }) => !run).flatMap(({ name, selector = `.${name}` }) => {
  const own = examples.filter(({ control }) => control === name);
  return own.map((example, place) => ({ name: place ? `${name} ${place + 1}` : name, selector, example }));
});

const SHARES = 4;
/** Tests one of the shares, 0 to 3. */
export function testRestarts(share: number): void {
  afterEach(() => void $('body').destroy().empty());
  test.each(
    CASES.map((each, index) => [each.name, index + 1, each] as const).filter(
      ([, seed]) => seed % SHARES === share,
    ),
  )('%s', async (_name, seed, { selector, example }) => {
    $.fx.off = true;
    const { below, oneOf } = chanceOf(seed);
    const { control = '', settings } = example;
    const stage = $('<main>')
      .append(MARKUP[control] ?? example.draw(SAMPLE_DATA))
      .appendTo('body');
    stage.on('click', 'a', (event) => event.preventDefault());
    stage.initialize();
    const given = typeof settings === 'function' ? settings(SAMPLE_DATA) : settings;
    if (given) callPlugin(stage.find(selector).first(), control, given);
    await settled();

    const story: string[] = [];
    for (let act = 0; act < 3; act++) {
      const targets = $('body')
        .find<HTMLElement>('button, a, input, textarea, select, [tabindex], li, td, label')
        .not('svg, svg *, :disabled, [type=file]')
        .filter((_index, each) => each.checkVisibility());
      if (below(3) && targets.length) {
        const target = oneOf(targets.get());
        target.focus();
        target.click();
        story.push(`a click on ${target.tagName}.${target.className}`);
      } else {
        const key = oneOf(KEYS);
        await userEvent.keyboard(key.length > 1 ? `{${key}}` : key);
        story.push(`the key "${key}"`);
      }
      await atRest();
      const before = seen();
      const heard = await heardDuring(async () => {
        stage.initialize();
        await settled();
      });
      expect({ seen: seen(), heard }, story.join(', ')).toEqual({ seen: before, heard: [] });
    }
  });
}
