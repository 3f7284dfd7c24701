// The click, the focus and the keys on the nodes.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import { utils } from '../../core/utils';
import { Locale } from '../../locale/Locale';
import { syncChanges } from './dataset';
import { groupOf, isDisabled, isOpen, itemHas, LINKS, linkFor, linksOf, parentOf } from './nodes';
import { isOnFolderIcon, makeCurrent, togglesByIcon } from './selection';
import type { Tree } from './Tree';

/** The links of a list and of its open folders, from top to bottom. */
const shownLinks = (list: HTMLElement | undefined): HTMLElement[] =>
  linksOf(list).flatMap((link) => (isOpen(link) ? [link, ...shownLinks(groupOf(link))] : link));
const isReachable = (link: HTMLElement): boolean => !isDisabled(link) && link.style.display !== 'none';
const reachableLinks = (list: HTMLElement | undefined): HTMLElement[] => shownLinks(list).filter(isReachable);

function neighbour(tree: Tree, target: Target, isNext: boolean): JQuery {
  const links = shownLinks(tree.element[0]);
  if (!isNext) links.reverse();
  const index = links.indexOf(linkFor(target) as HTMLElement);
  return $((index >= 0 && links.slice(index + 1).find(isReachable)) || []);
}
export function getNextNode(this: Tree, link: Target): JQuery {
  return neighbour(this, link, true);
}
export function getPreviousNode(this: Tree, link: Target): JQuery {
  return neighbour(this, link, false);
}

export function setFocus(this: Tree, target: Target): void {
  const link = linkFor(target);
  if (!link) return;
  makeCurrent(this, link);
  link.focus();
}

/** Makes sure that the tab key reaches one node: the current one, else the selected one, else the first. */
export function focusFirst(this: Tree): void {
  const links = reachableLinks(this.element[0]);
  const link =
    links.find((each) => each === this.current) ??
    links.find((each) => itemHas(each, 'is-selected')) ??
    links[0];
  if (link) makeCurrent(this, link);
}

function handleClick(tree: Tree, event: JQuery.TriggeredEvent): false {
  const link = event.currentTarget as HTMLElement;
  utils.clearSelection();
  if (link.matches('.is-disabled')) event.preventDefault();
  else if (link.matches('.is-loading')) tree.toggleNode(link, event);
  else if (!togglesByIcon(tree)) {
    tree.selectNode(link, true);
    tree.toggleNode(link, event);
  } else if (isOnFolderIcon(link, event)) tree.toggleNode(link, event);
  else if (itemHas(link, 'is-selected') || itemHas(link, 'is-partial')) tree.unSelectedNode(link, true);
  else tree.selectNode(link, true);
  controlOf(tree.popupEl, 'popupmenu')?.close();
  syncChanges(tree);
  return false;
}

function goInward(tree: Tree, link: HTMLElement, event: JQuery.TriggeredEvent): void {
  if (isOpen(link)) tree.setFocus(reachableLinks(groupOf(link))[0]);
  else if (!isDisabled(link)) tree.toggleNode(link, event);
}
/** Closes an open folder. From a file the focus goes to the first node of its group, and from there to the folder. */
function goOutward(tree: Tree, link: HTMLElement, event: JQuery.TriggeredEvent): void {
  if (isOpen(link) && !isDisabled(link)) {
    tree.toggleNode(link, event);
    return;
  }
  const first = $(link).parentsUntil(tree.element, '.folder').first().find(LINKS).get().find(isReachable);
  tree.setFocus(first && first !== link ? first : parentOf(tree, link));
}

const KEYS: Readonly<Record<string, (tree: Tree, link: HTMLElement) => unknown>> = {
  ArrowDown: (tree, link) => tree.setFocus(tree.getNextNode(link)),
  ArrowUp: (tree, link) => tree.setFocus(tree.getPreviousNode(link)),
  Home: (tree) => tree.setFocus(reachableLinks(tree.element[0])[0]),
  End: (tree) => tree.setFocus(reachableLinks(tree.element[0]).at(-1)),
  ' ': (_tree, link) => link.click(),
};

function handleKeyDown(tree: Tree, event: JQuery.KeyDownEvent): boolean {
  const link = event.currentTarget as HTMLElement;
  if (tree.isAnimating || controlOf(link, 'popupmenu')?.isOpen) return true;
  if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') {
    const run = KEYS[event.key];
    if (run) event.preventDefault(); // the page would scroll
    run?.(tree, link);
    return true;
  }
  ((event.key === 'ArrowRight') !== Locale.isRTL() ? goInward : goOutward)(tree, link, event);
  return false;
}

/** Goes to the first node that begins with a typed letter, among the later ones of the same folder. */
function typeAhead(tree: Tree, { currentTarget, key }: JQuery.KeyPressEvent): boolean {
  if (key.length !== 1) return true;
  if (/[ %&'(]/.test(key)) return false;
  const item = (currentTarget as HTMLElement).parentElement;
  const links = shownLinks(item?.parentElement ?? undefined);
  const later = links.slice(links.findLastIndex((link) => item?.contains(link)) + 1).filter(isReachable);
  tree.setFocus(later.find((link) => link.textContent.trim().toLowerCase().startsWith(key.toLowerCase())));
  return true;
}

export function handleKeys(this: Tree): void {
  this.on('click', `${LINKS}:not(.is-clone)`, (event) => handleClick(this, event));
  this.on('keydown', LINKS, (event) => handleKeyDown(this, event));
  this.on('keypress', LINKS, (event) => typeAhead(this, event));
  // The focus ring of all links is kept from here: a control on each would double the time to draw a large tree.
  this.on('focusin', LINKS, ({ currentTarget: link }) => {
    if (link.matches(':focus-visible')) link.classList.remove('hide-focus');
    if (!isDisabled(link)) makeCurrent(this, link);
    else if (link.matches('[aria-level="1"][aria-posinset="1"]')) this.setFocus(this.getNextNode(link));
  });
  this.on('focusout', LINKS, ({ currentTarget: link }) => link.classList.add('hide-focus'));
}
