// Opening and closing the list under a leaf.
import '../../core/animation';
import type { Hierarchy } from './Hierarchy';
import type { LeafRecord } from './settings';

/** What a press was about: the list item, its leaf, and the leaf's toggle. */
export interface BranchParts {
  branch?: JQuery;
  leaf: JQuery;
  button?: JQuery;
}

/** The lists under a leaf. The root has up to two. */
const listsUnder = (leaf: JQuery): JQuery => leaf.closest('li').children('ul');

export function turn(self: Hierarchy, leaf: JQuery, isOpen: boolean): void {
  leaf.parent().toggleClass('branch-expanded', isOpen).toggleClass('branch-collapsed', !isOpen);
  self.updateState(leaf, false, null, isOpen ? 'expand' : 'collapse');
}

export function expand(this: Hierarchy, _event: unknown, record: LeafRecord, { leaf }: BranchParts): void {
  this.closePopupMenu(leaf);
  listsUnder(leaf).off('.closing').removeClass('is-closed').addClass('is-sliding').animateOpen();
  this.raise('expanded', record, this.settings.dataset);
  // Children that the page has yet to bring may never come, and so the next press asks for them again.
  if (listsUnder(leaf).length || !this.allowLazyLoad(record, 'expand')) turn(this, leaf, true);
}

export function collapse(this: Hierarchy, _event: unknown, record: LeafRecord, { leaf }: BranchParts): void {
  this.closePopupMenu(leaf);
  turn(this, leaf, false);
  const lists = listsUnder(leaf).addClass('is-closed is-sliding');
  const tell = (): void => void this.raise('collapsed', record, this.settings.dataset);
  if (!lists.length) tell();
  lists
    .first()
    .off('.closing')
    .on('animateclosedcomplete.closing', ({ target, currentTarget }) => {
      if (target !== currentTarget) return;
      lists.off('.closing');
      tell();
    });
  lists.animateClosed();
}

/** Ends the slides that are under way, whose timers would outlive the chart. */
export function endSlides({ chart }: Hierarchy): void {
  chart.find('.is-sliding').off('.closing').addClass('no-transition').animateClosed();
}
