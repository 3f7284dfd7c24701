import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { EntityAPI } from 'tavrin-common/api/EntityAPI';
import { enteredValue } from 'tavrin-common/api/safety/taskChange';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { getChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { settleAll } from 'tavrin-common/common/utils/PromiseUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import type { BatchRefusal, Selection, ServiceAssignmentDetail } from './Batch';
import { BatchFormStore, type InspectedAssignment } from './BatchFormStore';
import { type BatchEnd, readBatchForm, writeOnce } from './batchForm';
import { InspectionTaskAPI } from './InspectionTaskAPI';
import { labelOf } from './MultipleSelectionAPI';
import { changesOfLists } from './taskValues';

const withParams = (assignment: ServiceAssignmentDetail): InspectedAssignment => ({
  ...assignment,
  childFilterParams: getChildFilterParameters(
    CalendarFilterStore.getLayout(),
    CalendarFilterStore.getSelectedFilterRow(String(assignment.ServiceAssignmentID)),
  ),
});

async function saveAll(): Promise<BatchEnd> {
  const { assignments } = readBatchForm();
  const filterGroupId = DetailStore.getServiceAssignmentFilterGroupId();
  const edits = InspectionTaskStore.getUnwrittenEdits();
  const invalid = edits.find(({ error }) => error);
  if (invalid) throw new Error(messageOf(invalid.error));
  const [first, ...further] = filterGroupId
    ? await Promise.all(
        assignments.map((assignment) => InspectionTaskAPI.readTaskList(assignment, filterGroupId)),
      )
    : [];
  if (!first) throw new Error('Invalid Parameters');
  const isOwn = (valueId: string): boolean => BatchFormStore.isWritten(valueId);
  const { changes, unlike, reported } = changesOfLists(edits.map(enteredValue), first, further, isOwn);
  const writes = changes.map((change) =>
    writeOnce(change.entityId, change.entityMap?.[VALUE]?.ReportedValue, () =>
      EntityAPI.saveToEntityCache(change),
    ),
  );
  await settleAll(writes).catch((cause: unknown) => {
    throw new Error('Failed to update inspection report.', { cause });
  });
  // What is typed during the save is saved with it, and what is written already is left out then.
  if (InspectionTaskStore.getUnwrittenEdits(new Set(edits)).length) return saveAll();
  return { isSaved: changes.length > 0, unlike: unlike.map(labelOf), reported: reported.map(labelOf) };
}

let isValidating = false;

/** One set of inspection values for all selected assignments: checked on the agenda, saved from the first one's list. */
export const InspectionTaskReportActionCreator = {
  /** Gives why the selection cannot be inspected at once. Otherwise it is kept for the form. 'running': a second tap. */
  async validateMultipleSelection(selection: Selection): Promise<BatchRefusal | 'running' | undefined> {
    if (isValidating) return 'running';
    // The rows are read first: the agenda may be loading again by the time the server has answered.
    const serviceAssignmentDetails = selection.map(withParams);
    isValidating = true;
    const refusal = await InspectionTaskAPI.validateAssignmentsForInspectionTasks(serviceAssignmentDetails);
    isValidating = false;
    if (!refusal) dispatch('VALIDATE_MULTIPLE_INSPECTION_TASK_DONE', { serviceAssignmentDetails });
    return refusal;
  },

  /** Keeps the values for the next sync point of each assignment. They stay in the form unless all are written. */
  saveMultipleInspectionTask: (): Promise<Outcome<BatchEnd>> =>
    announce(
      'InspectionTaskReportActionCreator - Failed to save multiple inspection task report: ',
      saveAll,
      ({ isSaved }) => {
        if (!isSaved) return;
        InspectionTaskStore.clearChangedInspectionItems();
        dispatch('SAVE_MULTIPLE_INSPECTION_TASK_REPORT_DONE');
      },
    ),
};
