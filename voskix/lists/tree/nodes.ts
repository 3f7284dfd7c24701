// The ways between a node's parts: an item holds its link and, as a folder, a group of further items.
// They work on plain elements, since some of them run for each of thousands of nodes.
import $ from 'jquery';
import { elementOf, type Target } from '../../core/elementOf';
import type { Tree } from './Tree';
import type { TreeNode } from './TreeNode';

export const LINKS = 'a[role="treeitem"]:not(.is-dragging-clone)';

function childNamed(parent: Element | null | undefined, name: string): HTMLElement | undefined {
  let child = parent?.firstElementChild;
  while (child && child.localName !== name) child = child.nextElementSibling;
  return (child as HTMLElement | null) ?? undefined;
}

export const linkIn = (item: Element | null | undefined): HTMLElement | undefined => childNamed(item, 'a');
export const groupOf = (link: Element | undefined): HTMLElement | undefined =>
  childNamed(link?.parentElement, 'ul');

/** The present link of a node that stays chosen while new data come, by each that it had. */
const presentLinks = new WeakMap<Element, { link: HTMLElement }>();
/** Has the new link stand for the former one, too: pages keep the node that "selected" tells. */
export function replaceLink(former: HTMLElement, link: HTMLElement): void {
  const present = presentLinks.get(former) ?? { link };
  present.link = link;
  presentLinks.set(former, present).set(link, present);
}
/** The link that a caller means, by itself or by its item. */
export function linkFor(target: Target): HTMLElement | undefined {
  const element = elementOf(target);
  const link = element?.localName === 'li' ? linkIn(element) : element;
  return (link && presentLinks.get(link)?.link) ?? link;
}

/** The links of a list's own items. */
export function linksOf(list: Element | undefined): HTMLElement[] {
  const links: HTMLElement[] = [];
  for (let item = list?.firstElementChild; item; item = item.nextElementSibling) {
    const link = linkIn(item);
    if (link) links.push(link);
  }
  return links;
}
/** All links inside an element, at any depth. */
export const linksUnder = (root: Element | null | undefined): HTMLElement[] => [
  ...(root?.querySelectorAll<HTMLElement>(LINKS) ?? []),
];

export function parentOf(tree: Tree, link: HTMLElement): HTMLElement | undefined {
  const list = link.parentElement?.parentElement;
  return list === tree.element[0] ? undefined : linkIn(list?.parentElement);
}
/** The links of the folders around a node, the nearest first. */
export function ancestorsOf(tree: Tree, link: HTMLElement): HTMLElement[] {
  const parent = parentOf(tree, link);
  return parent ? [parent, ...ancestorsOf(tree, parent)] : [];
}

export const itemHas = (link: Element, name: string): boolean =>
  !!link.parentElement?.classList.contains(name);
export const isOpen = (link: Element): boolean => itemHas(link, 'is-open') && !!groupOf(link);
export const isDisabled = (link: Element): boolean => link.classList.contains('is-disabled');
const NO_JSON = { toJSON: (): undefined => undefined };
/** A link as its record names it. It stays out of what a page stores of the record as JSON. */
export const nodeOf = (link: HTMLElement): JQuery => Object.assign($(link), NO_JSON);
export const recordOf = (link: Element): TreeNode | undefined => $.data(link).jsonData;
export const linkWithId = (tree: Tree, id: unknown): HTMLElement | undefined =>
  tree.element.find(`a[id="${$.escapeSelector(String(id))}"]`)[0];

export function setDisabled(links: JQuery, isOn: boolean): void {
  links.toggleClass('is-disabled', isOn);
  links.filter('a').attr('aria-disabled', isOn ? 'true' : null);
}

/** Tells screen readers the place of each node in a list. With `isDeep`, also of those further down. */
export function renumber(tree: Tree, list: HTMLElement | undefined, isDeep = false): void {
  const links = linksOf(list);
  const level = links[0] ? ancestorsOf(tree, links[0]).length + 1 : 1;
  for (const [index, link] of links.entries()) {
    link.setAttribute('aria-level', String(level));
    link.setAttribute('aria-posinset', String(index + 1));
    link.setAttribute('aria-setsize', String(links.length));
    if (isDeep) renumber(tree, groupOf(link), true);
  }
}
