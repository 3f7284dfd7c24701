// Selects nodes. With several selectable, a folder goes with its content and shows how much of it is selected.
import $ from 'jquery';
import { askOnce } from '../../core/answers';
import type { Target } from '../../core/elementOf';
import { watchFocus } from '../../core/focus';
import { syncChanges } from './dataset';
import {
  ancestorsOf,
  groupOf,
  isDisabled,
  itemHas,
  linkFor,
  linksOf,
  linksUnder,
  linkWithId,
  recordOf,
} from './nodes';
import type { HookAnswer } from './settings';
import type { Tree } from './Tree';

type Status = boolean | 'mixed';

/**
 * Selects a node if a hook's answer wants it, which comes at once or later. It is outdated by the
 * next question about the same node, and where one node is selected, by a later question that has selected another.
 * `isAwaited` says that the user has not gone on meanwhile.
 */
export function selectIfWanted(
  tree: Tree,
  link: HTMLElement,
  hook: ((link: JQuery) => HookAnswer) | undefined,
  isWanted: (value: unknown) => boolean,
  select: (link: HTMLElement, isAwaited: boolean) => void,
): void {
  const isAwaited = watchFocus();
  const number = ++tree.questions.count;
  askOnce(tree, { about: link, step: hook, ask: () => hook?.($(link)) }, (value) => {
    const isOvertaken = !tree.isMultiselect && number < tree.questions.selecting;
    // The nodes may have been drawn anew while the answer was awaited.
    const now = tree.element[0]?.contains(link) ? link : linkWithId(tree, link.id);
    if (isOvertaken || !now || !isWanted(value)) return;
    tree.questions.selecting = number;
    select(now, isAwaited());
  });
}

export const togglesByIcon = (tree: Tree): boolean =>
  tree.isMultiselect || tree.settings.expandTarget === 'icon';
export const isOnFolderIcon = (link: HTMLElement, event: { target?: unknown }): boolean =>
  itemHas(link, 'folder') && $(event.target as HTMLElement).closest('.icon').length > 0;

function mark(link: HTMLElement, status: Status): void {
  link.setAttribute('aria-selected', String(status === true));
  link.classList.toggle('is-selected', status === true);
  link.parentElement?.classList.toggle('is-selected', status === true);
  link.parentElement?.classList.toggle('is-partial', status === 'mixed');
}
/** Marks a node with all that is enabled below it. */
export function markBranch(link: HTMLElement, isSelected: boolean): void {
  for (const each of linksUnder(link.parentElement))
    if (each === link || !isDisabled(each)) mark(each, isSelected);
}

/** Makes a link the one that the tab key reaches. */
export function makeCurrent(tree: Tree, link: HTMLElement): void {
  tree.current?.setAttribute('tabindex', '-1');
  tree.current = link;
  link.setAttribute('tabindex', '0');
}

function announce(tree: Tree, type: 'selected' | 'unselected', link: HTMLElement, focus: boolean): void {
  makeCurrent(tree, link);
  if (!tree.isDrawing) {
    syncChanges(tree);
    tree.setNodeStatus(link);
  }
  if (focus) link.focus();
  tree.activeItem?.classList.remove('is-active');
  tree.activeItem = link.parentElement;
  tree.activeItem?.classList.add('is-active');
  if (tree.isStartedAgain || tree.isSilent) return;
  tree.after(0, () => {
    const now = linkFor(link) ?? link; // new data may have come meanwhile
    tree.ask(type, { node: $(now), data: recordOf(now) ?? {} });
  });
}

export function selectNode(this: Tree, target: Target, focus = false): void {
  const link = linkFor(target);
  const { onBeforeSelect } = this.settings;
  if (!link) return;
  const asks = typeof onBeforeSelect === 'function' && !this.isDrawing;
  selectIfWanted(
    this,
    link,
    asks ? onBeforeSelect : undefined,
    (answer) => answer !== false,
    (now, isAwaited) => this.selectNodeFinish(now, focus && isAwaited),
  );
}

export function selectNodeFinish(
  this: Tree,
  target: Target,
  focus = false,
  event?: JQuery.TriggeredEvent,
): void {
  const link = linkFor(target);
  if (!link) return;
  const isToggling = event && (isOnFolderIcon(link, event) || /^Arrow(?:Left|Right)$/.test(event.key ?? ''));
  if (isToggling && togglesByIcon(this)) return;

  if (this.isMultiselect) markBranch(link, true);
  else if (link.classList.contains('is-selected')) {
    makeCurrent(this, link);
    if (focus) link.focus();
    return;
  } else {
    for (const other of this.element.find('li.is-selected > a, a.is-selected')) {
      mark(other, false);
      delete recordOf(other)?.selected;
    }
    mark(link, true);
  }
  announce(this, 'selected', link, focus);
}

export function unSelectedNode(this: Tree, target: Target, focus = false): void {
  const link = linkFor(target);
  if (!link) return;
  markBranch(link, false);
  announce(this, 'unselected', link, focus);
}

/** Whether all, some or none of a folder's enabled nodes are selected. A folder without any keeps its own mark. */
export function getSelectedStatus(this: Tree, target: Target): Status {
  const link = linkFor(target);
  const statuses = new Set(
    linksOf(groupOf(link))
      .filter((child) => !isDisabled(child))
      .map((child) => this.getSelectedStatus(child)),
  );
  const [only = !!link && itemHas(link, 'is-selected')] = statuses;
  return statuses.size > 1 ? 'mixed' : only;
}

function markFolders(tree: Tree, links: readonly HTMLElement[]): void {
  for (const link of links) if (groupOf(link) && !isDisabled(link)) mark(link, tree.getSelectedStatus(link));
}

export function setNodeStatus(this: Tree, target: Target): void {
  const link = linkFor(target);
  if (!link) return;
  if (!this.isMultiselect) {
    mark(link, !!recordOf(link)?.selected);
    return;
  }
  const around = ancestorsOf(this, link);
  markFolders(this, [...linksUnder(link.parentElement), ...around]);
  syncChanges(this);
}

/** Applies the selection that the markup names, and brings the folders' marks in line with it. */
export function initSelected(this: Tree): void {
  const [root] = this.element;
  const selected = [...(root?.querySelectorAll<HTMLElement>('li.is-selected > a, a.is-selected') ?? [])];
  for (const link of this.isMultiselect ? selected : selected.slice(-1)) {
    if (link.getAttribute('aria-selected') === 'true') continue;
    if (this.isMultiselect) markBranch(link, true);
    else for (const each of selected) mark(each, each === link);
  }
  if (!selected.length && !root?.querySelector('.is-partial')) return;
  if (this.isMultiselect) markFolders(this, linksUnder(root));
  this.syncDataset();
}
