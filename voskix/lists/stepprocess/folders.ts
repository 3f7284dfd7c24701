// Opening and closing the folders of steps.
import $ from 'jquery';
import '../../core/animation';
import type { Target } from '../../core/elementOf';
import type { Stepprocess } from './Stepprocess';

function slide(process: Stepprocess, item: JQuery, isOpen: boolean): void {
  const { folderIconOpen, folderIconClosed } = process.settings;
  const folder = process.folderOf(item);
  // Leaves before the flag is set. Without a folder no slide would ever end, and the keys would
  // stay locked.
  if (!folder.length) return;
  // The item changes its class at once, in both directions, and so tells finishSlide() which state
  // was meant.
  const link = process.linkOf(item.toggleClass('is-open', isOpen)).attr('aria-expanded', String(isOpen));
  process.setIcon(link.find('svg.icon-tree'), isOpen ? folderIconOpen : folderIconClosed);
  process.isAnimating = true;
  // Opening needs the class first, then height 0 as the point from which the folder grows.
  if (isOpen) folder.addClass('is-open').height(0).animateOpen();
  else folder.animateClosed();
}

/** Ends a folder's slide: a closed one has kept its class so far, to be seen sliding. */
export function finishSlide(process: Stepprocess, folder: JQuery): void {
  // Copies the state from the list item, so one handler serves opening and closing.
  folder.toggleClass('is-open', process.isOpen(folder.parent()));
  process.isAnimating = false;
}

/**
 * An open folder is left alone, since sliding it again would start from height 0.
 */
export function folderOpen(this: Stepprocess, item: JQuery | HTMLElement): void {
  if (!this.isOpen(item)) slide(this, $(item), true);
}
export function folderClose(this: Stepprocess, item: JQuery | HTMLElement): void {
  slide(this, $(item), false);
}
/**
 * Takes a link or anything else within an item; for a step without a folder nothing happens.
 */
export function folderToggle(this: Stepprocess, inside: Target): void {
  const item = this.itemOf(inside);
  if (this.isOpen(item)) this.folderClose(item);
  else this.folderOpen(item);
}
