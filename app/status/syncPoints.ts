// At some statuses all that waits of a job is sent. What is entered after the last of them leaves at once.
import { isToBeSent } from 'tavrin-common/api/upload/due';
import { StatusType } from 'tavrin-common/common/constants';
import { reportsItself } from 'tavrin-common/common/entities/standing';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { type LoadedAgenda, lastAgenda, listedJob } from '../base/state/jobStatus';
import { StatusFlowLocalStorage } from '../base/state/StatusFlowLocalStorage';
import { HANDED_BACK, statusesAfter, statusNameOf, statusNumberOf } from './statusNames';

const { Assigned, Deferred, WorkApprovedByCustomer, WorkCompleted, WorkStopped } = StatusType;

/** The statuses that take a job out of the technician's day. */
export const SET_ASIDE: readonly number[] = [...HANDED_BACK, Deferred];

/** The sync points of the settings, and the statuses that end the technician's work, after which none would come. */
export const syncPoints = (): readonly number[] => [
  ...HANDED_BACK,
  WorkApprovedByCustomer,
  ...SettingsStore.getSyncPointsStatus().statusInNumeral,
];

/** Whether a step is on a job's way. Nobody has to set it aside, nor to start finished work again. */
const leadsOn = (from: number, to: number): boolean =>
  !SET_ASIDE.includes(to) && !(from === WorkCompleted && to <= WorkStopped);

/** The next status on a job's way at which its waiting changes are sent. */
export function nextSyncPoint(status: unknown): string | undefined {
  const passed = new Set([statusNameOf(status)]);
  for (const name of passed)
    for (const next of statusesAfter(name)) {
      const number = ParseUtils.parseInt(statusNumberOf(next));
      if (!leadsOn(ParseUtils.parseInt(statusNumberOf(name)), number)) continue;
      if (syncPoints().includes(number)) return next;
      passed.add(next);
    }
  return undefined;
}

/** Whether no sync point follows a status. Of one that the flow doesn't name, and of all before it is known, nobody can say so. */
function isPastSyncPoints(status: unknown): boolean {
  if (ParseUtils.parseInt(status) === WorkApprovedByCustomer) return true; // also where only the office gives it
  const name = statusNameOf(status);
  const flow = Object.entries(StatusFlowLocalStorage.retrieveStatusFlowStorage() ?? {});
  return flow.some(([from, next]) => from === name || next.includes(name)) && !nextSyncPoint(status);
}

/** Whether a job's waiting changes are sent with this status. */
export const isSyncPoint = (status: unknown): boolean =>
  syncPoints().includes(ParseUtils.parseInt(status)) || isPastSyncPoints(status);

/**
 * Whether a status of its job sends a change. Time that reports itself is handed in by the one that ends the work. A
 * customer's opportunity has no job: what is kept of it is a draft.
 */
export function waitsForStatus(change: EntityUploadRecord): boolean {
  if (change.entityName === 'Opportunity') return false;
  return isToBeSent(change) || reportsItself(change.entityMap);
}

/** Whether the technician will give the job no status any more with which its changes would be sent. */
export function hasPassedSyncPoints(assignmentId: unknown, agenda: LoadedAgenda = lastAgenda()): boolean {
  if (!assignmentId || !agenda.rows) return false;
  const { row, status } = listedJob(assignmentId, agenda);
  if (!row || isPastSyncPoints(status)) return true;
  // What is entered before the next visit begins belongs to the last one.
  return Boolean(row.hasPastVisit) && status <= Assigned;
}
