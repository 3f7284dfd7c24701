// Draws what leads from view to view: bullets, arrows, or a pager with a page number.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../overlays/button/Button';
import '../../page/findComponents';
import { audibleText } from '../../core/audibleText';
import { Pager } from '../pager/Pager';
import type { CirclePager } from './CirclePager';
import { bulletsFit, layoutFor, type View, viewsOf } from './views';

const button = (classes: string, icon: string, text: 'Previous' | 'Next'): JQuery =>
  $('<button type="button">')
    .addClass(classes)
    .append(createIconElement(icon), audibleText(translate(text)));

/**
 * A link has no disabled state of its own, so the attributes only describe it and take it out of
 * the Tab order. The click handler in `bindLayout` checks `isDisabled` itself.
 */
function bullet({ href, text, isDisabled }: View): JQuery {
  const link = $('<a class="control-button hyperlink hide-focus is-ripple">')
    .attr({ href })
    .append(audibleText(text));
  return isDisabled ? link.attr({ disabled: 'disabled', 'aria-disabled': 'true', tabindex: -1 }) : link;
}

/**
 * Expects `drawn` to be unwound and `slides` to be filled. It sets the views and the layout first,
 * since the handlers and `show` read both, and pushes the removal of each block it builds onto
 * `drawn`.
 */
export function createControls(this: CirclePager): void {
  const { element, settings } = this;
  const width = element.width() ?? 0;
  const views = viewsOf(this.slides, this.slidesToShow);
  this.views = views;
  this.isBulletsNav = bulletsFit(width, views.length);
  this.layout = layoutFor(width, views.length, settings);
  // A new division can leave fewer views: index 3 with 3 views becomes 2.
  this.activeIndex = Math.min(this.activeIndex, views.length - 1);
  // The arrows of the text layout are not on `drawn`, so they outlast `unbind` and have to go here
  // when another layout follows.
  if (this.layout !== 'text' || views.length < 2) element.children('.btn-previous, .btn-next').remove();
  if (views.length < 2) return;

  const block = $('<div class="controls circlepager-controls">');
  const [previous] = element.children('.btn-previous');
  // Arrows left from an earlier text layout stay behind the block, in the same order as on the
  // first pass.
  this.controls = previous ? block.insertBefore(previous) : block.appendTo(element);
  this.drawn.push(() => void block.destroy().remove());
  if (this.layout === 'pager') createPager(this);
  else {
    this.controlButtons = $(views.flatMap((view) => bullet(view).get()))
      .appendTo(block)
      .hideFocus();
    addButtons(this);
  }
  // Covers buttons inside the slides too. The block's own are left to `addButtons` and the pager.
  for (const each of element.find('button').not(block.find('button')))
    if (!controlOf(each, 'button')) this.childControl(each, 'button');
  // The pager gets `footerContainment` as a setting of its own instead.
  if (this.layout === 'bullets' || this.layout === 'arrows') this.SetFooterContainment();
  this.setPagerButtonsState();
}

function addButtons({ layout, controls, element }: CirclePager): void {
  if (layout === 'arrows')
    controls
      .prepend(button('btn-icon btn-controls-previous', 'previous-page', 'Previous'))
      .append(button('btn-icon btn-controls-next', 'next-page', 'Next'))
      .children('button')
      .button();
  if (layout !== 'text') return;
  if (!element.find('.btn-previous').length) element.append(button('btn-previous', 'left-arrow', 'Previous'));
  if (!element.find('.btn-next').length) element.append(button('btn-next', 'right-arrow', 'Next'));
}

/**
 * With a page size of 1 each view is one page, so page n is the view with index n - 1.
 */
function createPager(self: CirclePager): void {
  const { footerContainment, pageSelectorInputText } = self.settings;
  const pager = new Pager($('<div class="pager-container" data-init="false">').appendTo(self.controls), {
    type: 'standalone',
    dataset: self.views.map(({ href, text, isDisabled }) => ({
      href,
      text,
      isDisabled: isDisabled ? 'disabled' : '',
    })),
    activePage: self.activeIndex + 1,
    pagesize: 1,
    showPageSizeSelector: false,
    showPageSelectorInput: true,
    footerContainmentClass: 'footer-circlepager',
    footerContainment,
    pageSelectorInputText,
  });
  self.pagerAPI = pager;
  self.drawn.push(() => pager.destroy());
}

export function SetFooterContainment(this: CirclePager): void {
  const { element } = this;
  if (!this.settings.footerContainment || !element.closest('.card, .widget').length) return;
  // `findLast` tries the card first, so a card wins where both surround the element.
  const kind = ['widget', 'card'].findLast((each) => element.closest(`.${each}-content`).length);
  if (!kind) return;
  const content = element.closest(`.${kind}-content`);
  // Only a footer that was added here is taken away again; one from the markup stays.
  if (!content.next(`.${kind}-footer`).length) {
    const added = $('<div class="footer-circlepager">').addClass(`${kind}-footer`).insertAfter(content);
    this.drawn.push(() => void added.destroy().remove());
  }
  // A footer keeps one block, so a block left by an earlier layout makes way.
  content.next().find('.circlepager-controls').not(this.controls).remove();
  content.next().append(this.controls);
}

/**
 * On page 1 of 5, first and previous are off while next and last are on. Without a pager nothing
 * happens.
 */
export function setPagerButtonsState(this: CirclePager, activePage = this.pagerAPI?.activePage ?? 1): void {
  const [hasEarlier, hasLater] = [activePage > 1, activePage < this.views.length];
  this.pagerAPI?.updated({
    enableFirstButton: hasEarlier,
    enablePreviousButton: hasEarlier,
    enableNextButton: hasLater,
    enableLastButton: hasLater,
    activePage,
  });
}
