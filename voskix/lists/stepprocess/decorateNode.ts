/*
 * Writes classes and ARIA attributes onto one list item, its link and its folder, as read from the
 * markup. It runs for each item whenever the list is set up, so a second pass over the same item
 * must do no harm.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import type { Stepprocess } from './Stepprocess';

/** Gives a step its states. Its place is told on the list item, since a link may not carry one. */
export function decorateNode(this: Stepprocess, target: JQuery | HTMLElement): void {
  const item = $(target);
  const link = this.linkOf(item);
  const folder = this.folderOf(item);
  const isDisabled = link.hasClass('is-disabled');

  if (folder.length) {
    const isOpen = this.isOpen(folder);
    item.addClass('folder').toggleClass('is-open', isOpen);
    folder.addClass('step-folder').toggleClass('disabled', isDisabled);
    // The links inside are decorated after their folder, in page order. They then find the class
    // set here and keep aria-disabled at "true".
    if (isDisabled && isOpen) folder.find(this.links).addClass('is-disabled').attr('aria-disabled', 'true');
    link.attr('aria-expanded', String(isOpen));
    this.setIcon(link.find('svg.icon-tree'), this.settings[isOpen ? 'folderIconOpen' : 'folderIconClosed']);
  }
  // Lists between the item and the step list raise the level: a step directly in the list has 1, a
  // step in a folder 2.
  item.attr({
    'aria-level': item.parentsUntil(this.stepList, 'ul, ol').length + 1,
    'aria-posinset': item.index() + 1,
    'aria-setsize': item.parent().children().length,
  });
  link
    .addClass('step-link')
    .attr({ tabindex: -1, 'aria-current': null, 'aria-disabled': String(isDisabled) });
  // Items are decorated again on "updated", and a link must not get a second hideFocus.
  if (!controlOf(link, 'hideFocus')) this.childControl(link, 'hideFocus');
}
