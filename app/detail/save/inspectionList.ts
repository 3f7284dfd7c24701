// What a save does with the value of an inspection task, and with those in a list.
import { InspectionTaskActionCreator } from 'tavrin-common/actions/InspectionTaskActionCreator';
import { safetyTaskKeysOf } from 'tavrin-common/api/safety/cachedTasks';
import { RowLinks } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { text } from 'tavrin-common/ui/kit/text';
import { cardOf, rawCells } from 'tavrin-common/ui/lists/cards/cardOf';
import { fieldsRequired } from '../../rules/missingFields';
import { BatchFormStore } from '../../selection/BatchFormStore';
import { InspectionTaskReportActionCreator } from '../../selection/InspectionTaskReportActionCreator';
import { endBatch } from './batchEnd';
import { endWith, refuse, type SaveEnd, type SaveStep, setColumns } from './Save';

const INSPECTION = 'ServiceAssignmentElementValue';

/** An inspection value is of today, unless the technician has chosen another day for it. */
export const dateInspection: SaveStep = (save) => {
  if (save.record.table !== INSPECTION) return undefined;
  const [loaded, day] = [save.record.loaded, save.entities].map(
    (entities) => entities[INSPECTION]?.ReportingDATE,
  );
  if (!day || day === loaded) setColumns(save, INSPECTION, { ReportingDATE: DateUtils.todayToEpochTime() });
  return undefined;
};

const isBlank = (value: unknown): boolean => !String(value ?? '').trim();

const shownList = () =>
  DetailStore.getChildFilterLayoutAndContent(DetailStore.getServiceAssignmentFilterGroupId() ?? '');

/** Says of a wrong value which task it was entered for, as that one's row is called. */
function faultText({ key, data }: { readonly key: string; readonly data: unknown }): string {
  const { layout, content } = shownList() ?? {};
  const row = content?.FilterRow?.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, key));
  const task = row && layout && cardOf(key, layout.ColumnList, rawCells(row), {}).title;
  return task ? `${task}: ${messageOf(data)}` : messageOf(data);
}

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
  if (invalid && !(hasBlank && isBatch)) return refuse(faultText(invalid));
  if (isBatch) return saveBatch(changed);
  return endWith(record, await InspectionTaskActionCreator.saveInspectionItems(!isUpload));
};
