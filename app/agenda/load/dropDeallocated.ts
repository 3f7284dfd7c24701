import { announce } from 'tavrin-common/actions/announce';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { typedEntries } from 'tavrin-common/common/cache/typedEntries';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { isTakenNow, takenAway } from 'tavrin-common/services/assignments/takenAway';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow } from '../../base/state/AgendaList';
import { type AgendaLoad, type LoadStep, textIn } from './AgendaLoad';

const CHECK = 'verifyServiceAssignmentTechnicianAllocation';

async function removeSentRecords(assignmentId: string): Promise<void> {
  await LocalCache.removeShownOnlyUploads(assignmentId);
  await typedEntries.forgetRecord(assignmentId);
  const own = await LocalCache.getEntityUpload(assignmentId);
  if (own && !isUnsentStatus(own.status)) await LocalCache.removeEntityUpload(assignmentId);
}

async function check(load: AgendaLoad, row: AgendaRow): Promise<void> {
  const elementId = row.ServiceAssignmentElementID ?? textIn(load, row, 'elementId');
  if (!elementId || takenAway.has(row.PrimaryKey)) return;
  const answer = await announce(`ListActionCreators - ${CHECK} - Get ServiceAssignmentElement error:`, () =>
    isTakenNow(elementId),
  );
  if (!answer.ok || !answer.result) return;
  takenAway.add(row.PrimaryKey);
  await announce(`ListActionCreators - ${CHECK} - Remove entity for assignment ID ${row.PrimaryKey}`, () =>
    removeSentRecords(row.PrimaryKey),
  );
}

/** Drops the rows that stand only because of changes on this device, when their work has gone to someone else. */
export const dropDeallocated: LoadStep = async (load) => {
  const onlyHere = load.rows.filter((row) => row.HasNoFilterContent);
  if (!load.areRowsKept) {
    // An assignment that the server lists again, or of which nothing is left here, needs no hiding any more.
    const hidden = onlyHere.map((row) => row.PrimaryKey).filter(takenAway.has);
    takenAway.set(hidden);
  }
  if (load.kind !== 'device' && ZelkUtils.isServerUsable())
    await inGroups(onlyHere, (row) => check(load, row));
  const isGone = (row: AgendaRow) => row.HasNoFilterContent && takenAway.has(row.PrimaryKey);
  return { ...load, rows: load.rows.filter((row) => !isGone(row)) };
};
