// Hours, costs and lines that the office has approved, closed or invoiced are final: what was entered before the technician
// could know that changes nothing any more.

import { changeRecords } from '../../common/cache/changeRecords';
import { inTurn } from '../../common/cache/inTurn';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import {
  ServiceLineMiscCostStatuses as CostStatus,
  isTimeLineType,
  ServiceLineStatus as LineStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { getString } from '../../common/facts/texts';
import type { EntityUploadRecord } from '../../common/records/uploads';
import type { Leaving } from '../../core/queue/hooks';
import { idsInAddress, isRemoval, keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { EntityService } from '../EntityService';

type Fields = Readonly<Record<string, unknown>>;

interface FinalStatus {
  readonly column: string;
  /** The statuses that the office alone gives, lowest first. */
  readonly ofOffice: readonly number[];
  readonly deleted: number;
  /** The technician may still report on such a record, but not delete it. */
  readonly takesReports?: true;
}
const OF_COST: FinalStatus = {
  column: 'MiscCostStatus',
  ofOffice: [CostStatus.Submitted, CostStatus.Invoiced],
  deleted: CostStatus.Deleted,
};
const FINAL: Readonly<Record<string, readonly FinalStatus[]>> = {
  ServiceAssignmentReportedTime: [
    { column: 'Status', ofOffice: [TimeStatus.Completed], deleted: TimeStatus.Deleted },
  ],
  ServiceMiscCostLine: [OF_COST],
  ServiceLine: [
    OF_COST,
    { column: 'LineStatus', ofOffice: [LineStatus.Closed], deleted: LineStatus.Deleted, takesReports: true },
  ],
};

/** What a request says that only hands the record in. */
const HANDS_IN: readonly string[] = [
  ...['PrimaryKey', 'ServiceAssignmentID', 'UpdateDATE', 'TransactionDATE', 'TimeReportMode'],
  ...['Status', 'LineStatus', 'MiscCostStatus', 'ForApproval', 'SubmitForApproval'],
];

/** Whether the office has all that was entered: it was only handed in, or has arrived, and its answer was lost. */
const saysNothingNew = (row: Fields, present: Fields): boolean =>
  Object.entries(row).every(
    ([column, value]) => HANDS_IN.includes(column) || String(value ?? '') === String(present[column] ?? ''),
  );

const statusIn = ({ column, deleted }: FinalStatus, record: Fields = {}): number =>
  Number(record[column]) === deleted ? 0 : Number(record[column] ?? 0);

/** Whether the office keeps the record. What is only submitted can still be deleted. */
const isKept = (status: FinalStatus, present: Fields): boolean =>
  statusIn(status, present) >= (status.ofOffice.at(-1) ?? 0);
/** Whether the office has given the record a final status since the technician saw it. */
const isOvertaken = (status: FinalStatus, present: Fields, seen: Fields | undefined): boolean =>
  !status.takesReports &&
  status.ofOffice.some((each) => statusIn(status, seen) < each && statusIn(status, present) >= each);

/** Says how an event leaves whose record has become final since it was queued; undefined for any other. */
export async function leavingOfFinal(event: StoredEvent): Promise<Leaving | undefined> {
  const [, table = ''] = event.url.split('/');
  const statuses = FINAL[table];
  if (!statuses || event.type === 'CREATE') return undefined;
  const [row] = rowsIn(event);
  const id = idsInAddress(event)[0]?.[1] ?? keyOf(row) ?? '';
  const isDeletion =
    isRemoval(event) || statuses.some(({ column, deleted }) => Number(Object(row)[column]) === deleted);
  const present = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  // Labour and travel are closed by whoever reports them.
  if (!present || isTimeLineType(Number(present.LineType))) return undefined;
  const [own] = await unsentRecordsOf(event);
  const isFinal = statuses.some((status) =>
    isDeletion ? isKept(status, present) : isOvertaken(status, present, own?.entityMap[table]),
  );
  if (!isFinal) return undefined;
  if (isDeletion) {
    dispatch('DELETION_DROPPED');
    // The office keeps the record: nothing may hide it once the event has ended.
    const records = own ? [{ entityId: own.entityId }] : [];
    const keep = (_: unknown, stored?: EntityUploadRecord) => stored && { ...stored, isRemoved: false };
    await inTurn([own?.entityId ?? id], () => changeRecords(event.owner, records, keep));
  }
  return isDeletion || saysNothingNew(Object(row), present)
    ? 'NEEDLESS'
    : {
        refusal: getString(
          'MessageBox_RecordFinal',
          'The office has approved this meanwhile. It stays as it is.',
        ),
      };
}
