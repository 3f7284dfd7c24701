// The number of children that a folder shows after its label.
import $ from 'jquery';
import { elementOf, type Target } from '../../core/elementOf';
import { groupOf, linkFor, linksOf, linksUnder, recordOf } from './nodes';
import type { Tree } from './Tree';

/**
 * An undefined count empties the text, while 0 is shown as "0".
 */
export function updateChildrenCount(this: Tree, target: Target, count: number | string | undefined): void {
  $(linkFor(target) ?? [])
    .children('.tree-children-count')
    .text(count ?? '');
}

export function updateAutoChildrenCount(this: Tree, root: Target = this.element): void {
  const { showChildrenCount, childrenAutoCount, source } = this.settings;
  if (!showChildrenCount || !childrenAutoCount) return;
  for (const link of linksUnder(elementOf(root))) {
    const group = groupOf(link);
    const { length } = linksOf(group);
    // How many children a folder has is unknown until they have been loaded.
    const isUnknown = !length && source && !group?.classList.contains('is-open');
    // With a source, a closed folder without nodes takes the number from its record, and stays
    // blank if that has none. Once it is open, the same folder shows 0.
    if (group) this.updateChildrenCount(link, isUnknown ? recordOf(link)?.childrenCount : length);
  }
}

/**
 * The given counts are looked up below `root`, so a link without the data-children-count attribute
 * keeps the text that it has.
 */
export function childrenCountInit(this: Tree, root: Target = this.element): void {
  if (!this.settings.showChildrenCount) return;
  if (this.settings.childrenAutoCount) this.updateAutoChildrenCount(root);
  else
    for (const link of $(root as HTMLElement).find('a[data-children-count]'))
      this.updateChildrenCount(link, link.dataset.childrenCount);
}
