/*
 * Picks the save function by the work's mode and hands it a copy of the work whose
 * `currentEntities` have first gone through `withJoinedRecords`.
 */
import { RowLinks } from '../../common/constants';
import { withJoinedRecords } from './joinedRecords';
import type { CreationMode, NewWork } from './NewWork';
import { saveAssignment } from './saveAssignment';
import { saveWorkOrder, saveWorkRequest } from './saveOrder';

/**
 * The record type demands an entry for each `CreationMode`, so a new mode without one does not
 * compile.
 */
const SAVES: Readonly<Record<CreationMode, (work: NewWork) => Promise<void>>> = {
  [RowLinks.createWorkOrder]: saveWorkOrder,
  [RowLinks.createWorkRequest]: saveWorkRequest,
  [RowLinks.createAssignment]: saveAssignment,
  [RowLinks.createAssignmentFromDetail]: saveAssignment,
};

/** Saves new work on the device and queues its creation. */
export const saveNewWork = async (work: NewWork): Promise<void> =>
  SAVES[work.mode]({ ...work, currentEntities: await withJoinedRecords(work.currentEntities) });
