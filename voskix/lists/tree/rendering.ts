// Writes nodes as markup. All that comes from a record is escaped; only an icon after a label is markup, cleaned.
import { safeUrl } from '../../core/addresses';
import { cleanMarkup } from '../../core/cleanMarkup';
import { asText } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { folderIcon, iconName, isPaired } from './icons';
import type { Tree } from './Tree';
import { parseBool, type TreeBadge, type TreeNode } from './TreeNode';

/**
 * Matches anywhere in the type and in either case, so a longer class text such as "badge-info"
 * passes as a whole.
 */
const BADGE_TYPE = /info|good|error|alert|pending/i;
/**
 * One word, with or without "#", or one call such as "rgb(0, 0, 0)". Colons and semicolons fail,
 * so "red; top: 0" cannot add a second declaration to the style.
 */
const COLOUR = /^(?:#?\w+|\w+\([\w\s.,%/-]+\))$/;
const REFERENCE = /&#?[^\s&;]{2,10};/g;
const ICON_ONLY = { USE_PROFILES: { svg: true }, ADD_TAGS: ['use'], FORBID_TAGS: ['a', 'image', 'style'] };

/**
 * Leaves the attribute out for null and undefined alone: an empty text, 0 or false is still
 * written.
 */
const attribute = (name: string, value: unknown): string =>
  value === undefined || value === null ? '' : ` ${name}="${asText(value)}"`;

/** A text with its character references read. They are taken one by one, so that tags around them stay text. */
const decoded = (label: string): string =>
  label.replace(REFERENCE, (reference) =>
    reference.includes('<')
      ? reference
      : new DOMParser().parseFromString(`<p>${reference}`, 'text/html').body.textContent,
  );

/**
 * A label without "&" or "<" has nothing to decode or clean, which spares most plain labels the
 * parser. In the others "&lt;b&gt;" is read as "<b>" and then escaped, so it shows as those three
 * characters.
 */
export function labelHtml(given: unknown): string {
  if (!/[&<]/.test(String(given))) return asText(given);
  const label = decoded(String(given));
  // Text must come before the icon: a label that begins with its only svg does not match and is
  // shown as text. The match runs to the last closing svg tag, so whatever lies between two icons
  // is cleaned as markup too.
  const [, words, icon, rest] = /^(.+?)(<svg.*<\/svg>)(.*)$/s.exec(label) ?? [];
  return icon ? asText(words) + cleanMarkup(icon, ICON_ONLY) + asText(rest) : asText(label);
}

export function getBadgeHtml(badge?: TreeBadge | null): string {
  const label = String(badge?.text ?? '');
  if (!badge || parseBool(badge.remove) || !label) return '';
  const type = badge.type ?? '';
  const classes = `badge tree-badge${label.length === 1 ? ' round' : ''}${BADGE_TYPE.test(type) ? ` ${type}` : ''}`;
  // A type of "#" and six characters, such as "#ff0000", serves as the background when no
  // backColor is given. An empty backColor counts as given and leaves the badge without one.
  const colours = {
    'background-color': badge.backColor ?? /^#.{6}$/.exec(type)?.[0],
    color: badge.foreColor,
  };
  const style = Object.entries(colours)
    .filter(([, colour]) => colour && COLOUR.test(colour))
    .map(([name, colour]) => `${name}: ${colour} !important`)
    .join('; ');
  // The colours are applied by script: a strict content-security policy refuses styles in markup.
  const shown = /pending/i.test(type) ? '' : asText(label);
  return `<span class="${asText(classes)}"${attribute('data-style', style || null)}>${shown}</span>`;
}

/** Applies the styles that the markup of `getBadgeHtml` and `getNodeHtml` asks for. */
export function applyStyles(root: Element | null | undefined): void {
  // Looks below the root only, so a root that carries the attribute itself is left as it is.
  for (const element of root?.querySelectorAll<HTMLElement>('[data-style]') ?? []) {
    element.style.cssText = element.dataset.style ?? '';
    // Without this, a later call on the same nodes would overwrite styles that scripts have set
    // since.
    element.removeAttribute('data-style');
  }
}

export function getExpandTargetHtml(this: Tree, isOpen = false): string {
  const { useExpandTarget, expandIconOpen, expandIconClosed } = this.settings;
  if (!useExpandTarget) return '';
  return createIcon({
    icon: iconName(isOpen ? expandIconOpen : expandIconClosed),
    classes: 'icon-expand-target',
  });
}

export function getChildrenCountHtml(this: Tree, record?: TreeNode): string {
  if (!this.settings.showChildrenCount) return '';
  return `<span class="tree-children-count">${asText(record?.childrenCount)}</span>`;
}

/** The markup of each tree icon, which is the same for thousands of nodes. */
const treeIcons = new Map<string, string>();
function treeIconHtml(icon: string): string {
  // The direction of the page is part of the key, so an icon drawn for one direction is not reused
  // after a switch to the other.
  const key = `${document.dir} ${icon}`;
  const known = treeIcons.get(key) ?? createIcon({ icon: iconName(icon), classes: 'icon-tree' });
  treeIcons.set(key, known);
  return known;
}

export const alertIconHtml = (tree: Tree, icon = ''): string =>
  tree.settings.useStepUI && icon ? createIcon({ icon, classes: ['step-alert', `icon-${icon}`] }) : '';

/** The content of a link around its label's markup. */
export function partsHtml(tree: Tree, record: TreeNode, label: string, alertIcon = ''): string {
  const { icon, badge, hideCheckbox } = record;
  // An empty array of children still makes a folder; only a record without an array is a file.
  const [isFolder, isOpen] = [Array.isArray(record.children), !!record.open];
  // Where the settings hide checkboxes, a record gets its own back only with an explicit false;
  // undefined is not enough.
  const hasCheckbox = tree.isMultiselect && (!tree.settings.hideCheckboxes || hideCheckbox === false);
  return (
    treeIconHtml(isFolder ? folderIcon(tree.settings, icon, isOpen) : (icon ?? 'tree-node')) +
    (isFolder ? tree.getExpandTargetHtml(isOpen) : '') +
    (hasCheckbox ? '<span class="tree-checkbox"></span>' : '') +
    alertIcon +
    (typeof badge === 'object' ? tree.getBadgeHtml(badge) : '') +
    `<span class="tree-text">${label}</span>` +
    (isFolder ? tree.getChildrenCountHtml(record) : '')
  );
}

/**
 * The record's text holds the value of the chosen option, not its wording. The comparison is
 * strict, so the text "1" does not choose the value 1.
 */
function dropdownHtml({ data = [], text: chosen }: TreeNode, level: number): string {
  const options = data.map(
    (each) =>
      `<option value="${asText(each.value)}"${each.value === chosen ? ' selected' : ''}>${asText(each.text)}</option>`,
  );
  const shown = asText(data.find((each) => each.value === chosen)?.text);
  return (
    `<div class="treeDropdown" role="treeitem" aria-level="${level}" aria-selected="false">` +
    `<select class="dropdown" close-on-select="true" aria-label="${shown}">${options.join('')}</select>` +
    `<div class="dropdown-wrapper"><div class="dropdown"><span>${shown}</span></div>${createIcon('dropdown')}</div></div>`
  );
}

/**
 * Calls itself through listHtml for the content of a folder. Index and depth count from 0 and the
 * aria values from 1: the first child of a top node has depth 1 and index 0, and gets level 2 and
 * position 1.
 */
export function getNodeHtml(
  this: Tree,
  record: TreeNode,
  index = 0,
  depth = 0,
  inherited = false,
  setSize = 1,
): string {
  const { children, icon, badge, open } = record;
  const isFolder = Array.isArray(children);
  const isDisabled = inherited || parseBool(record.disabled);
  const isDropdown = record.type === 'dropdown';
  // Selection is written as a class on the item, while aria-selected starts as false. initSelected
  // relies on this: it skips links that already say true and marks the rest.
  const states = `${isFolder ? ' folder' : ''}${record.selected ? ' is-selected' : ''}`;
  const iconClass = icon && (!isFolder || isPaired(icon)) ? ` ${icon}` : '';
  const link =
    `<a role="treeitem" aria-selected="false" tabindex="-1" aria-level="${depth + 1}" aria-posinset="${index + 1}"` +
    ` aria-setsize="${setSize}"${attribute('id', record.id)} href="${record.href ? asText(safeUrl(record.href, '#')) : '#'}"` +
    ` class="hide-focus${isDisabled ? ' is-disabled' : ''}${asText(iconClass)}"` +
    (isFolder ? ` aria-expanded="${!!open}"` : '') +
    (isDisabled ? ' aria-disabled="true"' : '') +
    (isDropdown ? ' data-style="display: none"' : '') +
    attribute('data-alert-icon', record.alertIcon) +
    attribute('data-badge', badge && (typeof badge === 'string' ? badge : JSON.stringify(badge))) +
    `>${partsHtml(this, record, labelHtml(record.text), alertIconHtml(this, record.alertIcon))}</a>`;
  // An open folder that is disabled passes this on to its content. A closed one passes on only
  // what it inherited, so its children are drawn enabled unless a folder further up disables them.
  const group = isFolder
    ? `<ul class="folder${open ? ' is-open' : ''}" role="group">${listHtml(this, children, depth + 1, open ? isDisabled : inherited)}</ul>`
    : '';
  const classes = states && ` class="${states.trim()}${open ? ' is-open' : ''}"`;
  // The link and the group must be direct children of the item, since linkIn and groupOf look no
  // deeper.
  return `<li role="none"${classes}>${link}${isDropdown && record.data ? dropdownHtml(record, depth + 1) : ''}${group}</li>`;
}

export const listHtml = (tree: Tree, records: readonly TreeNode[], depth = 0, inherited = false): string =>
  records.map((record, index) => tree.getNodeHtml(record, index, depth, inherited, records.length)).join('');
