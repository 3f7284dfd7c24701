import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { logged } from 'tavrin-common/common/device/logged';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { convertMapToEntityAll } from 'tavrin-common/common/entities/entityMaps';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import type { BatchRefusal, Selection, ServiceAssignmentDetail } from './Batch';
import { type BatchEnd, BatchSaveError, readBatchForm, writeOnce } from './batchForm';
import { labelOf } from './MultipleSelectionAPI';
import { ServiceReportAPI } from './ServiceReportAPI';

async function saveAll(filterGroupId: string): Promise<BatchEnd> {
  const { dialog, assignments } = readBatchForm();
  const entered = convertMapToEntityAll(DetailStore.getDeltaEntityData());
  const save = async (assignment: ServiceAssignmentDetail) => {
    const id = String(assignment.ServiceAssignmentID);
    const isSaved = await writeOnce(id, entered, async () => {
      const isWritten = await logged('ServiceReportAPI - saveServiceReport', () =>
        ServiceReportAPI.saveServiceReport(assignment, entered, dialog, filterGroupId),
      );
      if (isWritten) ServiceReportAPI.processServiceReportSyncPoint(id);
      return isWritten;
    });
    return isSaved ? 'saved' : 'reported';
  };
  const ends = await Promise.all(assignments.map((each) => save(each).catch(() => 'failed')));
  const endedAs = (end: string) => assignments.filter((_, index) => ends[index] === end).map(labelOf);
  const failed = endedAs('failed');
  if (failed.length) throw new BatchSaveError('Failed to update service report of some assignments.', failed);
  return { isSaved: ends.includes('saved'), reported: endedAs('reported') };
}

/** One service report for all selected assignments: checked on the agenda, saved from the first one's form. */
export const ServiceReportActionCreator = {
  /** Gives why the selection cannot have one report. Otherwise it is kept for the form. */
  validateMultipleSelection(serviceAssignmentDetails: Selection): BatchRefusal | undefined {
    const refusal = ServiceReportAPI.validateAssignmentsForServiceReport(serviceAssignmentDetails);
    if (!refusal) dispatch('VALIDATE_MULTIPLE_SERVICE_REPORT_DONE', { serviceAssignmentDetails });
    return refusal;
  },

  /** Saves the form's entries for each assignment. `failedUpdatesOf` the error names those that are not saved. */
  saveMultipleServiceReport: (filterGroupId: string): Promise<Outcome<BatchEnd>> =>
    announce('ServiceReportActionCreator - Failed to save multiple service report: ', () =>
      saveAll(filterGroupId),
    ),
};
