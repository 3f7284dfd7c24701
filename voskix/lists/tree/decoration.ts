// Makes nodes of the links that a page has written itself, and gives them back.
import $ from 'jquery';
import type { Target } from '../../core/elementOf';
import { parseSettings } from '../../core/settings';
import { iconClassIn } from './icons';
import { ancestorsOf, groupOf, linkFor, linksUnder, recordOf, setDisabled } from './nodes';
import { alertIconHtml, applyStyles, partsHtml } from './rendering';
import type { Tree } from './Tree';
import type { TreeNode } from './TreeNode';

const ADDED =
  '.icon-tree, .icon-expand-target, .step-alert, .tree-checkbox, .tree-badge, .tree-children-count';
const ROLES = 'role tabindex aria-selected aria-level aria-posinset aria-setsize aria-expanded aria-disabled';

/** Takes the label's own nodes out of a link, and empties it. */
function takeLabel(link: JQuery): JQuery {
  // The added parts go first: in a link without a .tree-text, whatever is left counts as the
  // label, and old icons would end up in it.
  link.children(ADDED).remove();
  const label = link.children('.tree-text');
  // Detaching keeps the listeners and data that jQuery holds for the label's nodes, which removing
  // would discard.
  const nodes = (label.length ? label : link).contents().detach() as JQuery;
  link.empty();
  return nodes;
}

export function decorateNode(
  this: Tree,
  target: Target,
  icon?: string | null,
  hideCheckbox?: boolean,
  record?: TreeNode,
): void {
  const link = linkFor(target);
  if (!link) return;
  const [anchor, group] = [$(link), $(groupOf(link) ?? [])];
  const item = anchor.parent().attr('role', 'none');
  const isOpen = group.hasClass('is-open');
  const siblings = item.parent().children();
  // A node without a list gets null for aria-expanded, and jQuery then removes the attribute.
  anchor.addClass('hide-focus').attr({
    role: 'treeitem',
    tabindex: -1,
    'aria-selected': 'false',
    'aria-level': ancestorsOf(this, link).length + 1,
    'aria-posinset': siblings.index(item) + 1,
    'aria-setsize': siblings.length,
    'aria-expanded': group.length ? String(isOpen) : null,
  });
  // An open folder passes its disabled state on to the links and lists inside it; a closed one
  // disables its own link alone.
  if (anchor.is('.is-disabled') || anchor.parentsUntil(this.element, 'ul.is-disabled').length)
    setDisabled(isOpen ? anchor.add(item.find('a, ul')) : anchor, true);
  if (group.length) item.addClass('folder').toggleClass('is-open', isOpen);
  group.attr('role', 'group');

  // An icon class on the link wins over the argument, and that over the record. The empty array
  // merely marks a folder, its nodes being in the markup already.
  const shown: TreeNode = {
    icon: iconClassIn(link.className) ?? icon ?? record?.icon,
    badge: parseSettings(link, 'data-badge'),
    children: group.length ? [] : null,
    open: isOpen,
    hideCheckbox,
  };
  const label = takeLabel(anchor);
  link.innerHTML = alertIconHtml(this, link.dataset.alertIcon) + partsHtml(this, shown, '');
  anchor.children('.tree-text').append(label);
  applyStyles(link);
}

export function decorateAll(tree: Tree): void {
  for (const link of tree.element.find('li > a'))
    tree.decorateNode(link, recordOf(link)?.icon, recordOf(link)?.hideCheckbox);
}

/** Takes from the page's links what decorating has added. What is open and selected stays. */
export function undecorateAll(tree: Tree): void {
  for (const link of linksUnder(tree.element[0])) {
    const anchor = $(link).removeAttr(ROLES).removeClass('hide-focus is-loading');
    // The label goes back without its wrapper: an icon and a .tree-text holding "Docs" become a
    // link with the bare text "Docs".
    anchor.append(takeLabel(anchor));
  }
  tree.element.find('li, li > ul').removeAttr('role').removeClass('is-active is-partial');
}
