// One save on its way, and what all its steps share.
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { knownRefusals, refusalsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { RefusedRequest } from 'tavrin-common/common/entities/standing';
import type { RecordOf, TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { isRealChange } from 'tavrin-common/stores/detail/deltaMap';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import { failureText } from '../../documents/failureText';
import type { RecordCheck } from '../../rules/RecordCheck';
import { readRecordCheck, withReportedTime } from '../../rules/readRecordCheck';
import { readKnownReports } from '../../rules/time/knownReports';
import { isTimedReport, REPORT } from '../../rules/time/reportedTime';
import { withoutHiddenHours } from '../../rules/time/timeReportFields';
import type { OpenRecord } from '../OpenRecord';
import { tableNameOf } from '../tableNameOf';

/** Gives the assignment that status through its status button, and saves the report with it. False: neither. */
export type StartWork = (
  status: 'WorkStarted' | 'TravelStarted',
  stopOthers: boolean,
  timeReport?: EntityUpload,
) => Promise<boolean>;

/** The steps change `entities` and never the form, so a save that has failed can be repeated as it was entered. */
export interface Save {
  /** As a step leaves it: without the changes that it has saved, or with what it has read. */
  record: OpenRecord;
  /** The same record as the rules ask for it. */
  readonly check: RecordCheck;
  /** Absent where the screen has no status button. */
  readonly startWork: StartWork | undefined;
  /** The records to write. */
  entities: EntityMap;
  /** True: the change is queued at once. False: it waits on the device for a sync point. */
  isUpload: boolean;
  /** True when the assignment's changes are to be sent once this one is written. */
  isSyncPoint: boolean;
  isWarningConfirmed: boolean;
  /** The record was written with the status that it needs. */
  isWritten: boolean;
}
/** 'stopped': the form stays as it is. 'leave': the record is closed at once. `afterSave` acts on all three. */
export type SaveEnd = 'saved' | 'stopped' | 'leave';
/** A step ends the save, or gives nothing and lets the next one follow. */
export type SaveStep = (save: Save) => SaveEnd | undefined | Promise<SaveEnd | undefined>;

/** Gives what the office has refused of the record, also without a network. One that has never left the device is unknown there. */
async function refusedOf(record: OpenRecord): Promise<readonly RefusedRequest[]> {
  const { route, table, loaded, standing, lastReceipt, summary } = record;
  const { refused } = standing;
  // Goods that have come since correct no earlier receipt, though its refusal may be known by now.
  if (!route.primaryKey || (lastReceipt && !lastReceipt.refused)) return refused;
  const isOfJob = table === 'ServiceAssignment';
  if (route.isFromTransaction && (isOfJob || !refused.length)) return refused;
  if (isOfJob) return knownRefusals(summary);
  // The transaction manager opens no job, and its record names its own.
  const own = { serviceAssignmentID: String(loaded[table]?.ServiceAssignmentID) };
  return refusalsOf(route.primaryKey, refused, route.isFromTransaction ? own : summary);
}

/** Reads what all steps go by: the form, what it is compared with, and what was refused of its record. */
export async function beginSave(
  record: OpenRecord,
  startWork: StartWork | undefined,
  isUpload: boolean,
): Promise<Save> {
  const { route, view, table, row, changes } = record;
  const assignmentId = ParamLocalStorage.getParentKey();
  const around = { rowLink: route.rowLink, hasNotebookField: view.hasNotebookField, panel: row };
  // The form is read before anything is waited for.
  const check = readRecordCheck(around);
  const current = withoutHiddenHours(record.current, changes, DetailStore.getDialogTriggeredMap());
  const lineTimes = table === 'ServiceLine' ? await LocalCache.getTimeReport(assignmentId) : [];
  const ofReport = current[REPORT]?.ServiceAssignmentID || assignmentId;
  const reports =
    table === REPORT && isTimedReport(current) ? await readKnownReports(String(ofReport)) : undefined;
  const standing = { ...record.standing, refused: await refusedOf(record) };
  return {
    record: { ...record, standing },
    check: withReportedTime({ ...check, current }, { lineTimes, reports }),
    startWork,
    entities: current,
    isUpload,
    isSyncPoint: false,
    isWarningConfirmed: false,
    isWritten: false,
  };
}

/** Walks the steps until one of them ends the save. */
export async function walk(save: Save, steps: readonly SaveStep[]): Promise<SaveEnd | undefined> {
  for (const step of steps) {
    const end = await step(save);
    if (end) return end;
  }
  return undefined;
}

/** Lists the columns in which the form differs from what is stored. */
export const changedColumns = ({ loaded, changes }: Pick<OpenRecord, 'loaded' | 'changes'>): string[] =>
  Object.keys(changes).filter((column) => isRealChange(loaded, column, changes[column]));

/** Sets columns of one of the records to write. */
export function setColumns<Table extends TableName>(save: Save, table: Table, values: RecordOf<Table>): void {
  save.entities = mergeEntityMaps(save.entities, { [table]: values });
}

/** Says why nothing is saved, and ends once that is read. */
export async function refuse(...lines: readonly string[]): Promise<'stopped'> {
  await tell(lines.join('\n'));
  return 'stopped';
}

/** Ends a save with the outcome of its write. After a failure the entries stay on the screen. */
export async function endWith(
  { route }: OpenRecord,
  outcome: Outcome<unknown>,
  end: SaveEnd = 'saved',
): Promise<SaveEnd> {
  if (outcome.ok) return end;
  return refuse(
    failureText(outcome.error) ||
      text('MessageBox_FailedUpload', undefined, await tableNameOf(route.mainTableId)),
  );
}

const alone = oneAtATime<SaveEnd>('stopped');

/** Runs a save unless one is running: a second tap does nothing. Whatever the save throws is shown as its failure. */
export const saveAlone = (record: OpenRecord, work: () => Promise<SaveEnd | undefined>): Promise<SaveEnd> =>
  alone(async () => {
    const outcome = await announce(`save - ${record.table}`, work);
    return outcome.ok ? (outcome.result ?? 'stopped') : endWith(record, outcome);
  });
