// What a save does with the value of an inspection task, and with those in a list.
import { InspectionTaskActionCreator } from 'tavrin-common/actions/InspectionTaskActionCreator';
import { safetyTaskKeysOf } from 'tavrin-common/api/safety/cachedTasks';
import { checkValue, getParsedValue, isMissing } from 'tavrin-common/api/safety/checkValue';
import { recordsOfRow } from 'tavrin-common/api/safety/taskRows';
import { toTask } from 'tavrin-common/api/safety/tasks';
import { RowLinks } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { text } from 'tavrin-common/ui/kit/text';
import { cardOf, rawCells } from 'tavrin-common/ui/lists/cards/cardOf';
import { confirmDoubts } from '../../base/dialogs/confirmDoubts';
import { fieldsRequired } from '../../rules/missingFields';
import { allowedValues } from '../../safety/taskTexts';
import { BatchFormStore } from '../../selection/BatchFormStore';
import { InspectionTaskReportActionCreator } from '../../selection/InspectionTaskReportActionCreator';
import { endBatch } from './batchEnd';
import { endWith, refuse, type SaveEnd, type SaveStep, setColumns } from './Save';

const INSPECTION = 'ServiceAssignmentElementValue';

/** An inspection value is of today, unless the technician has chosen another day for it. */
export const dateInspection: SaveStep = (save) => {
  const [loaded, day] = [save.record.loaded, save.entities].map(
    (entities) => entities[INSPECTION]?.ReportingDATE,
  );
  if (!day || day === loaded) setColumns(save, INSPECTION, { ReportingDATE: DateUtils.todayToEpochTime() });
  return undefined;
};

const isBlank = (value: unknown): boolean => !String(value ?? '').trim();

const shownList = () =>
  DetailStore.getChildFilterLayoutAndContent(DetailStore.getServiceAssignmentFilterGroupId() ?? '');

/** Says something of a task's value after the name of the task, as its row is called. */
function ofTask(key: string, say: (task: EntityMap) => string | undefined): string | undefined {
  const { layout, content } = shownList() ?? {};
  const row = content?.FilterRow?.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, key));
  if (!row || !layout) return say({});
  const said = say(recordsOfRow(row, layout));
  const { title } = cardOf(key, layout.ColumnList, rawCells(row), {});
  return said && title ? `${title}: ${said}` : said;
}

/** Says of a result that it lies outside the limits of its task, and which these are. It may be right all the same. */
function doubtAboutResult(task: EntityMap, typed: unknown): string | undefined {
  const { ServiceCheckListTask: limits = {}, ServiceCheckListResult: result } = task;
  const value = getParsedValue(result?.ResultType, typed);
  // The expected value is no limit.
  if (isMissing(value) || !checkValue(value, { ...limits, ExpectedValue: null }, result?.ResultType))
    return undefined;
  const unit = InspectionTaskStore.getMeasureDescription(String(task[INSPECTION]?.UnitCODE));
  const allowed = allowedValues(toTask(task), String(unit ?? ''));
  // The name of the task stands before this, with a colon.
  return text('Label_OutOfRange', 'Out of range.').replace(/\.?$/, ` (${allowed}).`);
}

/** Asks about a result that was typed into the form of its task and lies outside the limits. */
export const askFarResult: SaveStep = async ({ record: { changes }, entities }) => {
  const doubt = doubtAboutResult(entities, changes[`${INSPECTION}.ReportedValue`]);
  return (await confirmDoubts(doubt)) ? undefined : 'stopped';
};

/** Saves one set of values for all selected assignments. Every task needs one, beside those of the safety check. */
async function saveBatch(values: Readonly<Record<string, unknown>>): Promise<SaveEnd> {
  // The safety check has been made before the work.
  const ofSafety = await safetyTaskKeysOf(
    String(BatchFormStore.serviceAssignmentDetails[0]?.ServiceAssignmentID),
  );
  const rows = (shownList()?.content?.FilterRow ?? []).filter(
    (row) => !ofSafety.has(row.PrimaryKey.toUpperCase()),
  );
  const answered = new Set(Object.keys(values).map((key) => key.toUpperCase()));
  if (rows.some((row) => !answered.has(row.PrimaryKey.toUpperCase())) || Object.values(values).some(isBlank))
    return refuse(text('MessageBox_FieldsCantBeBlank', "Fields can't be blank."));
  const outcome = await InspectionTaskReportActionCreator.saveMultipleInspectionTask();
  return endBatch(
    outcome,
    text('MessageBox_FailedInspectionTaskUpdate', 'Failed to update inspection task report.'),
  );
}

export const inspectionList: SaveStep = async ({ record, isUpload }) => {
  if (record.view.list !== 'inspection') return undefined;
  const changed = InspectionTaskStore.getChangedInspectionItems();
  const values = Object.values(changed);
  const isBatch = record.route.rowLink === RowLinks.multipleInspectionTaskReportUpdate;
  const hasBlank = values.some(isBlank);
  if (hasBlank && !isBatch && !isUpload) return refuse(fieldsRequired());
  const invalid = InspectionTaskStore.getError();
  if (invalid && !(hasBlank && isBatch))
    return refuse(String(ofTask(invalid.key, () => messageOf(invalid.data))));
  const doubts = Object.entries(changed).map(([key, value]) =>
    ofTask(key, (task) => doubtAboutResult(task, value)),
  );
  if (!(await confirmDoubts(...doubts))) return 'stopped';
  if (isBatch) return saveBatch(changed);
  return endWith(record, await InspectionTaskActionCreator.saveInspectionItems(!isUpload));
};
