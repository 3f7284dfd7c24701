import $ from 'jquery';
import type { Target } from '../core/elementOf';

type Member = Readonly<Record<string, unknown>>;

export const canAccessAPI = (value: unknown): value is Member =>
  value !== undefined && value !== null && !(value as Partial<JQuery>).jquery;
export const canAccessProp = (value: unknown, name: string): value is Member =>
  canAccessAPI(value) && value[name] !== undefined && value[name] !== null;
export const canCall = (value: unknown, name: string): value is Readonly<Record<string, () => unknown>> =>
  canAccessProp(value, name) && typeof value[name] === 'function';

/** Calls an operation without arguments, if the value has it. */
export function triggerAPIMethod(value: unknown, name: string): boolean {
  if (!canCall(value, name)) return false;
  value[name]?.();
  return true;
}

export interface FoundComponent {
  readonly elem: JQuery;
  readonly control: Member;
}

/** The controls on these elements that have one of the members; with the flag, each gets it called. */
export function findComponentsOnElements(
  elements: JQuery | Iterable<Element>,
  names: string | readonly string[],
  dataKeys: readonly string[] = [],
  call = false,
): FoundComponent[] {
  const found: FoundComponent[] = [];
  for (const element of elements) {
    if (!$.hasData(element)) continue;
    // A copy: what is called may take itself out of the data.
    for (const [key, control] of Object.entries($.data(element) as Member)) {
      if (dataKeys.length && !dataKeys.includes(key)) continue;
      for (const name of [names].flat()) {
        if (!canAccessProp(control, name)) continue;
        if (call) triggerAPIMethod(control, name);
        found.push({ elem: $(element as HTMLElement), control });
      }
    }
  }
  return found;
}

export const EXCLUDED_FROM_CLOSE_CHILDREN = [
  '.expandable-card',
  '.expandable-area',
  '.accordion',
  '.busy-indicator-container',
  '[vosk-busyindicator]',
];
export const EXCLUDED_FROM_HANDLE_RESIZE: readonly string[] = [];

/** Calls an operation of every control in a part of the page, and tells the part which ones were there. */
export function siftFor(
  root: Target,
  operation: string,
  excluded: readonly string[] = [],
): JQuery | undefined {
  if (!root || !operation) return undefined;
  const part = $(root as HTMLElement);
  const candidates = part.find('*').addBack().not(excluded.join());
  const found = findComponentsOnElements(candidates, operation, [], true);
  return part.trigger(`sift-${operation}-complete`, [found] as never);
}

$.fn.extend({
  destroy(this: JQuery) {
    return siftFor(this, 'destroy');
  },
  closeChildren(this: JQuery) {
    return siftFor(this, 'close', EXCLUDED_FROM_CLOSE_CHILDREN);
  },
  handleResize(this: JQuery) {
    return siftFor(this, 'handleResize', EXCLUDED_FROM_HANDLE_RESIZE);
  },
});

declare global {
  interface JQuery {
    destroy(): this;
    closeChildren(): this;
    handleResize(): this;
  }
}
