// The steps of an example that the page and the test over all examples share.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { callPlugin } from '../core/plugin';
import type { Data, Example } from './Example';
import type { Values } from './settingsForm';
import './stage.css';

/** The operations that every control has. */
export interface Running {
  updated(given?: Values): unknown;
  destroy(): unknown;
}

export function settingsOf({ settings }: Example, data: Data): Values {
  return { ...(typeof settings === 'function' ? settings(data) : settings) };
}

/** Draws an example's markup into a new stage, and finds the element that its control goes onto. */
export function drawStage(example: Example, data: Data): { stage: JQuery; host: JQuery } {
  const stage = $('<div class="stage">').append(example.draw(data));
  const marked = stage.find('.host');
  return { stage, host: marked.length ? marked : stage.children().first() };
}

/** Creates an example's control, if it has one. Some measure themselves, so the host must be in the page. */
export function createControl(example: Example, host: JQuery, settings: Values): Running | undefined {
  if (example.create) return example.create(host, settings);
  if (!example.control) return undefined;
  callPlugin(host, example.control, settings);
  const control = controlOf(host, example.control);
  if (!control)
    throw new Error(`The plugin "${example.control}" is not imported, or the example needs \`create\``);
  return control;
}
