import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { logged } from 'tavrin-common/common/device/logged';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { convertMapToEntityAll } from 'tavrin-common/common/entities/entityMaps';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import type { BatchRefusal } from './Batch';
import { BatchSaveError, readBatchForm, writeOnce } from './batchForm';
import { labelOf } from './MultipleSelectionAPI';
import { MultipleSelectionStore } from './MultipleSelectionStore';
import { ServiceReportAPI } from './ServiceReportAPI';

async function saveAll(filterGroupId: string): Promise<void> {
  const { dialog, assignments } = readBatchForm();
  const entered = convertMapToEntityAll(DetailStore.getDeltaEntityData());
  const saves = await Promise.allSettled(
    assignments.map((assignment) => {
      const id = String(assignment.ServiceAssignmentID);
      return writeOnce(id, entered, async () => {
        await logged('ServiceReportAPI - saveServiceReport', () =>
          ServiceReportAPI.saveServiceReport(assignment, entered, dialog, filterGroupId),
        );
        ServiceReportAPI.processServiceReportSyncPoint(id);
      });
    }),
  );
  const failed = assignments.filter((_, index) => saves[index]?.status === 'rejected');
  if (failed.length)
    throw new BatchSaveError('Failed to update service report of some assignments.', failed.map(labelOf));
}

/** One service report for all selected assignments: checked on the agenda, saved from the first one's form. */
export const ServiceReportActionCreator = {
  /** Gives why the selection cannot have one report. Otherwise it is kept for the form. */
  validateMultipleSelection(): BatchRefusal | undefined {
    const { serviceAssignmentDetails } = MultipleSelectionStore;
    const refusal = ServiceReportAPI.validateAssignmentsForServiceReport(serviceAssignmentDetails);
    if (!refusal) dispatch('VALIDATE_MULTIPLE_SERVICE_REPORT_DONE', { serviceAssignmentDetails });
    return refusal;
  },

  /** Saves the form's entries for each assignment. `failedUpdatesOf` the error names those that are not saved. */
  saveMultipleServiceReport: (filterGroupId: string): Promise<Outcome> =>
    announce('ServiceReportActionCreator - Failed to save multiple service report: ', () =>
      saveAll(filterGroupId),
    ),
};
