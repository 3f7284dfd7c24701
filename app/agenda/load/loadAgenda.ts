import type { AgendaLoad, LoadKind, LoadStep } from './AgendaLoad';
import { assignAllocated } from './assignAllocated';
import { markSyncState, mergePendingChanges, readLatestChanges } from './deviceSteps';
import { dropCompleted } from './dropCompleted';
import { dropDeallocated } from './dropDeallocated';
import { forgetOvertaken } from './forgetOvertaken';
import { endReplaced, forgetStatuses } from './forgetStatuses';
import { forgetWithdrawn } from './forgetWithdrawn';
import { hearNewVersions } from './hearNewVersions';
import { readList } from './readList';
import { dropPastVisits, keepPresentVisits } from './visits';

const LOAD_STEPS: readonly LoadStep[] = [
  hearNewVersions,
  endReplaced, // before a status that has begun the time is forgotten
  forgetStatuses, // before the pending changes are laid over the office's rows
  mergePendingChanges,
  dropDeallocated, // once the rows that only the device has are there
  dropPastVisits,
  dropCompleted,
  markSyncState,
  assignAllocated,
  readLatestChanges, // of the rows that are left
  forgetOvertaken,
  forgetWithdrawn,
  keepPresentVisits, // by the statuses that count
];

/** Reads the list and takes it through the steps. It gives up, with nothing, once `isWanted` says no. */
export async function loadAgenda(
  filterGroupId: string,
  kind: LoadKind,
  isWanted: () => boolean,
): Promise<AgendaLoad | undefined> {
  let load = await readList(filterGroupId, kind);
  for (const step of LOAD_STEPS) {
    if (!load || !isWanted()) return undefined;
    load = await step(load);
  }
  return load;
}
