// The keyboard. It walks the headers that can be seen, in the order in which they stand, and wraps at the ends.
import $ from 'jquery';
import type { Accordion } from './Accordion';
import { EXPANDER, getElements, type HeaderTarget, headersAbove } from './outline';

const DIRECTIONS: Readonly<Record<string, 1 | -1>> = {
  ArrowUp: -1,
  ArrowLeft: -1,
  ArrowDown: 1,
  ArrowRight: 1,
};

function isReachable(accordion: Accordion, header: HTMLElement): boolean {
  const isShut = headersAbove($(header), accordion.element).is(':not(.is-expanded)');
  // A style sheet may hide a header, as the collapsed module navigation does with its search.
  const isHidden = header.checkVisibility?.() === false;
  return !isShut && !isHidden && !accordion.isDisabled(header) && !accordion.isFiltered(header);
}

export function handleKeys(this: Accordion, event: JQuery.TriggeredEvent): void {
  const target = $<HTMLElement>(event.target);
  const { header, anchor, expander } = getElements(target);
  const { key = '' } = event;
  if (target.is('input, textarea') && !['ArrowUp', 'ArrowDown', 'Tab'].includes(key)) return;

  const direction = DIRECTIONS[key];
  if (direction) {
    event.preventDefault();
    if (event.shiftKey) this[direction < 0 ? 'ascend' : 'descend'](header);
    else this[direction < 0 ? 'prevHeader' : 'nextHeader'](header);
  } else if (key === 'Tab') {
    this.headers.removeClass('is-selected');
    this.originalSelection ??= target.is('a') && expander.length ? expander : anchor;
  } else if (key === 'Enter' && target.is('a:not([href])')) this.handleAnchorClick(event, anchor);
  else if (key === ' ') {
    if (target.is(expander)) {
      event.stopImmediatePropagation();
      // Firefox turns the key into a click.
      if (document.documentElement.classList.contains('is-firefox')) return;
    }
    event.preventDefault();
    if (expander.length) this.handleExpanderClick(event, expander);
    else this.handleAnchorClick(null, anchor);
  }
}

function step(accordion: Accordion, target: HeaderTarget, direction: 1 | -1, staysOnLevel: boolean): void {
  const { header } = getElements(target);
  const all = [...accordion.headers.filter((_index, each) => each.isConnected)];
  if (direction < 0) all.reverse();
  const at = all.findIndex((each) => header.is(each));
  const ancestors = headersAbove(header, accordion.element);
  const isDeeper = (each: HTMLElement): boolean =>
    headersAbove($(each), accordion.element).not(ancestors).length > 0;
  const next = [...all.slice(at + 1), ...all.slice(0, at)].find(
    (each) => isReachable(accordion, each) && !(staysOnLevel && isDeeper(each)),
  );
  if (next) accordion.focusOriginalType($(next));
}

export function nextHeader(this: Accordion, target: HeaderTarget, noDescend = false): void {
  step(this, target, 1, noDescend);
}
export function prevHeader(this: Accordion, target: HeaderTarget, noDescend = false): void {
  step(this, target, -1, noDescend);
}

/** Moves to the enclosing header, or with -1 to the header that follows it. */
export function ascend(this: Accordion, header: JQuery, direction = 0): void {
  const parent = header.parentsUntil(this.element, '.accordion-pane').first().prev();
  if (!parent.length) this[direction < 0 ? 'nextHeader' : 'prevHeader'](header, true);
  else if (direction < 0) this.nextHeader(parent, true);
  else this.focusOriginalType(parent);
}

/** Moves to the first header of an open pane, or with -1 to its last. */
export function descend(this: Accordion, header: JQuery, direction = 0): void {
  const inside = [...getElements(header).pane.find(this.headers)].filter((each) => isReachable(this, each));
  const target = inside.at(direction < 0 ? -1 : 0);
  if (target) this.focusOriginalType($(target));
  else if (direction < 0) this.focusOriginalType(header);
  else this.nextHeader(header, true);
}

/** Focuses a header's anchor, or its expander when that is what the user acted through last. */
export function focusOriginalType(this: Accordion, header: JQuery): void {
  const focus = (): void => {
    this.headers.not(header).removeClass('is-focused');
    const [expander] = header.children(EXPANDER);
    if (expander && this.originalSelection?.is(EXPANDER)) {
      expander.focus();
      return;
    }
    const [target] = header.hasClass('searchfield-wrapper') ? header.find('input') : header.children('a');
    target?.focus();
    this.setClass(header, 'is-focused');
  };
  const { accordionFocusCallback } = this.settings;
  if (typeof accordionFocusCallback === 'function') accordionFocusCallback(header, focus);
  else focus();
}
