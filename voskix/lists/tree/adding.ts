// Adds nodes to a tree that is drawn, and turns files into folders and back.
import $ from 'jquery';
import type { Target } from '../../core/elementOf';
import { parseSettings } from '../../core/settings';
import { adopt, clearList, syncAdded } from './dataset';
import { iconClassIn, setTreeIcon, treeIconOf } from './icons';
import {
  ancestorsOf,
  groupOf,
  itemHas,
  linkFor,
  linkIn,
  linksOf,
  linkWithId,
  nodeOf,
  recordOf,
  renumber,
} from './nodes';
import { listHtml } from './rendering';
import type { Tree } from './Tree';
import type { TreeNode } from './TreeNode';

/**
 * "before" and "after" put a node beside the target's item; "top" and "bottom" put it inside a
 * list.
 */
export type Position = 'top' | 'bottom' | 'before' | 'after';
/** What a file remembers while it is a folder. */
export interface OldData {
  /**
   * The name of the icon shown before the change, read with `getIconName`.
   */
  icon?: string;
  iconClass?: string;
  type: 'file';
}

const GROUP = '<ul class="folder" role="group">';

/** The element that a location names, if it names one. */
function targetOf(tree: Tree, location: Target | string): JQuery {
  if (typeof location !== 'string') return $(linkFor(location) ?? []);
  // These words name a place in the whole tree, not an element, so the empty result sends `place`
  // to its last branch. A node whose id is "top" can be reached as "#top".
  if (/^(?:top|bottom|before|after)$/.test(location)) return $();
  return tree.element
    .find(/^[.#]/.test(location) ? location : `[id="${$.escapeSelector(location)}"]`)
    .first();
}

function place(tree: Tree, item: JQuery, location: Target | string, position?: Position): void {
  const target = targetOf(tree, location);
  // Searching within the tree drops an item that belongs to another tree or lies around this one.
  // Without an item, "before" and "after" fall through to the later branches, which append unless
  // told "top".
  const beside = tree.element.find(target.closest('li'));
  if (beside.length && (position === 'before' || position === 'after')) beside[position](item);
  else if (target.is('ul, ol')) target[position === 'top' ? 'prepend' : 'append'](item);
  else if (beside.length) $(groupFor(tree, beside) ?? [])[position === 'top' ? 'prepend' : 'append'](item);
  else tree.element[location === 'top' ? 'prepend' : 'append'](item);
}

/** The group of a node, which becomes a folder if it is none. */
function groupFor(tree: Tree, node: Target): HTMLElement | undefined {
  const link = linkFor(node);
  // The conversion appends an empty group, which the second lookup then finds.
  if (!groupOf(link)) tree.convertFileToFolder(link);
  return groupOf(link);
}

function parentLinkOf(tree: Tree, { parent }: TreeNode): HTMLElement | undefined {
  // A string is looked up as an id; a link or item is resolved directly. When nothing is found,
  // `addNode` goes by its location instead.
  if (typeof parent !== 'string') return linkFor(parent);
  return parent ? linkWithId(tree, parent) : undefined;
}

/** Draws a record, lets `put` give it its place, and joins it to the tree. */
function insert(tree: Tree, record: TreeNode, put: (item: JQuery) => void): JQuery {
  record.href ??= '#';
  const badge =
    typeof record.badge === 'string'
      ? parseSettings($('<a>').attr('data-options', record.badge))
      : record.badge;
  // A badge given as text is parsed into this copy, so the caller's record keeps its text. The
  // default `href` and the `node` link are written to the caller's record itself.
  const drawn = { ...record, ...(badge && { badge }) };
  const item = $(tree.getNodeHtml(drawn));
  // The item must be in its list before the steps below, which number its siblings and look up its
  // ancestors.
  put(item);
  const [element, link] = [item[0], linkIn(item[0])];
  if (!element || !link) return item;
  renumber(tree, element.parentElement ?? undefined);
  renumber(tree, groupOf(link), true);
  adopt(tree, element, [link], [drawn]);
  record.node = nodeOf(link);
  syncAdded(tree, link);
  // Skipped while records are drawn, because the folders are marked together afterwards.
  if (tree.isMultiselect && !tree.isDrawing) tree.setNodeStatus(link);
  tree.childrenCountInit((ancestorsOf(tree, link).at(-1) ?? link).parentElement);
  // Also true when there is no current link yet, as with the first node of an empty tree.
  if (!tree.current?.isConnected) tree.focusFirst();
  tree.createSortable();
  return item;
}

export function addNode(
  this: Tree,
  record: TreeNode,
  location: Target | string = 'bottom',
  position?: Position,
): JQuery {
  const parent = parentLinkOf(this, record);
  // A parent that is found wins over `location` and `position`; from then on only a location of
  // "top" still matters.
  if (!parent) return insert(this, record, (item) => place(this, item, location, position));
  // A new child takes over the selection only from a parent named by id, and `??=` keeps an
  // explicit `selected: false`.
  const inherits = typeof record.parent === 'string' && !record.disabled && itemHas(parent, 'is-selected');
  if (inherits) record.selected ??= true;
  return this.addAsChild(record, parent.parentElement, location === 'top' ? 'top' : 'bottom');
}

export function addAsChild(this: Tree, record: TreeNode, item: Target, position?: Position): JQuery {
  const group = $(groupFor(this, item) ?? []);
  // Here `open` acts on the group that receives the node, before the node is in it.
  if (record.open) this.expandAll(group);
  return insert(this, record, (child) => group[position === 'top' ? 'prepend' : 'append'](child));
}

export function addChildNodes(this: Tree, record: TreeNode, item: Target): void {
  const link = linkFor(item);
  if (!link) return;
  // Missing or null children remove the present ones, while an empty array goes on below and
  // leaves an empty folder.
  if (!record.children) {
    this.removeChildren(record, item);
    return;
  }
  // Must be read before `groupFor`, which creates the missing group.
  const isNew = !groupOf(link);
  const group = groupFor(this, link);
  if (!group) return;
  clearList(group);
  // The level passed on is one more than the number of ancestors: 1 for the children of a top
  // node, 2 one step deeper.
  group.innerHTML = listHtml(this, record.children, ancestorsOf(this, link).length + 1);
  if (isNew && record.open) this.expandAll([group]);
  adopt(this, group, linksOf(group), record.children);
  this.syncNode(link);
  if (!this.current?.isConnected) this.focusFirst();
  this.createSortable();
}

/** Takes a folder's children away. With a source it stays a folder, which loads them again when it is next opened. */
export function removeChildren(this: Tree, record: TreeNode, item: Target): void {
  const link = linkFor(item);
  const group = groupOf(link);
  if (!group) return;
  this.collapseAll([group]);
  clearList(group);
  // The folder stays only if there is a source and the record has `children`, even an empty array.
  // A call from `addChildNodes` comes without them, so it always ends with a file.
  if (!this.settings.source || !record.children) this.convertFolderToFile(link);
  this.syncNode(link);
}

export function convertFileToFolder(this: Tree, target: Target): void {
  const link = linkFor(target);
  if (!link || groupOf(link)) return;
  const [anchor, icon, iconClass] = [$(link), treeIconOf(link), iconClassIn(link.className)];
  // Saved before the icon class is removed and the folder icon set, so that `convertFolderToFile`
  // can put both back.
  anchor.data('oldData', { icon: icon.getIconName(), iconClass, type: 'file' } satisfies OldData);
  if (iconClass && !this.settings.useExpandTarget) anchor.removeClass(iconClass);
  anchor.attr('aria-expanded', 'false').append(this.getChildrenCountHtml());
  anchor.parent().addClass('folder').removeClass('is-open').append(GROUP);
  icon.after(this.getExpandTargetHtml(false));
  this.setFolderIcon(link, false);
}

export function convertFolderToFile(this: Tree, target: Target): void {
  const link = linkFor(target);
  if (!link) return;
  const anchor = $(link);
  // Read before the class is removed. A node that was no folder is still cleared of leftover
  // groups and counts, but keeps its icon and record.
  const wasFolder = itemHas(link, 'folder');
  anchor.parent().removeClass('folder is-open is-partial').children('ul').remove();
  anchor.removeAttr('aria-expanded').children('.icon-expand-target, .tree-children-count').remove();
  if (!wasFolder) return;
  const old: OldData | undefined = anchor.data('oldData');
  // A node that was never converted from a file has no remembered icon and gets "tree-node".
  setTreeIcon(treeIconOf(link), old?.icon ?? 'tree-node');
  anchor.addClass(old?.iconClass ?? '').removeData('oldData');
  // The key is deleted, not emptied, because an empty `children` array would still describe a
  // folder.
  delete recordOf(link)?.children;
}
