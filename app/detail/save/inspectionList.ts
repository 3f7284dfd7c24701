// What a save does with the value of an inspection task, and with those in a list.
import { InspectionTaskActionCreator } from 'tavrin-common/actions/InspectionTaskActionCreator';
import { safetyTaskKeysOf } from 'tavrin-common/api/safety/cachedTasks';
import { RowLinks } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { text } from 'tavrin-common/ui/kit/text';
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

/** Saves one set of values for all selected assignments. Every task needs one, beside those of the safety check. */
async function saveBatch(values: Readonly<Record<string, unknown>>): Promise<SaveEnd> {
  const list = DetailStore.getChildFilterLayoutAndContent(
    DetailStore.getServiceAssignmentFilterGroupId() ?? '',
  );
  // The safety check has been made before the work.
  const ofSafety = await safetyTaskKeysOf(
    String(BatchFormStore.serviceAssignmentDetails[0]?.ServiceAssignmentID),
  );
  const rows = (list?.content?.FilterRow ?? []).filter((row) => !ofSafety.has(row.PrimaryKey.toUpperCase()));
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
  if (invalid && !(hasBlank && isBatch)) return refuse(messageOf(invalid.data));
  if (isBatch) return saveBatch(changed);
  return endWith(record, await InspectionTaskActionCreator.saveInspectionItems(!isUpload));
};
