// The focus and the keyboard. One row is the list's tab stop.
import $ from 'jquery';
import { controlAt } from '../../core/controlAt';
import type { ListView } from './ListView';
import { selectByUser } from './selection';

export const ROW = 'li[aria-posinset], tr[aria-posinset]';
/** The link that stands for its row in a list without selection. */
export function soleAnchor(list: ListView, row: JQuery): HTMLElement | undefined {
  const anchors = row.find('a');
  return !list.isSelectable && anchors.length === 1 ? anchors[0] : undefined;
}

const isUsable = (row: HTMLElement): boolean =>
  !row.matches('.is-disabled, .hidden') && $(row).css('display') !== 'none';

function selectOnFocus(list: ListView, row: JQuery): void {
  if (list.settings.selectOnFocus && !list.isMultiple && !row.hasClass('is-selected')) list.select(row);
}

/** Moves the focus to a row and leaves the selection alone. */
export function focusQuietly(list: ListView, row: JQuery): void {
  list.setTabStop(row);
  list.isFocusing = true;
  (soleAnchor(list, row) ?? row[0])?.focus();
  list.isFocusing = false;
}

export function focus(this: ListView, target: JQuery | HTMLElement | undefined): void {
  const [row] = $(target ?? []);
  if (!row || !isUsable(row)) return;
  focusQuietly(this, $(row));
  selectOnFocus(this, $(row));
}

function handleKey(list: ListView, event: JQuery.KeyDownEvent, row: JQuery): boolean {
  const { key, metaKey, ctrlKey, shiftKey, target } = event;
  const isOnRow = row.is(target);
  const isOnLink = $(target).is('a');
  const rows = list.rows.get();
  const at = list.rows.index(row);
  const moveTo = (candidates: HTMLElement[]): true => {
    list.focus(candidates.find(isUsable));
    return true;
  };

  if (controlAt(event.currentTarget, target).is(':not(button, :button, :checkbox, :radio)')) return false;
  if (key === 'Home' || (key === 'ArrowUp' && metaKey)) return moveTo(rows);
  if (key === 'End' || (key === 'ArrowDown' && metaKey)) return moveTo(rows.reverse());
  if (isOnRow || isOnLink || shiftKey) {
    if (key === 'ArrowUp') return moveTo(rows.slice(0, at).reverse());
    if (key === 'ArrowDown') return moveTo(rows.slice(at + 1));
  }
  if (key.toLowerCase() === 'a' && (ctrlKey || metaKey) && list.isMultiple) list.toggleAll();
  else if (!isOnRow || row.hasClass('is-disabled')) return false;
  else if (key === ' ') selectByUser(list, row, shiftKey);
  else if (key === 'Enter' && list.settings.selectable === 'mixed') list.toggleItemActivation(row);
  else return false;
  return true;
}

export function bindKeys(list: ListView): void {
  list.on('keydown', ROW, (event) => {
    if (!list.isDisabled && handleKey(list, event, $(event.currentTarget))) event.preventDefault();
  });
  // The focus that a press brings selects nothing: the click that follows does. A field's plus brings it at "mousedown".
  list.on('pointerdown mousedown', ROW, () => {
    list.isFocusing = true;
    list.after(0, () => Object.assign(list, { isFocusing: false }));
  });
  let isTabbing = false;
  list.listen(document, 'keydown', ({ key }: JQuery.KeyDownEvent) => {
    isTabbing = key === 'Tab';
    list.after(0, () => {
      isTabbing = false;
    });
  });
  let focused: HTMLElement | undefined;
  list.on('focusin', ROW, ({ target, currentTarget }) => {
    const row = $(currentTarget);
    // Without the Tab key, it is the window or a dialog that gives the focus back: nobody chooses anything by that.
    const comesBack = currentTarget === focused && !isTabbing;
    focused = currentTarget;
    if (comesBack || list.isFocusing || list.isDisabled || $(target).closest('.icon-favorite').length) return;
    if (row.hasClass('is-disabled')) list.focus(row.nextAll().get().find(isUsable));
    else selectOnFocus(list, row);
  });
}
