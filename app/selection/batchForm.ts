// What the saves of both batch forms share.
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { BatchFormStore, type InspectedAssignment } from './BatchFormStore';

/** A save that has failed for some assignments. The others stay saved. */
export class BatchSaveError extends Error {
  /** The assignments as "order-assignment". */
  readonly failedUpdates: readonly string[];

  constructor(message: string, failedUpdates: readonly string[]) {
    super(message);
    this.failedUpdates = failedUpdates;
  }
}

/** Gives the assignments that a failed save names; none when it has failed as a whole. */
export const failedUpdatesOf = (error: Error): readonly string[] =>
  error instanceof BatchSaveError ? error.failedUpdates : [];

/** Gives the open form and its assignments. Throws without either. */
export function readBatchForm(): { dialog: DialogDefinition; assignments: readonly InspectedAssignment[] } {
  const [assignments, dialog] = [BatchFormStore.serviceAssignmentDetails, DetailStore.getDialog()];
  if (!assignments.length) throw new Error('Invalid Parameters');
  if (!dialog) throw new Error('No dialog found.');
  return { dialog, assignments };
}

/** Writes a record unless an earlier save has, with the same entries: a second Save tries only what failed. */
export async function writeOnce(key: string, entered: unknown, write: () => Promise<unknown>): Promise<void> {
  const content = JSON.stringify(entered);
  if (BatchFormStore.isWritten(key, content)) return;
  await write();
  dispatch('BATCH_RECORD_WRITTEN', { key, content });
}
