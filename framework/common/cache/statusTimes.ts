import type { SqlParam } from 'platform/sql/engine';
import { StatusType } from '../constants';
import type { EntityUpload } from '../records/uploads';
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface StatusTime {
  ServiceAssignmentTimeId: string;
  Status: number;
  /** UTC text. */
  ChangeStatusDate: string;
}
export interface LatestStatus extends Omit<StatusTime, 'ServiceAssignmentTimeId'> {
  ServiceAssignmentId: string;
  ServiceAssignmentElementId: string;
}

const OF_ELEMENT = 'element_id = ? AND assignment_id = ? AND user_id = ?';

/** A status change that was made on this device. */
export type StatusTimeToKeep = [
  timeId: string,
  assignmentId: string,
  elementId: string,
  crmUserId: string,
  status: number,
  utcText: string,
  isRevert?: boolean,
];

/** Gives the statement that stores the change. */
export const keepingStatusTime = (...change: StatusTimeToKeep): [sql: string, params: SqlParam[]] => {
  const [timeId, assignmentId, elementId, crmUserId, status, utcText, isRevert = false] = change;
  const ids = [assignmentId, elementId, crmUserId].map(upper);
  const sql = 'INSERT OR REPLACE INTO status_time VALUES(?, ?, ?, ?, ?, ?, ?)';
  return [sql, [timeId, ...ids, status, utcText, isRevert]];
};
export async function saveServiceAssignmentTime(...change: StatusTimeToKeep): Promise<void> {
  await write(...keepingStatusTime(...change));
}

/** The user's status changes of an element, in the order stored. */
export async function getServiceAssignmentTime(
  assignmentId: string | null,
  elementId: string | null,
  crmUserId: string | null,
): Promise<StatusTime[]> {
  const rows = await readRows<CacheRow<'status_time', 'id' | 'status' | 'changed_at'>>(
    `SELECT id, status, changed_at FROM status_time WHERE ${OF_ELEMENT} ORDER BY rowid`,
    [elementId, assignmentId, crmUserId].map(upper),
  );
  return rows.map((row) => ({
    ServiceAssignmentTimeId: row.id,
    Status: row.status,
    ChangeStatusDate: row.changed_at,
  }));
}

/**
 * The change that the user made last of each pair that has one, with the ids as the caller wrote them. Its date may be
 * earlier than another's: the technician picks it, and the device's clock can be set back.
 */
export async function getMaxChangeStatusDatePerId(
  pairs: readonly { assignmentId: string; elementId: string }[],
  crmUserId: string,
): Promise<LatestStatus[]> {
  const asked = pairs.map(({ assignmentId, elementId }) => [upper(assignmentId), upper(elementId)]);
  const rows = await readRows<CacheRow<'status_time', 'status' | 'changed_at'> & { pair: number }>(
    `SELECT pair.key AS pair, status, changed_at FROM json_each(?) AS pair JOIN status_time AS latest
      ON latest.rowid = (SELECT rowid FROM status_time
        WHERE element_id = pair.value ->> 1 AND assignment_id = pair.value ->> 0 AND user_id = ?
        ORDER BY rowid DESC LIMIT 1)`,
    [JSON.stringify(asked), upper(crmUserId)],
  );
  return rows.flatMap((row) => {
    const pair = pairs[row.pair];
    if (!pair) return [];
    return {
      ServiceAssignmentId: pair.assignmentId,
      ServiceAssignmentElementId: pair.elementId,
      Status: row.status,
      ChangeStatusDate: row.changed_at,
    };
  });
}

/** The user's last start of travel or work on a job, through whichever of its elements. */
export async function getLastStart(
  assignmentId: string,
  crmUserId: string,
): Promise<{ timeId: string; elementId: string } | undefined> {
  const [row] = await readRows<CacheRow<'status_time', 'id' | 'element_id'>>(
    `SELECT id, element_id FROM status_time WHERE assignment_id = ? AND user_id = ? AND status IN (?, ?)
      ORDER BY rowid DESC LIMIT 1`,
    [upper(assignmentId), upper(crmUserId), StatusType.TravelStarted, StatusType.WorkStarted],
  );
  return row && { timeId: row.id, elementId: row.element_id };
}

/** The same changes as records to merge into a list of status times, without those that the list has already. */
export async function getServiceAssignmentTimeAsEntityMap(
  assignmentId: string | null,
  elementId: string | null,
  crmUserId: string | null,
  employeeNumber: string | number | null,
  primaryKeys: readonly string[],
): Promise<(EntityUpload & Required<Pick<EntityUpload, 'entityMap'>>)[]> {
  const known = new Set(primaryKeys.map(upper));
  const times = await getServiceAssignmentTime(assignmentId, elementId, crmUserId);
  return times
    .filter(({ ServiceAssignmentTimeId }) => !known.has(upper(ServiceAssignmentTimeId)))
    .map(({ ServiceAssignmentTimeId, Status, ChangeStatusDate }) => ({
      entityId: ServiceAssignmentTimeId,
      entityMap: {
        ServiceAssignmentTime: {
          PrimaryKey: ServiceAssignmentTimeId,
          ServiceAssignmentID: assignmentId,
          ServiceAssignmentElementID: elementId,
          Status,
          UpdateDATE: ChangeStatusDate,
        },
        CRMUser: { PrimaryKey: crmUserId, EmployeeNumber: employeeNumber },
      },
    }));
}

/** Forgets the time of a status change that was deleted unsent. */
export async function removeServiceAssignmentTime(timeId: string): Promise<void> {
  await write('DELETE FROM status_time WHERE id = ?', [timeId]);
}
