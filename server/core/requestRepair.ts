import { OperationStatus, StatusType } from 'tavrin-common/common/constants/statuses';
import type { Call, Resources } from '../Demo';
import {
  bodyOf,
  isFields,
  isRecord,
  parameter,
  recordsIn,
  requiredParameter,
  type TableRecord,
} from '../http/input';
import { Refusal } from '../http/Refusal';
import type { Store } from '../store/Store';
import type { StoredRecord, Table } from '../store/Table';
import { type BackOffice, isMended, requestStatus } from '../writes/BackOffice';
import { keepReading } from '../writes/keepReading';

export function requestOf(c: Call, { log }: BackOffice, name = 'ORREXRequestTableID'): StoredRecord {
  const request = log.get(requiredParameter(c, name));
  if (!request) throw new Refusal(404, 'There is no such request');
  return request;
}

/** A correction holds one record, a record list, or records by the names of their tables. */
async function correctionOf(c: Call, store: Store, request: StoredRecord): Promise<readonly TableRecord[]> {
  const body = await bodyOf(c);
  const own = store.find(String(request.TableID));
  if (own && isRecord(body)) return [{ table: own, record: body }];
  if (isFields(body))
    return Object.entries(body).flatMap(([name, record]) => {
      const table = store.find(name);
      return table && isRecord(record) ? [{ table, record }] : [];
    });
  return recordsIn(body, store);
}

/** The status that follows each notice of a cancellation. */
const CANCELLED: ReadonlyMap<number, number> = new Map([
  [OperationStatus.CancelledNotification, OperationStatus.Cancelled],
  [StatusType.CancelledNotification, StatusType.Cancelled],
]);

/** Records that the technician knows by now that the work is cancelled, or that there is a new version of it. */
function takeNote(table: Table, key: string, hasNewVersion: boolean): void {
  const record = table.get(key);
  const cancelled = CANCELLED.get(Number(record?.Status));
  if (record && hasNewVersion) table.save({ PrimaryKey: key, NewVersion: 0 });
  else if (record && cancelled) table.save({ PrimaryKey: key, Status: cancelled });
}

/** What people do about requests that failed or that nobody needs any more. */
export const requestRepair: Resources = (server, demo) => {
  const { store, backOffice, transactions } = demo;
  server.post('/Transaction/Resend', (c) => {
    const request = requestOf(c, backOffice, 'TransactionID');
    return transactions.accept(c, () => backOffice.retry(request, 'resent'));
  });
  server.post('/Transaction/DeleteTransaction', (c) => {
    const request = requestOf(c, backOffice);
    return transactions.accept(c, () => backOffice.cancel(request));
  });
  /**
   * Cancels the requests that are still open for an assignment, one of its elements, or a record: the user's own. What a
   * colleague has reported on the same job isn't his to take back.
   */
  server.post('/Transaction/Cancel', (c) => {
    const id = (name: string): string | undefined => parameter(c, name)?.toUpperCase();
    const [assignment, element] = [id('ServiceAssignmentID'), id('ServiceAssignmentElementID')];
    const wanted = [id('TransactionID'), id('PrimaryKey') ?? element ?? assignment].filter(Boolean);
    if (!wanted.length) throw new Refusal(400, 'Neither a request nor a record is named');
    return transactions.accept(c, () => {
      for (const request of backOffice.requestsOf(c.var.user)) {
        const { PrimaryKey, Key, ServiceAssignmentID, ElementID, RequestStatus } = request;
        const isWanted = [PrimaryKey, Key, ServiceAssignmentID, ElementID].some((one) =>
          wanted.includes(String(one)),
        );
        if (isWanted && RequestStatus !== requestStatus.completed && !isMended(request))
          backOffice.cancel(request);
      }
      const hasNewVersion = parameter(c, 'NewVersion') === 'true';
      if (element) takeNote(store.table('ServiceAssignmentElement'), element, hasNewVersion);
      else if (assignment) takeNote(store.table('ServiceAssignment'), assignment, hasNewVersion);
    });
  });
  server.on(
    'POST',
    ['/Transaction/:kind/Correction', '/Transaction/:kind/ServiceMiscCostLine/Correction'],
    async (c) => {
      const request = requestOf(c, backOffice);
      const records = await correctionOf(c, store, request);
      const assignmentId = parameter(c, 'ServiceAssignmentID');
      return transactions.accept(c, () => {
        for (const { table, record } of records) {
          table.save(record);
          if (assignmentId && table === store.table('EquipmentMeter'))
            keepReading(demo, assignmentId, record);
        }
        backOffice.retry(request, 'corrected');
      });
    },
  );
};
