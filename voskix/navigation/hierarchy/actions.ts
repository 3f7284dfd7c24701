// The popup menu of a leaf's actions button.
import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { attributeValues } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import { createIconElement } from '../../core/icons';
import { isClipped } from '../../overlays/places';
import type { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import '../../overlays/popupmenu/PopupMenu';
import type { Hierarchy } from './Hierarchy';
import type { Selection } from './presses';
import { recordOf } from './records';
import type { LeafAction, LeafRecord } from './settings';

const MENU_SUFFIX = '-hierarchy-popupmenu';

/**
 * Undefined when the leaf has no actions button or its menu has not been started, so callers use
 * optional calls.
 */
const menuOf = (leaf: JQuery): PopupMenu | undefined => controlOf(leaf.find('.btn-actions'), 'popupmenu');
/**
 * Submenus carry the class `popupmenu` as well; the first match is the outer list.
 */
const listOf = (leaf: JQuery): JQuery => leaf.find('.popupmenu').first();

/**
 * Leaves whose template draws no actions button are passed over. The menu is not attached to the
 * body, so its list remains inside the leaf, where `listOf` looks for it.
 */
export function startMenu(self: Hierarchy, record: LeafRecord): void {
  const button = self.leafOf(record.id).find('.btn-actions');
  if (!button.length) return;
  self.childControl(button, 'hideFocus');
  const attributes = self.getAutomationAttributes(record, MENU_SUFFIX);
  const menu = self.childControl(button, 'popupmenu', { attachToBody: false, attributes });
  // A chart scrolls, and would cut the menu off at its edge.
  if (menu && isClipped(menu.wrapper)) menu.wrapper.css('position', 'fixed');
}

export function closePopupMenu(leaf: JQuery): void {
  menuOf(leaf)?.close();
}

/**
 * Returns markup, not elements, so whatever a later press needs has to be in attributes; the
 * action's data is therefore stored as JSON. Labels are set as text, which escapes them. A record
 * without actions gives an empty string.
 */
export function getActionMenuItems(this: Hierarchy, record: LeafRecord): string {
  const attributes = this.getAutomationAttributes(record, MENU_SUFFIX);
  /** The items of a submenu stand for their parent's action. */
  const item = ({ url, data, disabled = false }: LeafAction, text: string, path: string): JQuery =>
    $('<li>')
      .attr('data-disabled', String(disabled))
      .toggleClass('is-disabled', disabled)
      .append(
        $('<a>')
          .attr({ ...attributeValues(this, attributes, `option-${path}`), href: safeUrl(url, '#') || '#' })
          .attr('data-action-reference', JSON.stringify(data) ?? null)
          .text(text),
      );

  const items = (record.menu?.actions ?? []).map((action, index) => {
    if ((action.data as { type?: unknown } | null | undefined)?.type === 'separator')
      return $('<li class="separator">');
    const own = item(action, action.value ?? '', `${index}`);
    if (!action.menu) return own;
    // Just the label comes from the submenu's entry; url, data and disabled state are the
    // parent's. The first entry under the second action gets the path "1-0".
    const below = action.menu.map(({ value }, at) => item(action, value, `${index}-${at}`));
    own.children('a').append(createIconElement({ icon: 'dropdown', classes: 'arrow icon-dropdown' }));
    return own
      .addClass('submenu')
      .append($('<div class="wrapper">').append($('<ul class="popupmenu">').append(below)));
  });
  return $('<ul>').append(items).html();
}

/**
 * Fills the leaf's list from scratch: details first, then actions. `updateActions` counts on that
 * order when it spares the first item. A record without a menu leaves the list untouched.
 */
export function buildActionsMenu(this: Hierarchy, record: LeafRecord, target: JQuery | HTMLElement): void {
  if (!record.menu) return;
  const { details } = record.menu;
  const list = listOf($(target)).empty();
  const cell = (text: string): JQuery => $('<div class="dt-fields-cell">').text(text);
  const rows = details?.map(({ key, value }) =>
    $('<div class="dt-fields-row">').append(cell(key), cell(value)),
  );
  list.toggleClass('has-detail-fields', !!rows);
  if (rows) list.append($('<li class="heading">').append($('<div class="detail-fields">').append(rows)));
  list.append(this.getActionMenuItems(record));
  // Comes last, since the running menu has to take in items that were added as plain markup.
  menuOf($(target))?.markupItems();
}

/** Shows actions that were loaded after the button was pressed. */
export function updateActions(
  this: Hierarchy,
  { targetInfo }: Selection,
  actions: readonly LeafAction[],
): void {
  const leaf = $(targetInfo?.target ?? []).closest('.leaf');
  const [record, list, menu] = [recordOf(leaf), listOf(leaf), menuOf(leaf)];
  // The first item holds the details. Without details it is one of the old actions.
  list.children(':not(:first-child), [data-disabled], .separator').remove();
  // Replaces the actions but keeps the details in the record, so a later `buildActionsMenu` shows
  // the loaded actions too.
  record.menu = Object.assign(record.menu ?? {}, { actions });
  list.append(this.getActionMenuItems(record));
  if (!menu) return;
  // The new items are prepared before the menu opens. Without a running menu the list is still
  // updated, but nothing opens.
  menu.markupItems();
  menu.keydownThenClick = true;
  menu.open();
}
