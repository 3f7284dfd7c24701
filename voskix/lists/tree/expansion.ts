// Opens and closes folders, and loads the children of those that have none yet.
import $ from 'jquery';
import '../../core/animation';
import { elementOf, type Target } from '../../core/elementOf';
import { fieldInUse, watchFocus } from '../../core/focus';
import { turnIcons } from './icons';
import {
  ancestorsOf,
  groupOf,
  isOpen,
  itemHas,
  linkFor,
  linkIn,
  linksUnder,
  recordOf,
  renumber,
} from './nodes';
import { makeCurrent, markBranch, selectIfWanted, togglesByIcon } from './selection';
import type { Tree } from './Tree';
import { isFalse, isTrue } from './TreeNode';

export interface ToggleOptions {
  /** Forces the direction. */
  isExpandNode?: boolean | string;
  /** Keeps the toggle from selecting. */
  noSelect?: boolean;
}
type Groups = JQuery | readonly HTMLElement[];

/** Short, since the keys wait for the end of a slide. */
const SLIDE = { timing: 150 };

function showState(tree: Tree, link: HTMLElement, isOpening: boolean, rotate: boolean): void {
  link.parentElement?.classList.toggle('is-open', isOpening);
  link.setAttribute('aria-expanded', String(isOpening));
  turnIcons(tree, link, isOpening, rotate);
  const record = recordOf(link);
  if (record && isOpening) record.open = true;
  else delete record?.open;
  // The tab key must still find the tree when its stop has been folded away.
  if (isOpening || !groupOf(link)?.contains(tree.current ?? null)) return;
  if (tree.current === document.activeElement) link.focus();
  makeCurrent(tree, link);
}

function slide(tree: Tree, link: HTMLElement, isOpening: boolean): void {
  const group = $(groupOf(link) ?? []);
  if (!group.length || isOpen(link) === isOpening) return;
  showState(tree, link, isOpening, tree.settings.expandPlusminusRotate);
  tree.sliding = tree.sliding.add(group);
  // A group that still slides shut opens from where it is.
  if (!group.hasClass('is-open')) group.addClass('is-open').height(0);
  group[isOpening ? 'animateOpen' : 'animateClosed'](SLIDE);
}

export function finishSlide(tree: Tree, group: JQuery): void {
  if (!tree.sliding.is(group)) return;
  tree.sliding = tree.sliding.not(group);
  group.toggleClass('is-open', group.parent().hasClass('is-open')).removeAttr('style');
}
/** Brings the slides of some groups to their end at once. */
export function endSlides(tree: Tree, groups: JQuery): void {
  for (const each of tree.sliding.filter(groups)) {
    const group = $(each).data('ignore-animation-once', true).animateOpen();
    finishSlide(tree, group);
  }
}

function needsLoading({ settings, unloaded }: Tree, link: HTMLElement): boolean {
  const record = recordOf(link);
  const isMissing = !!record && (record.children?.length === 0 || unloaded.has(record));
  return isMissing && typeof settings.source === 'function' && !isOpen(link);
}

function load(tree: Tree, link: HTMLElement, whenOpen: () => void): void {
  const [node, data] = [$(link), recordOf(link) ?? {}];
  node.addClass('is-loading').attr('aria-busy', 'true');
  tree.loading = true;
  tree.settings.source?.({ node, data }, (children) => {
    // The mark is gone after the first answer, and when the tree has been drawn again.
    if (!tree.element.find(node).is('.is-loading')) return;
    const wasSelected = tree.isMultiselect && itemHas(link, 'is-selected');
    node.removeClass('is-loading').removeAttr('aria-busy');
    tree.unloaded.delete(data);
    // A node that came into the folder before its children stays in it, unless it is one of them.
    const group = $(groupOf(link) ?? []);
    const ids = new Set(children?.map(({ id }) => id));
    const dropped = group
      .children()
      .filter((_index, item) => !ids.has(linkIn(item)?.id))
      .detach();
    tree.isDrawing = true;
    tree.addChildNodes({ children: children ?? [] }, node.parent());
    tree.isDrawing = false;
    renumber(tree, group.append(dropped)[0]);
    if (wasSelected) markBranch(link, true);
    tree.loading = tree.element.find('a.is-loading').length > 0;
    tree.accessNode(groupOf(link), link);
    tree.syncNode(link);
    whenOpen();
  });
}

function selectToggled(
  tree: Tree,
  link: HTMLElement,
  isOpening: boolean,
  event?: JQuery.TriggeredEvent,
): void {
  const hook = isOpening ? tree.settings.onExpand : tree.settings.onCollapse;
  // A click has asked `onBeforeSelect` already, and the toggle must not go over its answer.
  const wasAsked = event?.type === 'click' && !!tree.settings.onBeforeSelect;
  if (typeof hook === 'function')
    selectIfWanted(tree, link, hook, Boolean, (now, isAwaited) =>
      tree.selectNodeFinish(now, isAwaited, event),
    );
  else if (!togglesByIcon(tree) && !wasAsked) tree.selectNode(link, true);
}

export function toggleNode(
  this: Tree,
  target: Target,
  event?: JQuery.TriggeredEvent | null,
  options?: ToggleOptions,
): void {
  const link = linkFor(target);
  if (!link || !groupOf(link)) return;
  const isForced = isTrue(options?.isExpandNode) || isFalse(options?.isExpandNode);
  const isOpening = isForced ? isTrue(options?.isExpandNode) : !isOpen(link);
  const noSelect = isForced && options?.noSelect;
  const loads = isOpening && needsLoading(this, link);
  const whenOpen = (): void => {
    this.childrenCountInit(link.parentElement);
    if (!noSelect) this.initSelected();
  };
  // Children that have not come may never do so, and so the next press asks for them again.
  if (link.classList.contains('is-loading')) {
    if (loads) load(this, link, whenOpen);
    return;
  }
  if (isForced && isOpening) this.expandAll(ancestorsOf(this, link).flatMap((each) => groupOf(each) ?? []));
  if (!noSelect) selectToggled(this, link, isOpening, event ?? undefined);

  if (loads) load(this, link, whenOpen);
  else slide(this, link, isOpening);
  this.ask(isOpening ? 'expanded' : 'collapsed', { node: $(link), data: recordOf(link) ?? {} });
}

const folderLink = (group: Target, link: Target): HTMLElement | undefined =>
  linkFor(link) ?? linkIn(elementOf(group)?.parentElement);

export function accessNode(this: Tree, group: Target, target?: Target): void {
  const link = folderLink(group, target);
  if (link) slide(this, link, true);
}

export function openNode(this: Tree, group: Target, target?: Target): void {
  const link = folderLink(group, target);
  if (!link) return;
  const isAwaited = watchFocus();
  if (!needsLoading(this, link)) this.accessNode(group, link);
  else
    load(this, link, () => {
      this.selectNode(link, isAwaited() && !fieldInUse());
      this.initSelected();
    });
}

export function closeNode(this: Tree, group: Target, target?: Target): void {
  const link = folderLink(group, target);
  if (!link) return;
  if (!this.isMultiselect) {
    for (const inner of linksUnder(groupOf(link)))
      if (itemHas(inner, 'is-selected')) this.unSelectedNode(inner);
    link.classList.remove('is-selected');
  }
  slide(this, link, false);
}

function setAll(tree: Tree, given: Groups | undefined, isOpening: boolean): void {
  // A folder that has yet to be loaded stays closed: it would seem to be empty.
  const canOpen = (group: HTMLElement): boolean => {
    const link = linkIn(group.parentElement);
    return !isOpening || !link || !needsLoading(tree, link);
  };
  const groups = $([...(given ?? tree.element.find('ul[role="group"]').get().filter(canOpen))]);
  endSlides(tree, groups);
  for (const group of groups.toggleClass('is-open', isOpening).removeAttr('style')) {
    const link = linkIn(group.parentElement);
    if (link) showState(tree, link, isOpening, false);
    if (!isOpening) link?.classList.remove('is-selected');
  }
}
export function expandAll(this: Tree, groups?: Groups): void {
  setAll(this, groups, true);
}
export function collapseAll(this: Tree, groups?: Groups): void {
  setAll(this, groups, false);
}
