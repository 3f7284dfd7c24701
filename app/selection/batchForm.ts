// What the saves of both batch forms share.
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { BatchFormStore, type InspectedAssignment } from './BatchFormStore';

/** How a save has ended that was not refused. Assignments are named as "order-assignment". */
export interface BatchEnd {
  /** False: no assignment has got anything. */
  readonly isSaved: boolean;
  /** Assignments that were reported since they were selected. They keep what they have. */
  readonly reported: readonly string[];
  /** Assignments whose inspection asks for something else. */
  readonly unlike?: readonly string[];
}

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

/**
 * Writes a record unless an earlier save has, with the same entries: a second Save tries only what failed. Gives false when
 * `write` does, since the record has to stay as it is.
 */
export async function writeOnce(
  key: string,
  entered: unknown,
  write: () => Promise<unknown>,
): Promise<boolean> {
  const content = JSON.stringify(entered);
  if (BatchFormStore.isWritten(key, content)) return true;
  if ((await write()) === false) return false;
  dispatch('BATCH_RECORD_WRITTEN', { key, content });
  return true;
}
