/*
 * Narrows the accordion to a set of matches by marking the other headers and contents, opens the
 * headers above the matches and rebuilds once they have arrived. Filtering and unfiltering draw on
 * the same 'filter' ticket, so a rebuild still waiting on slow panes is dropped when either runs
 * again.
 */
import $ from 'jquery';
import type { Accordion } from './Accordion';
import { HEADER, headersAbove } from './outline';

function clearMarks({ headers, panes, contentAreas }: Accordion): void {
  headers.removeClass('filtered has-filtered-children hide-focus');
  panes.removeClass('all-children-filtered no-transition');
  contentAreas.removeClass('filtered');
}

/** Shows only these headers and contents, and opens the way to them. */
export function filter(this: Accordion, matches?: JQuery): void {
  if (!matches) return;
  clearMarks(this);
  this.currentlyFiltered = matches;
  this.hasFilter = true;
  this.headers.add(this.contentAreas).not(matches).addClass('filtered');

  const isCurrent = this.ticket('filter');
  // Unless they match themselves, the enclosing headers have just been marked as filtered too; the
  // mark must go again or the matches would sit under hidden headers.
  const above = headersAbove(matches, this.element).removeClass('filtered').addClass('has-filtered-children');
  $.when(this.expand(above, true)).done(() => isCurrent() && this.build(undefined, true));
}

/** Shows everything again, and closes what the filter opened for these items. */
export function unfilter(this: Accordion, items?: JQuery, force = false): void {
  if (!this.hasFilter && !force) return;
  const released = items?.length ? items : this.currentlyFiltered;
  this.ticket('filter');
  clearMarks(this);
  this.collapse(released.filter(HEADER).add(headersAbove(released, this.element)));
  // Without items the whole set is released, so nothing remains and hasFilter turns false.
  this.currentlyFiltered = this.currentlyFiltered.not(released);
  this.hasFilter = this.currentlyFiltered.length > 0;
}
