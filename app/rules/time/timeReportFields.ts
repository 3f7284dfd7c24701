// How the time report of a form is written. The form keeps what was typed, so a save can be repeated any number of times.
import { convertTimeValueInUnits } from 'tavrin-common/api/time/timeValues';
import {
  asksForApproval,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
} from 'tavrin-common/common/constants';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { DialogTriggeredMap } from 'tavrin-common/common/records/dialogs';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import type { Changes } from 'tavrin-common/stores/detail/deltaMap';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { extractEntity } from '../RecordCheck';
import { REPORT } from './reportedTime';

/** Each kind of report with its `TimeReportMode`, and the column of its hours if it is reported by hours. */
const KINDS: Readonly<Record<number, { readonly mode: 1 | 2; readonly hours?: string }>> = {
  [LineTypes.LaborByHours]: { mode: 1, hours: 'LaborRunTimeHrs' },
  [LineTypes.TravelByHours]: { mode: 1, hours: 'TravelTimeHrs' },
  [LineTypes.LaborByStartStop]: { mode: 2 },
  [LineTypes.TravelByStartStop]: { mode: 2 },
};

const kindOf = (report: EntityRecord) => KINDS[ParseUtils.parseInt(report.TimeReportLineType)];
const isDraft = (report: EntityRecord): boolean => ParseUtils.parseInt(report.Status) === Status.Draft;

/**
 * Gives the form's records without the hours that the form has hidden because the technician chose another type. The
 * office would count travel that became labour as both.
 */
export function withoutHiddenHours(
  current: EntityMap,
  changes: Changes,
  form: DialogTriggeredMap | null,
): EntityMap {
  if (!Object.hasOwn(changes, `${REPORT}.TimeReportLineType`)) return current;
  const isHidden = (column: string): boolean =>
    form?.column.some(({ name, visible }) => name === `${REPORT}.${column}` && !visible) ?? false;
  const hidden = ['LaborRunTimeHrs', 'TravelTimeHrs'].filter(isHidden);
  return mergeEntityMaps(current, { [REPORT]: Object.fromEntries(hidden.map((column) => [column, null])) });
}

const byStartAndStop = (report: EntityRecord): EntityRecord => ({
  ...report,
  LaborRunTimeHrs: null,
  TravelTimeHrs: null,
  ...(report.TimeSuffix === null && { TransactionDATE: null }),
});

/** Hours that were typed are a text of hours and minutes ("1.30"); any others are stored units already (1.5). */
const byHours = (report: EntityRecord, column: string, changes: Changes): EntityRecord => ({
  ...report,
  ActualStartDATE: null,
  ActualFinishDATE: null,
  ...(typeof changes[`${REPORT}.${column}`] === 'string' && {
    [column]: convertTimeValueInUnits(report[column]),
  }),
});

/** A report that is handed in once more waits for the office again. */
const isHandedInAgain = (report: EntityRecord): boolean =>
  ParseUtils.parseInt(report.Status) === Status.Rejected && asksForApproval(report);

/** Gives the form's records with the time report as it is stored. `changes` are the form's unsaved edits. */
export function withTimeReportFields(current: EntityMap, changes: Changes): EntityMap {
  const report = extractEntity(current, REPORT);
  const kind = kindOf(report);
  if (!kind) return current;
  const fields = {
    ...(kind.hours ? byHours(report, kind.hours, changes) : byStartAndStop(report)),
    ...(isHandedInAgain(report) && { Status: Status.Preliminary }),
  };
  return { ...current, [REPORT]: isDraft(report) ? fields : { ...fields, TimeReportMode: kind.mode } };
}

/** Gives the form's records with a report of future time as the draft that it is kept as. */
export const asFutureDraft = (current: EntityMap): EntityMap => ({
  ...current,
  [REPORT]: { ...byStartAndStop(extractEntity(current, REPORT)), Status: Status.Draft },
});

/** Whether the assignment's changes are to be sent once this time report is written. */
export function isTimeReportSyncPoint(entities: EntityMap): boolean {
  const report = extractEntity(entities, REPORT);
  return Boolean(kindOf(report)) && !isDraft(report) && SettingsStore.getTimeReportsTravelLabor();
}
