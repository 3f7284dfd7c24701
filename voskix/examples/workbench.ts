/*
 * Builds the part of a page where a control can be tried: the example itself, a form for its
 * settings, the matching line of code and a log of its events. `given` is the state they share. A
 * change in the form is written into it, handed to the control and shown in the code.
 */
import $ from 'jquery';
import { equals } from '../core/objects';
import { type Example, SAMPLE_DATA } from './Example';
import { settingsForm, type Values } from './settingsForm';
import { createControl, drawStage } from './stage';

/** Shows a control at work, the settings that change it and its events. The result ends the control. */
export function workbench(parent: JQuery, example: Example, given: Values): () => void {
  const { stage, host } = drawStage(example, SAMPLE_DATA);
  const section = $('<section class="ui-section" aria-label="Example">').append(stage).appendTo(parent);
  const log = $('<div class="demo-log" role="log" aria-label="Events" tabindex="0">');
  if (example.events)
    host.on(example.events, (event) => {
      log.append($('<p>', { text: event.type })).scrollTop(log[0]?.scrollHeight ?? 0);
    });
  // The control gets a copy, here and at each update, so that adding or replacing a setting on its
  // side leaves `given` as it is.
  let control = createControl(example, host, { ...given });
  if (!control) return () => void stage.destroy();

  const createAgain = (): void => {
    control?.destroy();
    control = createControl(example, host, { ...given });
  };
  // An example that opens at once has nothing to open later, so it is made anew with the present
  // settings.
  const tryIt = example.opensAtOnce ? createAgain : () => example.open?.(control as never, host);
  if (example.open || example.opensAtOnce)
    $('<button type="button" class="btn-tertiary demo-open">')
      .append($.createIcon('run-quick-access'), 'Try it')
      // After the click has passed the document, where a popup would take it for a click outside.
      .on('click', () => void setTimeout(tryIt))
      .appendTo($('<div class="demo-actions">').appendTo(section));
  const call = $('<code>').text(callOf(example, given));
  // Writes into the caller's own object, which thus holds the latest settings.
  const form = settingsForm(example, { ...example.defaults, ...given }, (name, value) => {
    given[name] = value;
    control?.updated({ ...given });
    call.text(callOf(example, given));
  });
  parent.append(card('Settings', form, $('<pre class="demo-call" dir="ltr">').append(call)));
  if (example.events) parent.append(card('Events', log));
  return () => {
    control?.destroy();
    stage.destroy();
  };
}

const card = (title: string, ...content: JQuery[]): JQuery =>
  $('<section class="ui-section">').append(
    $('<div class="ui-section-header">').append($('<h2>', { text: title })),
    $('<div class="ui-section-content">').append(content),
  );

/**
 * True for objects, lists and functions too, as `Object` returns these unchanged. They appear as
 * "..." in the line of code.
 */
const isLong = (value: unknown): boolean => Object(value) === value || String(value).includes('\n');

/** The line of code that makes what is seen. */
function callOf({ control, defaults }: Example, given: Values): string {
  // Settings equal to their defaults are left out. If none remain, the call has empty brackets.
  const standard = defaults as Values | undefined;
  const texts = Object.entries(given)
    .filter(([name, value]) => !equals(value, standard?.[name]))
    .map(([name, value]) => `${name}: ${isLong(value) ? '...' : JSON.stringify(value)}`);
  return `$(element).${control}(${texts.length ? `{ ${texts.join(', ')} }` : ''});`;
}
