import { EntityAPI } from 'tavrin-common/api/EntityAPI';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { RowLinks, ServiceReportStatus } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import { prepareEntityForCache } from 'tavrin-common/common/entities/uploadRecords';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import type { BatchRefusal, ServiceAssignmentDetail } from './Batch';
import { BatchFormStore } from './BatchFormStore';
import { labelOf } from './MultipleSelectionAPI';

/** The statuses of repair notes that were written. */
const NOTES_WRITTEN: readonly number[] = [10, 20, 30];
/** What every report of a batch is saved with: a draft whose notes are to be sent. */
const AS_DRAFT: EntityMap = {
  ServiceAssignment: { ServiceReportStatus: ServiceReportStatus.Draft },
  ServiceRepairNotebook: { Status: 20 },
};

const hasReport = (reportStatus: unknown, notesStatus: unknown, notes: unknown): boolean =>
  ParseUtils.parseInt(reportStatus) >= ServiceReportStatus.Draft ||
  NOTES_WRITTEN.includes(ParseUtils.parseInt(notesStatus)) ||
  !StringUtils.isNullOrEmptyOrNULLString(notes);

/** One service report for several assignments. */
export const ServiceReportAPI = {
  /** The assignments must be of one order, and none may have a report yet. */
  validateAssignmentsForServiceReport(
    assignments: readonly ServiceAssignmentDetail[],
  ): BatchRefusal | undefined {
    if (new Set(assignments.map(({ ServiceOrderHeadID }) => ServiceOrderHeadID)).size !== 1)
      return { reason: 'not allowed' };
    const reported = assignments
      .filter((row) => hasReport(row.ServiceReportStatus, row.RepairNotebookStatus, row.TextData))
      .map(labelOf);
    return reported.length ? { reason: 'exists', assignments: reported } : undefined;
  },

  /**
   * Lays what was entered in the form over one assignment's own records, and keeps them on the device. Gives false when the
   * assignment was reported since it was selected: its report stays as it is.
   */
  async saveServiceReport(
    { ServiceAssignmentID, ServiceAssignmentElementID }: ServiceAssignmentDetail,
    entered: EntityMap,
    { maintables, subtables }: DialogDefinition,
    filterGroupId: string,
  ): Promise<boolean> {
    // Without its notebook the job would get a second one.
    const { Entity, CacheStatus } = await EntityAPI.fetchToWrite(
      ['ServiceRepairNotebook'],
      maintables.table,
      subtables.table,
      String(ServiceAssignmentID),
      ServiceAssignmentElementID ? String(ServiceAssignmentElementID) : null,
    );
    const { ServiceAssignment: own, ServiceRepairNotebook: notes } = Entity;
    const isOfThisForm = BatchFormStore.isWritten(String(ServiceAssignmentID));
    if (!isOfThisForm && hasReport(own?.ServiceReportStatus, notes?.Status, notes?.TextData)) return false;
    const entities = mergeEntityMaps(Entity, entered);
    const change = prepareEntityForCache({
      mainTableAttributes: maintables.table['@attributes'],
      currentEntities: mergeEntityMaps(entities, AS_DRAFT),
      cacheStatus: CacheStatus,
      childFilterParamsObj: { P0: entities.ServiceAssignment?.PrimaryKey },
      filterGroupId,
    });
    if (!change || !entities.ServiceAssignment)
      throw new Error(`Assignment ${ServiceAssignmentID} lacks its record`);
    // An assignment that was made on this device goes on waiting for its order. The link says what a sync point sends.
    const report: EntityUpload = {
      ...change,
      known: CacheStatus === 'CACHED_NEW' ? undefined : Entity,
      parentQueueId: undefined,
      linkEntityName: RowLinks.serviceErrorReport,
    };
    await sendOtherSaveFirst(report);
    await EntityAPI.saveToEntityCache(report);
    return true;
  },

  /** Begins to send the assignment's changes if the service report is a sync point. What fails goes on waiting. */
  processServiceReportSyncPoint(assignmentId: string): void {
    if (!SettingsStore.getServiceErrorReport()) return;
    uploadPendingChanges([assignmentId]).catch((error: unknown) =>
      LoggerUtils.logZelkError('[ServiceReportAPI - processServiceReportSyncPoint]', error),
    );
  },
};
