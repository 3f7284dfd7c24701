import $ from 'jquery';
import { elementOf, type Target } from './elementOf';

/** The latest scroll of each element. One that is still on its way would go on, and end it. */
const latest = new WeakMap<object, unknown>();

/** Scrolls sideways by a distance, slowly at both ends. Fails when the user or a later call scrolls meanwhile. */
export function smoothScrollTo(target: Target, distance: number, durationMs = 0): JQuery.Promise<void> {
  const result = $.Deferred<void>();
  const element = elementOf(target);
  const way = Math.round(distance) || 0;
  const duration = Math.round(durationMs) || 0;
  if (!element || duration < 0) return result.reject().promise();
  latest.set(element, result);
  if (!way) return result.resolve().promise();

  const from = element.scrollLeft;
  const start = performance.now();
  let last = from;
  const step = (): void => {
    if (latest.get(element) !== result || element.scrollLeft !== last) return void result.reject();
    const x = duration ? Math.min(1, (performance.now() - start) / duration) : 1;
    const next = from + Math.round(way * x * x * (3 - 2 * x));
    element.scrollLeft = next;
    const isStuck = element.scrollLeft === last && next !== last;
    last = element.scrollLeft;
    if (x === 1 || isStuck) result.resolve();
    else setTimeout(step);
  };
  step();
  return result.promise();
}
