import $ from 'jquery';
import { equals } from '../core/objects';
import { callPlugin } from '../core/plugin';
import type { Example } from './Example';
import { settingsForm, type Values } from './settingsForm';

/** A control at work, the settings that change it, and what it tells. */
export function workbench(example: Example, given: Values): JQuery {
  const stage = $('<div class="stage">').append(example.draw());
  const result = $('<section class="ui-section" aria-label="Example">').append(stage);
  const { control, events } = example;
  if (!control) return result;

  const marked = stage.find('.host');
  const host = marked.length ? marked : stage.children().first();
  const call = $('<code>').text(callOf(example, given));
  const form = settingsForm(example, { ...example.defaults, ...given }, (name, value) => {
    given[name] = value;
    callPlugin(host, control, { [name]: value });
    call.text(callOf(example, given));
  });
  const log = $('<div class="log" role="log" aria-label="Events" tabindex="0">');
  if (events)
    host.on(events, (event) => {
      log.append($('<p>', { text: event.type })).scrollTop(log[0]?.scrollHeight ?? 0);
    });
  // Some controls measure themselves: they start when they are in the page.
  queueMicrotask(() => callPlugin(host, control, { ...given }));
  return result
    .add(card('Settings', form, $('<pre tabindex="0">').append(call)))
    .add(events ? card('Events', log) : $());
}

const card = (title: string, ...content: JQuery[]): JQuery =>
  $('<section class="ui-section">').append(
    $('<div class="ui-section-header">').append($('<h2>', { text: title })),
    $('<div class="ui-section-content">').append(content),
  );

/** The line of code that makes what is seen. */
function callOf({ control, defaults }: Example, given: Values): string {
  const standard = defaults as Values | undefined;
  const texts = Object.entries(given)
    .filter(([name, value]) => !equals(value, standard?.[name]))
    .map(([name, value]) => `${name}: ${Object(value) === value ? '...' : JSON.stringify(value)}`);
  return `$(element).${control}(${texts.length ? `{ ${texts.join(', ')} }` : ''});`;
}
