/*
 * Gathers small DOM helpers into the `DOM` object. The ones that take a target narrow it with
 * `elementOf` first, so a collection is handled by its first element alone, and a missing target
 * gives an empty result or changes nothing instead of throwing. Markup passes through `xssClean`
 * on its way into the page. Nothing is remembered between calls.
 */
import { elementOf, isValidElement, type Target } from './elementOf';
import { sanitizeHTML, stripTags } from './sanitize';

/** Cleans markup: not at all without `allowed`, of code for "*", or down to the tags of a list such as "<b><i>". */
function xssClean(markup: string, allowed?: string): string {
  if (!allowed) return markup;
  return allowed === '*' ? sanitizeHTML(markup) : stripTags(markup, allowed);
}
/**
 * Fixes the position and returns the function that inserts there. Existing children stay as they
 * are, whereas `html` replaces them. With 'afterend' the target needs a parent, or the browser
 * throws.
 */
const inserter =
  (position: InsertPosition) =>
  (target: Target, markup: string, allowed?: string): void =>
    elementOf(target)?.insertAdjacentHTML(position, xssClean(markup, allowed));

function html(target: Target, markup: string, allowed?: string): void {
  const element = elementOf(target);
  if (element) element.innerHTML = xssClean(markup, allowed);
}

function parents(element: Target, selector: string, firstOnly: true): HTMLElement | undefined;
function parents(element: Target, selector: string, firstOnly?: false): HTMLElement[];
function parents(
  element: Target,
  selector: string,
  firstOnly = false,
): HTMLElement | HTMLElement[] | undefined {
  const found: HTMLElement[] = [];
  let parent = elementOf(element)?.parentElement;
  // Starts above the element, so the element itself is never a match, and the nearest ancestor
  // comes first. With `firstOnly` the walk ends at the first match.
  while (parent && !(firstOnly && found.length)) {
    if (parent.matches(selector)) found.push(parent);
    parent = parent.parentElement;
  }
  return firstOnly ? found[0] : found;
}

const sibling =
  (next: 'nextElementSibling' | 'previousElementSibling') =>
  (element: Target, selector = '*'): HTMLElement | undefined => {
    let found = elementOf(element)?.[next];
    // Neighbours that don't match are skipped, not taken as the end of the search. The default '*'
    // matches at once and gives the direct neighbour.
    while (found && !found.matches(selector)) found = found[next];
    // Turns the null at the end of the row into undefined.
    return elementOf(found);
  };

const FOCUSABLE = [
  'button:not([disabled]):not([tabindex="-1"])',
  '[href]:not([disabled]):not([tabindex="-1"])',
  'input:not([disabled]):not([tabindex="-1"])',
  'div.dropdown:not(.is-disabled):not([tabindex="-1"])',
  'div.multiselect:not(.is-disabled):not([tabindex="-1"])',
  'textarea:not([disabled]):not([tabindex="-1"])',
  '[focusable]:not([focusable="false"])',
  '[tabindex]:not([tabindex="-1"])',
  '[contenteditable]',
  'iframe',
];

/** The elements that can take the keyboard focus inside a container, in document order. */
export function focusableElems(
  container: Target,
  extra: readonly string[] = [],
  excluded: readonly string[] = [],
): HTMLElement[] {
  // Entries are compared as whole texts: excluding 'iframe' drops that entry, while 'button' drops
  // none.
  const selectors = [...FOCUSABLE, ...extra].filter((selector) => !excluded.includes(selector));
  const found = elementOf(container)?.querySelectorAll<HTMLElement>(selectors.join()) ?? [];
  // The `use` of an SVG icon matches '[href]' through its reference, but it is no stop for the
  // keyboard.
  return [...found].filter((element) => element.nodeName.toLowerCase() !== 'use');
}

export const DOM = {
  isValidElement,
  isElement: (value: unknown): boolean => elementOf(value) !== undefined,
  convertToHTMLElement: elementOf,
  getAttributes: (element: Target): NamedNodeMap | Record<string, never> =>
    elementOf(element)?.attributes ?? {},
  setAttribute: (target: Target, name: string, value: string): void =>
    elementOf(target)?.setAttribute(name, value),

  hasAnyClass: (element: Target): boolean => !!elementOf(element)?.getAttribute('class'),
  hasClass: (element: Target, name: string): boolean => !!elementOf(element)?.classList.contains(name),
  // Each name must be a single class: `classList` throws on an empty text or one with a blank.
  addClass: (element: Target, ...names: string[]): void => elementOf(element)?.classList.add(...names),
  removeClass: (element: Target, ...names: string[]): void => elementOf(element)?.classList.remove(...names),

  // `toJSON` makes a plain object of the box, whose values can be spread or copied.
  getDimensions: (element: Target): Partial<ReturnType<DOMRect['toJSON']>> =>
    elementOf(element)?.getBoundingClientRect().toJSON() ?? {},

  xssClean,
  prepend: inserter('afterbegin'),
  append: inserter('beforeend'),
  after: inserter('afterend'),
  html,
  remove: (target: Target): void => elementOf(target)?.remove(),

  parents,
  getNextSibling: sibling('nextElementSibling'),
  getPreviousSibling: sibling('previousElementSibling'),
  getSiblings: (element: Target): Element[] => {
    const self = elementOf(element);
    // An element without a parent has no siblings here, so the result is empty.
    return [...(self?.parentElement?.children ?? [])].filter((each) => each !== self);
  },
  /** The element as a short selector: "div#main.a.b". */
  getSimpleSelector: (element: Target): string => {
    const self = elementOf(element);
    if (!self) return '';
    return [
      self.nodeName.toLowerCase(),
      self.id && `#${self.id}`,
      ...[...self.classList].map((each) => `.${each}`),
    ].join('');
  },
  focusableElems,
};
