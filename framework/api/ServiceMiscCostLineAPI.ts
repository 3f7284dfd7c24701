import { removeRecord } from '../common/cache/removeRecord';
import { ServiceLineMiscCostStatuses as Statuses } from '../common/constants';
import type { EntityRecord, EntityUpload } from '../common/records/uploads';
import { LeftPanelLocalStorage } from '../common/storage/LeftPanelLocalStorage';
import { ServiceLineInternalNumberLocalStorage } from '../common/storage/ServiceLineInternalNumberLocalStorage';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { EntityService } from '../services/EntityService';
import { sendRecord } from './assignmentRecords';
import { type CostLines, submitCosts, withPendingCosts } from './costs/costApproval';
import { COST_RECORD, readCostRecords } from './costs/readCosts';

/** Miscellaneous costs as records of their own, which the feature UseTkw402MiForMiscCost asks for. */
export const ServiceMiscCostLineAPI = {
  /** Gives a new, unsaved line of the open assignment. */
  async createEntity(entityName: string = COST_RECORD): Promise<EntityRecord> {
    const assignment = LeftPanelLocalStorage.serviceAssignmentData.get();
    return {
      ...(await EntityService.newRecord(entityName)),
      ServiceAssignmentID: assignment?.serviceAssignmentID ?? null,
      ReferenceOrderLineNumber: assignment?.serviceAssignmentNumber ?? null,
      TechnicianCRMUserID: UserLocalStorage.getCrmUserId() ?? null,
      InternalLineNumber:
        ServiceLineInternalNumberLocalStorage.generateNewInternalNumberForServiceLineStorage(),
      MiscCostStatus: Statuses.Preliminary,
    };
  },

  /** Saves the change and queues its line. */
  saveEntity: (change: EntityUpload): Promise<void> => sendRecord(COST_RECORD, change),

  /** Removes a line. One that the server may have shows as deleted until its removal arrives. */
  entityRemove(change: EntityUpload): Promise<void> {
    const line = {
      PrimaryKey: change.entityId,
      ...change.entityMap?.[COST_RECORD],
      MiscCostStatus: Statuses.Deleted,
    };
    return removeRecord(
      { ...change, entityName: COST_RECORD, entityMap: { ...change.entityMap, [COST_RECORD]: line } },
      ({ entityId }, write) => EntityService.remove(COST_RECORD, entityId, write),
    );
  },

  /** `widen`: lines that wait for approval are pending too. Never rejects. */
  fetchPendingServiceMiscCostLinesByServiceAssignmentID: async (
    assignmentId: string,
    widen = false,
  ): Promise<CostLines> => withPendingCosts((await readCostRecords(assignmentId)).records, widen),
  submitServiceMiscCostLineForApproval: (lines: readonly EntityRecord[] = []): Promise<void> =>
    submitCosts(COST_RECORD, lines),
};
