// A page may start its controls while the file of its culture is on its way. They look as if it had come before.
import $ from 'jquery';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import '../components';
import '../css/index.css';
import { Locale } from '../locale/english';
import '../page/findComponents';
import '../page/listeners';
import { modalManager } from '../page/modalManager';
import { loadCulture } from '../testing/cultures';
import { catalogue } from './catalogue';
import { SAMPLE_DATA } from './Example';
import { createControl, drawStage, settingsOf } from './stage';
import { seen } from './testing/seen';
import { Timers } from './testing/Timers';

const examples = await Promise.all([...catalogue].map(async ([name, load]) => [name, await load()] as const));
await loadCulture('de-DE');
const german = Locale.cultures['de-DE'] ?? {};

/** A part of the calendar views, which make it anew. */
const PARTS = ['CalendarToolbar'];
/** What they say to a screen reader alone stays in the language in which they began. */
const KEEP_AUDIBLE_WORDS = new Set([
  ...['Cards', 'CardsExpandable', 'Clearable', 'FieldFilter', 'Hierarchy', 'ListBuilder', 'Lookup'],
  ...['Message', 'ModalContent', 'Notification', 'Toast', 'WholePage'],
]);

/** What the page shows, also in drawings and empty fields, and what it says. */
function shown(name: string): unknown[] {
  const isHeard = !KEEP_AUDIBLE_WORDS.has(name);
  const lines = seen(/ripple|hide-focus|has-tooltip|animate/);
  const others = $('body').find('svg text, [placeholder], [aria-label]').get();
  return [
    lines.filter((line) => isHeard || !/^\S*\.audible/.test(line)),
    others.map((each) => [
      each.matches('text') && each.textContent,
      each.getAttribute('placeholder'),
      isHeard && each.ariaLabel,
    ]),
  ];
}

function clear(): void {
  modalManager.destroyAll();
  $('body').destroy().empty();
  void Locale.set('en-US');
}
afterEach(clear);

test.each(examples.filter(([name, { control }]) => control && !PARTS.includes(name)))(
  '%s',
  async (name, example) => {
    $.fx.off = true;
    await page.viewport(1280, 900);
    const timers = new Timers();
    onTestFinished(() => timers.stop());
    const pages: unknown[] = [];
    for (const isEarly of [false, true]) {
      if (isEarly) {
        delete Locale.cultures['de-DE'];
        Locale.dff['de-DE'] = $.Deferred();
      }
      const { stage, host } = drawStage(example, SAMPLE_DATA);
      stage.appendTo('body');
      $('body').initialize('de-DE');
      createControl(example, host, settingsOf(example, SAMPLE_DATA));
      await timers.settle();
      if (isEarly) {
        Locale.addCulture('de-DE', german);
        Locale.dff['de-DE']?.resolve('de-DE');
      } else $('body').initialize();
      await timers.settle();
      pages.push(shown(name));
      clear();
    }
    expect(pages[1]).toEqual(pages[0]);
  },
);
