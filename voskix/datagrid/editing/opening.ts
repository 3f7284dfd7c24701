// Turning a cell into its editor.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { MESSAGE_CLOSERS } from '../../overlays/messageClosers';
import { type Column, fieldValue, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { formatters } from '../formatters';
import { destroyControlsIn } from '../panes';
import { columnIndexOf, drawnRowOf, rowShowing } from '../rows/nodes';
import { type Edit, type EditorClass, isToggle, keyOf, wrapperOf } from './Edit';

/** What editors open outside their cell, and what closes a message that has come meanwhile. */
const POPUPS = `.popover, .popupmenu, .popupmenu-wrapper, .dropdown-list, .modal-wrapper, .modal, .overlay, [role="dialog"], ${MESSAGE_CLOSERS}`;

/** Whether an element lies in what has opened over the grid, and not just in a dialog around it. */
export const isInPopup = (grid: Datagrid, target: Element): boolean =>
  $(target).closest(POPUPS).not(grid.element.parents()).length > 0;

/** The formatters whose text is the value. The others, also a page's own, put something around it, or in its place. */
const SHOWS_VALUE = new Set<unknown>([
  formatters.Text,
  formatters.Readonly,
  formatters.Input,
  formatters.Lookup,
  formatters.Date,
  formatters.Time,
  formatters.Expander,
  formatters.Tree,
]);

/** The text that a cell shows, or the row's field where the cell shows none, or another. */
function valueIn(node: JQuery, item: Row | undefined, { field, formatter }: Column): unknown {
  const own = fieldValue(item, field);
  const wrapper = wrapperOf(node);
  if ((formatter && !SHOWS_VALUE.has(formatter)) || wrapper.has('.is-placeholder').length) return own;
  const shown = (wrapper.has('.datagrid-expand-btn').length ? wrapper.children('span') : wrapper).text();
  const text = wrapper.has('.datagrid-expand-btn, .datagrid-tree-node').length
    ? shown.replace(/^\s/, '')
    : shown;
  // The blanks at a text's ends are drawn as hard ones, which must not find their way into the row.
  return !text || (typeof own === 'string' && own.trim() === text.trim()) ? own : text;
}

export function isCellEditable(this: Datagrid, row: number, cell: number): boolean {
  const column = this.columnSettings(cell);
  const item = this.rowData(row);
  if (!this.settings.editable || column.readonly || !item || !this.activeCell.node) return false;
  if (this.isRowDisabled(row)) return false;
  if (column.isEditable) {
    const value = valueIn(this.cellNode(this.dataRowNode(row), cell), item, column);
    if (!column.isEditable(row, cell, value, column, item, this, 'is-editable')) return false;
  }
  return Boolean(column.editor);
}

/** Opens the editor of a cell, named by its actual row index. False when the cell stays as it is. */
export function makeCellEditable(
  this: Datagrid,
  row: number,
  cell: number,
  event?: JQuery.TriggeredEvent,
): boolean | undefined {
  const named = this.cellNode(row, cell);
  const asked = named.length ? named : (this.activeCell.node ?? $());
  const { kind, item } = this.lineOf(asked) ?? {};
  if (kind === 'summary') return undefined;
  if (!named.length || asked.is('.is-editing, .is-editing-inline')) return false;
  let isOpened = false;
  this.goal = item;
  leaveEdit(this, () => {
    // Whoever heard of the commit may have drawn the rows anew.
    const drawn = rowShowing(this, this.goal);
    const node = this.cellNode(drawn?.nodes[0], cell);
    const { editor } = this.columnSettings(cell);
    if (!drawn || !node.length) return;
    if (!this.activeCell.node?.is(node)) this.setActiveCell(node);
    if (!editor && keyOf(event) === ' ' && !$(event?.target).has('.datagrid-selection-checkbox').length)
      this.toggleRowSelection(node.parent());
    if (!editor || !this.isCellEditable(drawn.line.index, cell)) return;
    open(this, editor, { node, item: drawn.line.item, row: drawn.line.index, cell }, event);
    isOpened = true;
  });
  return isOpened;
}

/**
 * Commits the open editor, and takes the user's next step: at once, or when the column allows it later. Until then, and
 * where it is refused, the focus goes back to the editor. True says that the step was taken at once.
 */
export function leaveEdit(grid: Datagrid, next: () => void = () => undefined): boolean {
  grid.commitCellEdit();
  if (grid.edit?.isWaiting) grid.settleCellEdit();
  if (!grid.edit) {
    next();
    return true;
  }
  grid.edit.goOn = next;
  grid.setActiveCell(grid.edit.node);
  grid.edit.editor.input[0]?.focus();
  return false;
}

function open(
  grid: Datagrid,
  Editor: EditorClass,
  place: Pick<Edit, 'node' | 'item' | 'row' | 'cell'>,
  event?: JQuery.TriggeredEvent,
): void {
  const { node, item, row, cell } = place;
  const column = grid.columnSettings(cell);
  const target = wrapperOf(node);
  const text = valueIn(node, item, column);
  grid.hideTooltip();
  grid.entries.forget(target[0]);
  makeRoom(
    node,
    Boolean(column.inlineEditor),
    column.doNotEmptyCellWhenEditing || Editor.kind === 'fileupload',
  );
  const told = { row, cell, item, target, column };
  grid.ask('beforeentereditmode', { ...told, value: text, editor: grid.editor });
  node.toggleClass('has-singlecolumn', grid.visibleColumns().length === 1);

  const editor = Object.assign(new Editor(row, cell, text, target, column, event, grid, item), { row, cell });
  const edit: Edit = { ...place, column, editor };
  grid.edit = edit;
  grid.editor = editor;
  if (column.formatter === formatters.Badge || column.formatter === formatters.Alert) editor.useValue = true;
  grid.settings.onEditCell?.(editor);
  const value = editor.useValue ? fieldValue(item, column.field) : text;
  if (grid.settings.showDirty)
    grid.addToDirtyArray(row, cell, {
      originalVal: value === '' && isToggle(editor.name) ? false : value,
      originalField: fieldValue(item, column.field),
      isDirty: false,
    });
  editor.val(value);
  // A page's own editor may commit as soon as it has its value.
  if (grid.edit === edit) {
    edit.untouched = editor.snapshot?.();
    commitOnLeaving(grid, edit);
    editor.focus?.();
    if (event && !/^(?:Tab|Enter| |Arrow\w+|)$/.test(keyOf(event)))
      controlOf(editor.input, 'dropdown')?.handleAutoComplete(event);
  }
  grid.ask('entereditmode', { ...told, value, editor });
  if (grid.edit === edit) editor.afterOpen?.();
}

function makeRoom(node: JQuery, isInline: boolean, keepsContent: boolean): void {
  const wrapper = wrapperOf(node);
  if (isInline) {
    node.addClass('is-editing-inline');
    return;
  }
  if (node.has('.is-editor').length) wrapper.css({ position: 'static', height: wrapper.outerHeight() ?? '' });
  // The focus must not fall to the page with the content that held it.
  if (node.has(':focus').length) node[0]?.focus();
  node.addClass('is-editing');
  if (keepsContent || node.is('.is-fileupload')) return;
  destroyControlsIn(...wrapper);
  wrapper.empty();
}

/** Keeps a row as high as it is until the pointer is up: a click is lost when its target moves under it. */
function keepHeight(grid: Datagrid, node: JQuery): void {
  const cells = $(drawnRowOf(grid, node)?.nodes ?? []).children(':first-child');
  cells.css('height', node.parent().outerHeight() ?? '');
  grid.listen(document, 'pointerup.press pointercancel.press', () => {
    grid.off('.press');
    // The click comes after the release.
    grid.after(0, () => void cells.css('height', ''));
  });
}

/** Commits when the user turns to something else, so that a "Save" beside the grid finds what was typed. */
function commitOnLeaving(grid: Datagrid, edit: Edit): void {
  const isPane = (target: unknown): boolean => grid.panes.some(({ wrapper }) => wrapper === target);
  let isPressed = false;
  grid.listen(
    document,
    'pointerdown.edit focusin.edit',
    ({ type, target, button }: JQuery.TriggeredEvent) => {
      if (type === 'pointerdown') isPressed = !button;
      if (type === 'pointerdown' && !edit.node.has(target).length) keepHeight(grid, edit.node);
      // Another cell commits by its click, which must still find the editor open. Pressing it focuses its pane first.
      const isOnWay = type === 'focusin' && isPressed && isPane(target);
      if (!isInPopup(grid, target) && !isOnWay && target.isConnected && !grid.lineOf(target))
        grid.commitCellEdit();
    },
  );
  // A pane that still has the focus after the click is no way to another cell.
  grid.listen(document, 'mouseup.edit', () => {
    isPressed = false;
    grid.after(0, () => grid.edit === edit && isPane(document.activeElement) && grid.commitCellEdit());
  });
  grid.on('activecellchange.edit', () => {
    grid.after(0, () => grid.edit === edit && !grid.activeCell.node?.is(edit.node) && leaveEdit(grid));
  });
}

/** Begins the edit of a field that stands in its cell for good, however the focus has come to it. */
export function handleInlineFocus(grid: Datagrid, event: JQuery.TriggeredEvent): void {
  const node = $<HTMLElement>(event.target).closest('td');
  const cell = columnIndexOf(node);
  if (!grid.lineOf(node) || !grid.columnSettings(cell).inlineEditor) return;
  if (grid.makeCellEditable(grid.actualRowIndex(node), cell, event)) grid.quickEditMode = true;
}
