// Ending an edit.

import { askOnce, isPromise } from '../../core/answers';
import { fieldValue } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { unescaped } from '../formatters/markup';
import { indexOfRow } from '../rows/nodes';
import { stateOf } from './cellErrors';
import { writeCell } from './cellUpdate';
import { tellOfEdit } from './dirtyCells';
import type { Edit } from './Edit';

/** Stands for the value of an edit that leaves its row as it is. */
const UNCHANGED = Symbol('unchanged');

/** Writes the open editor's value into its row. An editor that commits itself hands over its input. */
export function commitCellEdit(this: Datagrid, input?: JQuery): void {
  const { edit } = this;
  if (!edit || edit.isWaiting) return;
  const { editor, node } = edit;
  // A field puts its text in order when it loses the focus, and that is no change by the user. A scroll would take away what the user is pressing.
  edit.isUntouched = edit.untouched !== undefined && edit.untouched === editor.snapshot?.();
  const focused = node.find(':focus');
  if (focused.length && !focused.is('[aria-expanded="true"]')) node[0]?.focus({ preventScroll: true });
  if (this.edit !== edit) return;

  const finish = (value: unknown): void => {
    edit.isWaiting = false;
    if (this.edit !== edit) return;
    const { name } = editor;
    this.commitCellEditUtil(
      editor.input,
      value,
      name === 'editor',
      name === 'fileupload',
      true,
      Boolean(input),
    );
    if (this.edit === edit) focused[0]?.focus();
  };
  const value = editor.val();
  edit.isWaiting = isPromise(value);
  if (edit.isWaiting) Promise.resolve(value).then(finish, () => finish(UNCHANGED));
  else finish(value);
}

/** The second half of a commit, once the value is there. The column may still refuse it. */
export function commitCellEditUtil(
  this: Datagrid,
  _input: JQuery,
  given: unknown,
  isRichText = false,
  isFileUpload = false,
  _isNotPopup = true,
  isByEditor = false,
): void {
  const { edit } = this;
  if (!edit) return;
  const { editor, item, cell, column } = edit;
  let value = isRichText && typeof given === 'string' ? unescaped(given) : given;
  if (isFileUpload && editor.status !== 'change') value = editor.status === 'clear' ? '' : UNCHANGED;
  // What an editor shows may be less than the row holds, such as a rounded number: only a change is written.
  if (edit.isUntouched) value = UNCHANGED;
  edit.goOn = undefined;
  edit.isResumed = false;
  const row = (): number => indexOfRow(this, item, edit.row);
  const entered = editor.snapshot?.();
  const take = (isLate: boolean): void => {
    if (edit.isSettled && value !== UNCHANGED) {
      const node = this.cellNode(this.dataRowNode(row()), cell);
      writeCell(this, { node, item, row: row(), cell, column }, value, {});
    }
    // What has been typed since is yet to be asked for, and so is what is about to be.
    if (this.edit !== edit || (isLate && (edit.isResumed || editor.snapshot?.() !== entered))) return;
    close(this, edit, value);
    edit.goOn?.();
  };
  const ask = (): unknown => column.beforeCommitCellEdit?.({ cell, row: row(), item, editor, api: this });
  if (isByEditor && !isFileUpload) {
    take(false);
    return;
  }
  // What is typed before the answer is there is meant for the place where the user is going, unless they come back.
  this.listen(edit.node, 'beforeinput.edit.asked', (event) => event.preventDefault());
  this.listen(edit.node, 'pointerdown.edit.asked', () => {
    edit.isResumed = true;
    this.off('.asked');
  });
  askOnce(this, { about: edit, step: entered, ask }, (answer, isLate) => {
    this.off('.asked');
    if (answer !== false) take(isLate);
  });
}

/** Closes the open editor and leaves its row as it was. */
export function cancelCellEdit(this: Datagrid): void {
  if (this.edit) close(this, this.edit, UNCHANGED, true);
}

/** Ends the edit at once, because its cell is about to go. What the column refuses, now or later, is dropped. */
export function settleCellEdit(this: Datagrid): void {
  this.commitCellEdit();
  const editor = this.edit?.isWaiting ? this.edit.editor : undefined;
  if (editor?.read) this.commitCellEditUtil(editor.input, editor.read(), false, editor.name === 'fileupload');
  if (this.edit) this.edit.isSettled = true;
  this.cancelCellEdit();
}

function close(grid: Datagrid, edit: Edit, given: unknown, isCancelled = false): void {
  const { editor, node, item, cell, column } = edit;
  const oldValue = fieldValue(item, column.field);
  const keepsContent = node.is('.is-editing-inline') && !isCancelled;
  grid.off('.edit');
  grid.edit = undefined;
  grid.editor = null;
  grid.quickEditMode = false;
  if (node.has(':focus').length) node[0]?.focus({ preventScroll: true });
  node.removeClass('is-editing is-editing-inline has-singlecolumn');
  editor.destroy();

  const row = indexOfRow(grid, item, edit.row);
  const value = given === UNCHANGED ? oldValue : given;
  if (given !== UNCHANGED && /^(?:date|time)$/.test(editor.name ?? ''))
    stateOf(grid, item, cell).typedRule = editor.name;
  writeCell(grid, { node, item, row, cell, column }, value, { keepsContent, isRenderOnly: isCancelled });
  const told = {
    row,
    cell,
    item,
    target: node,
    value: fieldValue(item, column.field),
    oldValue,
    column,
    editor: null,
  };
  tellOfEdit(grid, () => grid.ask('exiteditmode', told));
}
