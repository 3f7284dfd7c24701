// How the headers, panes and contents of an accordion stand to each other.
import $ from 'jquery';
import type { HeaderParts } from './settings';

export const HEADER = '.accordion-header';
export const PANE = '.accordion-pane';
export const CONTENT = '.accordion-content';
export const SECTION = '.accordion-section';
export const EXPANDER = '[class^="btn"], .btn';

export type HeaderTarget = JQuery | HTMLElement;

/** The parts of a header, found from itself, its anchor or its expander. */
export function getElements(target: HeaderTarget): HeaderParts {
  const header = $(target).closest(HEADER);
  return {
    header,
    expander: header.children(EXPANDER),
    anchor: header.children('a'),
    pane: header.next(PANE),
    section: header.closest(SECTION),
  };
}

/** The headers whose panes enclose the items. */
export const headersAbove = (items: JQuery, root: JQuery): JQuery =>
  items.parentsUntil(root, PANE).prev(HEADER);
