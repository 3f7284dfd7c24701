// The icons of a node. An icon whose name holds "open" or "closed" is one of a pair, and turns with its folder.
import $ from 'jquery';
import type { Target } from '../../core/elementOf';
import '../../core/icons';
import { linkFor, recordOf } from './nodes';
import type { TreeSettings } from './settings';
import type { Tree } from './Tree';
import type { TreeNode } from './TreeNode';

export const iconName = (icon: string): string => icon.replace(/^#?(?:icon-)?/, '');
export const isPaired = (icon: string): boolean => /open|closed/i.test(icon);
const turned = (icon: string, isOpen: boolean): string =>
  isOpen ? icon.replace('closed', 'open') : icon.replace('open', 'closed');

/** The word of a class text that names an icon. */
export const iconClassIn = (classes: string): string | undefined => /(?:^|\s)(icon-\S+)/.exec(classes)?.[1];
export const hasIconClass = (given: Target | string): boolean =>
  !!iconClassIn(typeof given === 'string' ? given : (linkFor(given)?.className ?? ''));
export const treeIconOf = (link: HTMLElement | JQuery): JQuery => $(link).children('svg.icon-tree');

/** The icon that a folder shows, given its own. */
export function folderIcon(settings: TreeSettings, own: string | null | undefined, isOpen: boolean): string {
  if (own && isPaired(own)) return turned(own, isOpen);
  if (own && settings.useExpandTarget) return own;
  return isOpen ? settings.folderIconOpen : settings.folderIconClosed;
}

/** Sets an icon from its name, or from the class text of a link. */
export function setTreeIcon(svg: JQuery, icon: string): void {
  svg.changeIcon(iconName(iconClassIn(icon) ?? icon));
}

export function rotatePlusminus({
  el,
  icon,
  rotateClass,
}: {
  el: JQuery;
  icon: string;
  rotateClass: string;
}): void {
  setTreeIcon(el.removeClass('rotate-forward rotate-backward').addClass(rotateClass), icon);
}

export function setFolderIcon(
  this: Tree,
  target: Target,
  isOpen: boolean,
  record?: TreeNode | null,
  rotate = false,
): void {
  const { settings } = this;
  const link = linkFor(target);
  if (!link) return;
  if (settings.useExpandTarget) {
    const el = $(link).children('.icon-expand-target');
    const icon = isOpen ? settings.expandIconOpen : settings.expandIconClosed;
    if (rotate) this.rotatePlusminus({ el, icon, rotateClass: `rotate-${isOpen ? 'forward' : 'backward'}` });
    else setTreeIcon(el, icon);
    if ((record ?? recordOf(link))?.icon) return;
  }
  setTreeIcon(treeIconOf(link), folderIcon(settings, null, isOpen));
}

/** Turns the icons of a folder that opens or closes. An icon that `updateNode` gave it stays. */
export function turnIcons(tree: Tree, link: HTMLElement, isOpen: boolean, rotate: boolean): void {
  const { settings } = tree;
  const shown = treeIconOf(link).getIconName() ?? '';
  const isUsual = [settings.folderIconOpen, settings.folderIconClosed].map(iconName).includes(shown);
  if (isUsual || settings.useExpandTarget) tree.setFolderIcon(link, isOpen, null, rotate);
  if (!isUsual && isPaired(shown)) setTreeIcon(treeIconOf(link), turned(shown, isOpen));
}
