// What happens in a card's content: the detail view, and the line under what stays while it scrolls.
import $ from 'jquery';
import { audibleText } from '../../core/audibleText';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Cards } from './Cards';
import { part } from './settings';

export function addBackButton(this: Cards): void {
  const header = this.cardHeader.first();
  // The class tells that the button is there, so a second call adds none. hideCardDetail has to
  // take away both together.
  if (header.hasClass('has-back-button')) return;
  // The first back button on the page gets the plain id, a later one the card's id in front of it.
  const button = $('<button type="button" class="btn-icon go-back btn-system">')
    .attr('id', document.getElementById('go-back') ? `${this.id}-go-back` : 'go-back')
    .append(audibleText(translate('ShowNavigation')), createIconElement('arrow-left'));
  this.setClass(header, 'has-back-button');
  this.own($('<div class="widget-header-section go-back-button">').append(button).prependTo(header));
}

/** Shows the ".card-detail" of the content in place of the rest. */
export function showCardDetail(this: Cards): void {
  this.addBackButton();
  // Read before the view changes, while the focus is still where the user left it.
  const focused = this.element.find(part('content')).find(':focus');
  this.detailOpener = focused[0];
  this.setClass(this.element, 'show-card-detail');
  // The focus moves only if it was in the content, so a call from elsewhere does not pull it here.
  if (focused.length) this.cardHeader.find('.go-back')[0]?.focus();
}

/**
 * The class goes first: the opener has to be visible again before it can take the focus.
 * Forgetting it afterwards keeps a second call from moving the focus.
 */
export function hideCardDetail(this: Cards): void {
  this.setClass(this.element, 'show-card-detail', false);
  this.setClass(this.cardHeader, 'has-back-button', false);
  this.cardHeader.children('.go-back-button').remove();
  this.detailOpener?.focus();
  this.detailOpener = undefined;
}

export function bindContent(self: Cards): void {
  const contents = self.element.find(part('content'));
  const { detailRefId } = self.settings;
  // The id is escaped because one such as "visit.1" would otherwise be read as an id and a class.
  // Elements are looked up once, when the handlers are bound.
  const openers = contents.find(
    detailRefId ? `#${$.escapeSelector(detailRefId)}, .is-selected` : '.is-selected',
  );
  self.listen(openers, 'click', (event) => {
    event.stopPropagation();
    self.showCardDetail();
  });
  // Bound to the header, since the button itself comes and goes with the detail view.
  self.listen(self.cardHeader, 'click', '.go-back', (event) => {
    event.stopPropagation();
    self.hideCardDetail();
  });
  // Scroll events do not bubble, so each child of the content needs the handler itself.
  self.listen(contents.children(), 'scroll.card', ({ currentTarget }) => shade(self, currentTarget));
}

/**
 * The line belongs under the lowest part that stays. With a search field beside the scrolled
 * element that is the field, and the header gets no line; without one it is the header. Back at
 * the top, both lose it.
 */
function shade(self: Cards, scrolled: HTMLElement): void {
  const siblings = $(scrolled).siblings();
  const bars = siblings.filter('.listview-search, .widget-search');
  const search = bars.length ? bars : siblings.filter(part('search')).find('.searchfield-wrapper');
  const isScrolled = scrolled.scrollTop > 0;
  self.setClass(search, 'is-scrolling', isScrolled);
  const header = $(scrolled).closest('.card, .widget').children(part('header'));
  self.setClass(header, 'is-shadow-scrolling', isScrolled && !search.length);
}
