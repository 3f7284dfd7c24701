import { DialogAPI } from '../api/DialogAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { DialogMeta } from '../common/records/dialogs';
import { RequestError } from '../core/errors';
import { DialogService, toDialogMeta } from '../services/DialogService';
import { announce } from './announce';
import { LatestReads } from './LatestReads';

async function readFromServer(tableId: string, formFactor: string): Promise<DialogMeta> {
  const [row] = [await DialogAPI.get(tableId, formFactor)].flat();
  if (!row?.XML) throw new RequestError(`The server has no dialog for the table ${tableId}`);
  return toDialogMeta(row);
}

function fetchDialogDone(dialog: DialogMeta, isForInlineEdit = false): void {
  if (isForInlineEdit) dispatch('FETCH_DIALOG_FOR_INLINE_EDIT_DONE', dialog);
  else dispatch('FETCH_DIALOG_DONE', { dialog });
}
const fetchDialogFailed = (error: unknown, isForInlineEdit = false): void =>
  dispatch(isForInlineEdit ? 'FETCH_DIALOG_FOR_INLINE_EDIT_FAILED' : 'FETCH_DIALOG_FAILED', { error });

/** There is one form, and it is to be the one that was asked for last. Its lists have theirs side by side. */
const reads = new LatestReads();

const announceDialog = (tableId: string, work: () => Promise<DialogMeta>, isForInlineEdit: boolean) =>
  reads.announce({
    what: 'DialogActionCreator - fetchDialog',
    key: isForInlineEdit ? tableId : '',
    work,
    done: (dialog) => fetchDialogDone(dialog, isForInlineEdit),
    failed: (error) => fetchDialogFailed(error, isForInlineEdit),
  });

/** Loads the forms that the server defines, and what stands in their sub-tables. */
export const DialogActionCreator = {
  /** Loads a table's form from the device; only when it is not there, from the server. */
  fetchDialog: (tableId: string, formFactor: string, isForInlineEdit = false) =>
    announceDialog(
      tableId,
      () => DialogAPI.getParsedDialogMeta(tableId).catch(() => readFromServer(tableId, formFactor)),
      isForInlineEdit,
    ),

  // This app uses nothing of what follows.
  fetchDialogFromDbFailed: (tableId: string, formFactor: string, isForInlineEdit = false) =>
    announceDialog(tableId, () => readFromServer(tableId, formFactor), isForInlineEdit),
  fetchDialogDone,
  fetchDialogFailed,

  fetchSubTableContent: (mainTableId: string, mainKey: string, subTableId: string, subKey?: string | null) =>
    announce(
      'DialogActionCreator - fetchSubTableContent',
      () => DialogService.getSubTableContent(mainTableId, mainKey, subTableId, subKey),
      (content) => dispatch('FETCH_SUBTABLE_CONTENT_DONE', { tableId: subTableId, content }),
      (error) => dispatch('FETCH_SUBTABLE_CONTENT_FAILED', { error }),
    ),
  fetchAllSubTableContent: (...asked: Parameters<typeof DialogService.getAllSubTableContent>) =>
    announce(
      'DialogActionCreator - fetchAllSubTableContent',
      () => DialogService.getAllSubTableContent(...asked),
      (subTableContent) => dispatch('FETCH_ALL_SUBTABLE_CONTENT_DONE', { subTableContent }),
      (error) => dispatch('FETCH_ALL_SUBTABLE_CONTENT_FAILED', { error }),
    ),
};
