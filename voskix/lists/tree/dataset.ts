// Draws the dataset, and keeps it in step with the markup. The tree works on copies: the caller's records stay as they are.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { elementOf, type Target } from '../../core/elementOf';
import { hasNoFocus } from '../../core/focus';
import { Heirs } from '../../core/Heirs';
import { parseSettings } from '../../core/settings';
import { iconClassIn } from './icons';
import {
  groupOf,
  isDisabled,
  linkFor,
  linkIn,
  linksOf,
  nodeOf,
  parentOf,
  recordOf,
  replaceLink,
} from './nodes';
import { applyStyles, listHtml } from './rendering';
import type { Tree } from './Tree';
import { arranged, findRecord, hasKeyInData, type TreeNode } from './TreeNode';

const AUTOMATED_PARTS = {
  'tree-link-text': '.tree-text',
  'tree-icon': '.icon-tree',
  'tree-icon-expand-target': '.icon-expand-target',
  'tree-checkbox': '.tree-checkbox',
};

export function loadData(this: Tree, dataset?: TreeNode[] | null): -1 | undefined {
  const [root] = this.element;
  if (!dataset || !root) return -1;
  // What the tree has synchronised itself stands right already, whatever parents its records once named.
  const records = dataset === this.synchronised ? dataset : withStates(this, this.arrangeDataset(dataset));
  const hadFocus = this.element.has(':focus').length > 0;
  const { current } = this;
  clearList(root);
  this.isFromMarkup = false;
  this.loading = this.isDrawing = true;
  root.innerHTML = listHtml(this, records);
  adopt(this, root, linksOf(root), records);
  this.loading = this.isDrawing = false;
  finishLoading(this);
  if (hadFocus) returnFocus(this, current);
  return undefined;
}

/** Focuses the node that has come for the one that had the focus, or the tree where its record has gone. */
export function returnFocus({ element }: Tree, former: HTMLElement | undefined): void {
  linkFor(former)?.focus({ preventScroll: true });
  if (hasNoFocus()) element[0]?.focus({ preventScroll: true });
}

const withChildren = (records: readonly TreeNode[]): TreeNode[] =>
  records.flatMap((record) => [record, ...withChildren(record.children ?? [])]);

/** What new records have from those before them: that their node stays open or selected, and the link that it had. */
const inherited = new WeakMap<TreeNode, TreeNode>();

/** New records, with what the user has opened and selected in those before them. What they say themselves holds. */
function withStates(tree: Tree, records: TreeNode[]): TreeNode[] {
  const [old, fresh] = [tree.synchronised ?? [], records].map(withChildren) as [TreeNode[], TreeNode[]];
  const heirs = new Heirs(old, fresh, { marks: ['children', 'open', 'selected', 'node'] });
  const isChosen = fresh.some(({ selected }) => selected);
  const states = new Map<TreeNode, TreeNode>();
  for (const record of old) {
    const { open, selected, children, node } = record;
    // Where several can be selected, a folder follows its content.
    const isSettled = isChosen || (tree.isMultiselect && Boolean(children?.length));
    const isTicked = selected && !isSettled;
    const isKept = selected || (tree.current && node?.[0] === tree.current);
    const heir = open || isKept ? heirs.of(record) : undefined;
    if (!heir) continue;
    states.set(heir, { ...(open && { open }), ...(isTicked && { selected }), ...(isKept && { node }) });
  }
  const copied = (some: readonly TreeNode[]): TreeNode[] =>
    some.map((record) => {
      const state = states.get(record);
      const copy = { ...state, ...record };
      if (state) inherited.set(copy, state);
      if (record.children) copy.children = copied(record.children);
      if (tree.unloaded.has(record)) tree.unloaded.add(copy);
      return copy;
    });
  return states.size ? copied(records) : records;
}

export function finishLoading(tree: Tree): void {
  tree.syncDataset();
  tree.initSelected();
  tree.focusFirst();
  tree.attachMenu(tree.settings.menuId);
  tree.createSortable();
  tree.childrenCountInit();
}

/** Empties a list, and ends the controls of its nodes. */
export function clearList(list: HTMLElement): void {
  for (const select of list.querySelectorAll('select')) controlOf(select, 'dropdown')?.destroy();
  $(list).empty();
}

/** Joins links that were just drawn inside `root` with their records, at every depth, and selects as these ask. */
export function adopt(
  tree: Tree,
  root: HTMLElement,
  links: readonly HTMLElement[],
  records: readonly TreeNode[],
): void {
  const selected: [HTMLElement, TreeNode][] = [];
  const join = (some: readonly HTMLElement[], theirs: readonly TreeNode[]): void => {
    for (const [index, link] of some.entries()) {
      const record = theirs[index];
      if (!record) continue;
      const own = store(tree, link, { ...record });
      const [former] = inherited.get(record)?.node ?? [];
      if (former) replaceLink(former, link);
      if (record.children?.length === 0 || tree.unloaded.has(record)) tree.unloaded.add(own);
      if (record.selected) selected.push([link, record]);
      if (record.attributes) tree.addAutomationAttributes(link, record);
      if (record.type === 'dropdown') startDropdown(tree, link);
      if (record.children) join(linksOf(groupOf(link)), record.children);
    }
  };
  applyStyles(root);
  join(links, records);
  for (const [link, record] of selected) {
    tree.isSilent = Boolean(inherited.get(record)?.selected);
    tree.selectNode(link, record.focus);
  }
  tree.isSilent = false;
}

function store(tree: Tree, link: HTMLElement, record: TreeNode): TreeNode {
  record.node = nodeOf(link);
  Object.assign($.data(link), { treeApi: tree, jsonData: record });
  return record;
}

export function startDropdown(tree: Tree, link: HTMLElement): void {
  const select = $(link).siblings('.treeDropdown').children('select');
  const dropdown = tree.childControl(select, 'dropdown');
  if (isDisabled(link)) dropdown?.disable();
  else tree.listen(select, 'selected', () => tree.updateNode({ node: $(link), text: String(select.val()) }));
}

export function arrangeDataset(this: Tree, dataset: TreeNode[]): TreeNode[] {
  if (!hasKeyInData('parent', dataset)) return dataset;
  this.settings.dataset = arranged(dataset);
  return this.settings.dataset;
}

export function addAutomationAttributes(this: Tree, target: Target, { attributes }: TreeNode): void {
  const link = $(linkFor(target) ?? []);
  addAttributes(link, this, attributes, 'tree-link');
  for (const [suffix, part] of Object.entries(AUTOMATED_PARTS))
    addAttributes(link.children(part), this, attributes, suffix);
}

function setFlag(record: TreeNode, name: 'open' | 'selected' | 'disabled', isOn: boolean): void {
  if (isOn) record[name] = true;
  else if (name in record) delete record[name];
}

/** Brings the record of a node, and with `isDeep` those below it, up to date with the markup. */
export function syncNode(this: Tree, target: Target, isDeep = true): TreeNode | undefined {
  const link = linkFor(target);
  if (!link) return undefined;
  const record = recordOf(link) ?? store(this, link, {});
  const [label, group] = [link.querySelector('.tree-text'), groupOf(link)];
  if (link.hasAttribute('data-automation-attributes') && !record.attributes) {
    record.attributes = (parseSettings(link, 'data-automation-attributes') as TreeNode).attributes;
    this.addAutomationAttributes(link, record);
  }
  record.id = link.id || undefined;
  // A label with an icon keeps its text as it was given, or drawing it again would lose the icon.
  if (!label?.firstElementChild || !record.text) record.text = label?.textContent.trim() ?? '';
  record.href = link.getAttribute('href') ?? undefined;
  // Read as texts: a class list is one more object for each of thousands of elements.
  const [itemClasses, linkClasses] = [link.parentElement?.className ?? '', link.className];
  setFlag(record, 'open', /(?:^|\s)is-open(?!\S)/.test(itemClasses));
  setFlag(record, 'selected', /(?:^|\s)is-selected(?!\S)/.test(itemClasses));
  setFlag(record, 'disabled', /(?:^|\s)is-disabled(?!\S)/.test(linkClasses));
  const icon = iconClassIn(linkClasses);
  if (icon) record.icon = icon;
  if (group) record.children = isDeep ? syncList(this, group) : recordsIn(this, group);
  else if ('children' in record) delete record.children;
  return record;
}

const syncList = (tree: Tree, list: HTMLElement | undefined): TreeNode[] =>
  linksOf(list).flatMap((link) => tree.syncNode(link) ?? []);

/** The records of a list's own nodes. Only those that have none yet are read. */
const recordsIn = (tree: Tree, list: HTMLElement | undefined): TreeNode[] =>
  linksOf(list).flatMap((link) => recordOf(link) ?? tree.syncNode(link) ?? []);

function setDataset(tree: Tree, records: TreeNode[]): void {
  tree.settings.dataset = tree.synchronised = records;
}
/** Says on the root whether folders have signs that open them. Asked by the style sheet, that would cost at each click. */
function markSigns(tree: Tree): void {
  tree.setClass(tree.element, 'has-signs', Boolean(tree.element[0]?.querySelector('.icon-expand-target')));
}
export function syncDataset(this: Tree): void {
  setDataset(this, syncList(this, this.element[0]));
  markSigns(this);
  this.changes.restart();
}

/** Brings the dataset up to date by what has changed in the markup: reading all of it would cost more than a click. */
export function syncChanges(tree: Tree): void {
  const { changed, arrived, isTopChanged } = tree.changes.take();
  for (const item of arrived) tree.syncNode(item);
  for (const item of changed) if (!arrived.has(item)) tree.syncNode(item, false);
  if (isTopChanged || tree.settings.dataset !== tree.synchronised)
    setDataset(tree, recordsIn(tree, tree.element[0]));
  if (arrived.size) markSigns(tree);
}

/** Enters a new node into the dataset, without reading the whole tree again. */
export function syncAdded(tree: Tree, link: HTMLElement): void {
  tree.syncNode(link);
  const records = recordsIn(tree, link.parentElement?.parentElement ?? undefined);
  const parent = parentOf(tree, link);
  if (parent) Object.assign(recordOf(parent) ?? {}, { children: records });
  else setDataset(tree, records);
  markSigns(tree);
}

export function findById(this: Tree, id: string | undefined, list = this.settings.dataset): TreeNode | null {
  return findRecord(id, list ?? []);
}

/** Puts a record into the dataset alone: first, last, or before the node of an item. False for an unknown parent. */
export function addToDataset(this: Tree, record: TreeNode, location: Target | string = 'bottom'): boolean {
  const parent =
    typeof record.parent === 'string' && record.parent ? this.findById(record.parent) : undefined;
  const item = typeof location === 'string' ? undefined : elementOf(location);
  const before = item?.localName === 'li' ? linkIn(item) : undefined;
  this.settings.dataset ??= [];
  // The next click finds that the markup has no such node.
  this.changes.add(before ?? parent?.node?.[0]);
  this.changes.add(this.element[0]);
  if (before) {
    const folder = parentOf(this, before);
    const siblings = (folder && recordOf(folder)?.children) || this.settings.dataset;
    siblings.splice(Math.max(0, siblings.indexOf(recordOf(before) ?? {})), 0, record);
  } else if (parent) {
    parent.children ??= [];
    parent.children[location === 'bottom' ? 'push' : 'unshift'](record);
  } else if (parent === undefined && (location === 'bottom' || location === 'top'))
    this.settings.dataset[location === 'bottom' ? 'push' : 'unshift'](record);
  return parent !== null;
}
