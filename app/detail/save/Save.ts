// One save on its way, and what all its steps share.
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { RecordOf, TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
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
  return {
    record,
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
