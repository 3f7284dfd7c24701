/*
 * Wraps the pager's bar in a labelled region, sets it beside or inside its host, and may then move
 * it into the footer of a surrounding card or widget. What is added around the bar is noted in
 * placed, together with how to take it away.
 */
import $ from 'jquery';
import { translate } from '../../locale/translate';
import type { Pager } from './Pager';

/** Puts the bar into the page, once. Its wrapper is the region: the host and the bar have roles of their own. */
export function createPagerBar(this: Pager): void {
  if (this.pagerBar.length) return;
  const { element, settings } = this;
  // A bar that already stands before the element is reused, and moves into the new region.
  const present = element.prev('.pager-toolbar');
  this.pagerBar = (present.length ? present : $('<ul class="pager-toolbar">'))
    .toggleClass('is-standalone', settings.type === 'standalone')
    .toggleClass('is-listview', this.isListView);
  const region = $('<div class="pager-container" role="region">')
    .attr('aria-label', translate('Pagination'))
    .append(this.pagerBar);
  this.placed.push(() => void region.remove());

  if (this.isTable) (this.mainContainer.length ? this.mainContainer : element.closest('table')).after(region);
  else if (settings.type === 'standalone') element[this.isListView ? 'after' : 'append'](region);
  else element[settings.position === 'bottom' ? 'after' : 'before'](region);

  if (!settings.footerContainment || !element.closest('.card, .widget').length) return;
  // Outside a content area no kind is found, and the region stays where it was put.
  const kind = ['card', 'widget'].find((each) => element.closest(`.${each}-content`).length);
  if (kind) footerOf(this, kind).append(region);
}

function footerOf({ element, settings, placed }: Pager, kind: string): JQuery {
  const content = element.closest(`.${kind}-content`);
  // Only a footer created here is removed again; one that was present stays.
  if (!content.next(`.${kind}-footer`).length) {
    const added = $('<div>').addClass(`${kind}-footer`).insertAfter(content);
    placed.push(() => void added.remove());
  }
  const footer = content.next();
  for (const name of settings.footerContainmentClass?.match(/\S+/g) ?? [])
    for (const each of footer) placed.setClass(each, name, true);
  return footer;
}
