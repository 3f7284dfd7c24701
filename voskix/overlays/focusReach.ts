import $ from 'jquery';
import { controlOf } from '../core/Control';

interface Focusing {
  readonly isFocused?: boolean;
  readonly modal?: { readonly element: JQuery };
}
const dataOf = ([element]: JQuery, key: string): Focusing | undefined => element && $.data(element, key);

/** The control of a field that has parts elsewhere in the page: a list, a menu, a dialog. */
function controlBehind(field: JQuery): Focusing | undefined {
  if (field.is('div.dropdown, div.multiselect'))
    return dataOf(field.parent().prevAll('select').first(), 'dropdown');
  return ['lookup', 'popupmenu', 'searchfield'].map((key) => dataOf(field, key)).find(Boolean);
}

/** Whether the focus is on one of a panel's fields, in a popup of one, or in a popover. */
export function reachesFocus(fields: readonly HTMLElement[], target?: Element): boolean {
  const focused = document.activeElement;
  const holdsIt = (field: HTMLElement): boolean => {
    const behind = controlBehind($(field));
    return (
      field.contains(focused) ||
      !!behind?.isFocused ||
      (!!target && !!behind?.modal?.element.has(target).length)
    );
  };
  const popup = $(focused ?? []).closest('.tooltip, .popover');
  return fields.some(holdsIt) || !!controlOf(popup, popup.is('.popover') ? 'popover' : 'tooltip')?.isFocused;
}

/** The focusable elements of a panel, in their order. */
export type Focusables = HTMLElement[] & { first?: HTMLElement; last?: HTMLElement };
export const withEnds = (elements: HTMLElement[]): Focusables =>
  Object.assign(elements, { first: elements[0], last: elements.at(-1) });
