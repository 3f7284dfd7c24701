// Changes a node that is drawn.
import $ from 'jquery';
import { iconClassIn, setTreeIcon, treeIconOf } from './icons';
import { ancestorsOf, groupOf, isOpen, linkFor, linkWithId, recordOf, setDisabled } from './nodes';
import { applyStyles, labelHtml } from './rendering';
import type { Tree } from './Tree';
import { isFalse, isTrue, parseBool, type TreeBadge, type TreeNode } from './TreeNode';

/** Draws a badge anew. What the change does not name stays as it was. */
function updateBadge(tree: Tree, link: HTMLElement, record: TreeNode, change: TreeBadge): void {
  const anchor = $(link);
  const shown = anchor.children('.tree-badge');
  // Where the record holds no badge object, text and type are taken from the drawn badge: a class
  // of "tree-badge info" gives the type "info". With no badge drawn, the text is empty and the
  // type undefined.
  const old =
    typeof record.badge === 'object'
      ? record.badge
      : { text: shown.text(), type: shown[0]?.className.match(/info|good|error|alert|pending/)?.[0] };
  // A key that the change holds with the value undefined still replaces the old value.
  const badge = { ...old, ...change };
  shown.remove();
  if (parseBool(change.remove)) delete record.badge;
  else record.badge = badge;
  anchor.attr('data-badge', record.badge ? JSON.stringify(badge) : null);
  anchor.children('.tree-text').before(tree.getBadgeHtml(badge));
  applyStyles(link);
}

function updateIcon(tree: Tree, link: HTMLElement, record: TreeNode, icon: string | null): void {
  // The class would bring the old icon back into the record.
  $(link).removeClass(iconClassIn(link.className) ?? '');
  if (icon) record.icon = icon;
  else delete record.icon;
  // Without an icon of its own, a node that has no group gets the plain node icon, and a folder
  // the one for its open or closed state.
  if (icon || !groupOf(link)) setTreeIcon(treeIconOf(link), icon ?? 'icon-tree-node');
  else tree.setFolderIcon(link, isOpen(link), null, tree.settings.expandPlusminusRotate);
}

function updateEnablement(tree: Tree, link: HTMLElement, { disabled, enabled }: TreeNode): void {
  // The search starts at the list item, so an open folder takes itself and all links and lists
  // below it along; a closed one changes alone.
  const parts = isOpen(link) ? $(link).parent().find('a, ul') : $(link);
  // Disabling wins when a change asks for both. Enabling is passed over while a disabled list lies
  // between the node and the tree's element.
  if (isTrue(disabled) || isFalse(enabled)) setDisabled(parts, true);
  else if (
    (isTrue(enabled) || isFalse(disabled)) &&
    !$(link).parentsUntil(tree.element, 'ul.is-disabled').length
  )
    setDisabled(parts, false);
}

export function updateNode(this: Tree, given: TreeNode): void {
  // A copy, since a caller may hand in the very record that is brought up to date below.
  const change = { ...given };
  // A node given directly goes before one found by its id. Without a link or a record for it,
  // nothing is changed.
  const link = linkFor(change.node ?? this.findById(change.id)?.node);
  const record = link && recordOf(link);
  if (!link || !record) return;
  const { badge, text, icon, children, childrenCount } = change;
  if (badge && typeof badge === 'object') updateBadge(this, link, record, badge);
  // An empty text is written, while null or undefined leaves the label alone.
  if (text !== undefined && text !== null) {
    record.text = text;
    $(link).children('.tree-text').html(labelHtml(text));
  }
  // A list with entries goes to `addChildNodes`; an empty list or null removes the children, and
  // undefined leaves them as they are.
  if (children?.length) this.addChildNodes(change, link);
  else if (children !== undefined) this.removeChildren(change, link);
  // A choice of "None" gives empty texts.
  if (icon !== undefined) updateIcon(this, link, record, icon || null);
  // Comes after the children, so that the search below an open folder meets its list as it now is.
  updateEnablement(this, link, change);

  // The recount starts at the last of the ancestors, or at the node itself where it has none,
  // since a change in children can alter the counts above it.
  if (children !== undefined) this.childrenCountInit((ancestorsOf(this, link).at(-1) ?? link).parentElement);
  // Follows the recount, so that a count given together with children has the last word.
  if (childrenCount !== undefined) {
    record.childrenCount = childrenCount;
    this.updateChildrenCount(link, childrenCount);
  }
  if (this.isMultiselect) this.setNodeStatus(link);
  this.syncDataset();
  this.focusFirst();
  this.createSortable();
}

export function restoreEnablementState(this: Tree): void {
  const states = this.settings.originalEnablementState;
  if (!Array.isArray(states)) return;
  // Any state but "disabled" enables the node. An id without a link gives an empty set, and nodes
  // that are not listed keep their state.
  for (const { nodeId, state } of states)
    setDisabled($(linkWithId(this, nodeId) ?? []), state === 'disabled');
  this.focusFirst();
}
