// What was entered for refused work that is made anew, and so gets other keys.

import { LocalCache } from '../../common/cache/LocalCache';
import { isOnItsWay } from '../../common/cache/recordLife';
import { refileRecord } from '../../common/cache/refileRecord';
import {
  isRunningReport,
  ServiceAssignmentReportedTimeStatus as Status,
  TransactionType,
} from '../../common/constants';
import { isHeldBack } from '../../common/entities/standing';
import { getString } from '../../common/facts/texts';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { giveUpEntries, titleOf, withItsOrder } from '../cancel/newWork';
import { changeOfReport } from '../time/keepReport';
import { REPORT } from '../time/readReports';
import { removalOf } from '../time/removeReport';
import { requestWord } from '../transactions/requestWord';
import { isToBeSent } from '../upload/due';
import { sendChange } from '../upload/senders';
import { entriesOf, isOpenReport, nameOf, reportIn } from './enteredFor';

type Rename = <T>(value: T) => T;

const isSignature = ({ entityName }: EntityUploadRecord): boolean =>
  entityName === 'CustomerSignature' || entityName === 'TechnicianSignature';

/** Whether the office's entry is a report that can be entered again and removed: one that still runs cannot. */
const isRepeatable = (entry: EntityUploadRecord): boolean =>
  isOpenReport(entry) && !isRunningReport(reportIn(entry) ?? {});

export const stayingText = (names: readonly string[]): string =>
  `${getString('MessageBox_StaysAtRefusedOrder', 'This stays at the refused order. Enter it again in the new one:')} ${names.join(', ')}`;

/** Whether the technician has changed the status of the work, which had one from the start. */
async function hasChangedStatus({ ServiceAssignment: job, ServiceAssignmentElement: element }: EntityMap) {
  const ids = [job, element].map((record) => String(record?.PrimaryKey ?? '')) as [string, string];
  const times = await LocalCache.getServiceAssignmentTime(...ids, UserLocalStorage.getCrmUserId() ?? null);
  return times.length > 1;
}

/**
 * Says what stays at the refused work, since the app cannot take it back there; undefined when that is nothing. The times
 * of its statuses lie before the new work was made.
 */
export async function whatStays(refused: EntityMap): Promise<string | undefined> {
  const assignmentId = String(refused.ServiceAssignment?.PrimaryKey ?? '');
  const { sent } = await entriesOf(assignmentId);
  const [, ...others] = await withItsOrder(assignmentId);
  const staying = [
    ...sent.filter((entry) => !isRepeatable(entry)).map(nameOf),
    ...((await hasChangedStatus(refused)) ? [requestWord(TransactionType.ChangeStatus.Name)] : []),
    ...others.map(titleOf),
  ];
  return staying.length ? stayingText(staying) : undefined;
}

const KEYED = ['ServiceAssignment', 'ServiceAssignmentElement', 'ServiceOrderHead'] as const;

/** Gives what puts the keys of the new work in the place of the refused one's, wherever a value names them. */
function renaming(refused: EntityMap, made: EntityMap): Rename {
  const keys = KEYED.flatMap((table) => {
    const [from, to] = [refused[table]?.PrimaryKey, made[table]?.PrimaryKey];
    return from && to ? [[new RegExp(String(from), 'gi'), String(to)] as const] : [];
  });
  return (value) =>
    JSON.parse(keys.reduce((text, [from, to]) => text.replace(from, to), JSON.stringify(value)));
}

async function sendStored(entityId: string): Promise<void> {
  const stored = await LocalCache.getEntityUpload(entityId);
  if (stored && isToBeSent(stored)) await sendChange(stored);
}

/** Enters a report for the new work and removes the old one in one step, so that its hours count once. A draft stays one. */
async function repeatReport(report: Report, rename: Rename): Promise<void> {
  const PrimaryKey = UuidGenerator.generateUUID();
  const again = {
    ...rename(report),
    PrimaryKey,
    TimeSuffix: null,
    Status: Math.min(Number(report.Status), Status.Preliminary),
  };
  const entry = changeOfReport(again, { isNew: true });
  const removal = removalOf(changeOfReport(report));
  const isBeingQueued = !isHeldBack(REPORT, entry.entityMap ?? {});
  await LocalCache.upsertEntities([{ ...entry, isBeingQueued }, removal]);
  for (const entityId of [PrimaryKey, removal.entityId]) await sendStored(entityId);
}

/** Keeps the repair notes for the new work, whose creation has no place for them. The form has taken the report along. */
async function moveNotes(refused: EntityMap, made: EntityMap): Promise<void> {
  const to = String(made.ServiceAssignment?.PrimaryKey);
  const stored = await LocalCache.getEntityUpload(String(refused.ServiceAssignment?.PrimaryKey));
  const { TextData } = { ...refused.ServiceRepairNotebook, ...stored?.entityMap.ServiceRepairNotebook };
  if (TextData && !made.ServiceRepairNotebook?.TextData)
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId: to,
      entityName: 'ServiceAssignment',
      entityMap: { ServiceRepairNotebook: { TextData, ServiceAssignmentID: to } },
      linkEntityName: 'ServiceErrorReport',
    });
}

/**
 * Takes what was entered for the refused work along to the one that replaces it. What waits goes on waiting there, and
 * what was queued or sent is queued anew. Gives the names of those that had to be left: they have left the device since the
 * technician was asked. Done twice, after a kill, it moves only the rest.
 */
export async function moveEntries(refused: EntityMap, made: EntityMap): Promise<readonly string[]> {
  const rename = renaming(refused, made);
  const assignmentId = String(refused.ServiceAssignment?.PrimaryKey);
  const { unsent, sent } = await entriesOf(assignmentId);
  const repeated = sent.filter(isRepeatable).flatMap((entry) => reportIn(entry) ?? []);
  const left: string[] = [];
  for (const entry of unsent) {
    const report = reportIn(entry);
    if (await refileRecord(entry.entityId, rename)) {
      if (isOnItsWay(entry)) await sendStored(entry.entityId);
    } else if (report) repeated.push(report);
    // The document of a signature finds its picture wherever that is filed.
    else if (!isSignature(entry)) left.push(nameOf(entry));
  }
  if (!left.length) await giveUpEntries(assignmentId);
  for (const report of repeated) await repeatReport(report, rename);
  await moveNotes(refused, made);
  return left;
}
