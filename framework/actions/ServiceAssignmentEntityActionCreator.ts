import { entityListOf } from '../api/entityLists';
import type { CreationMode, NewWork } from '../api/newwork/NewWork';
import { saveNewWork } from '../api/newwork/saveNewWork';
import { hasNoPendingMiscCostAndTimeReport } from '../api/pendingReports';
import { ServiceAssignmentDefaultValues } from '../api/ServiceAssignmentDefaultValues';
import { ServiceErrorReportAPI } from '../api/ServiceErrorReportAPI';
import { LocalCache } from '../common/cache/LocalCache';
import { RowLinks } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { EntityDefaultValues } from '../common/entities/EntityDefaultValues';
import type { RefusedRequest } from '../common/entities/standing';
import type { EntityListItem, EntityMap, EntityUpload } from '../common/records/uploads';
import { LeftPanelLocalStorage } from '../common/storage/LeftPanelLocalStorage';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { messageOf } from '../core/messageOf';
import { closingOf } from '../services/assignments/closing';
import { MultipleEntityService } from '../services/MultipleEntityService';
import { LastAssignmentStore } from '../stores/LastAssignmentStore';
import { announce, type Outcome } from './announce';
import { announceWrite } from './entities/announceWrite';
import { openRecord } from './entities/openRecord';

const NAME = 'ServiceAssignmentEntityActionCreator';

/** The URL segment of each kind of new work. An added operation has none. */
const PATHS: Readonly<Record<CreationMode, readonly string[]>> = {
  [RowLinks.createWorkOrder]: ['WorkOrder'],
  [RowLinks.createWorkRequest]: ['WorkRequest'],
  [RowLinks.createAssignment]: [],
  [RowLinks.createAssignmentFromDetail]: [],
};

export const isCreationMode = (rowLink: unknown): rowLink is CreationMode =>
  Object.hasOwn(PATHS, String(rowLink));

/** The assignment whose order a further operation joins: the open one, or the one that the agenda proposes. */
function lastAssignmentFor(mode: CreationMode): EntityMap {
  if (mode === RowLinks.createAssignmentFromDetail) return LastAssignmentStore.getEntities();
  return mode === RowLinks.createAssignment ? LastAssignmentStore.getProposal() : {};
}

/** Reads the template and gives its records keys of their own, by which they name each other. */
async function readTemplate(mode: CreationMode, entityName: string): Promise<EntityListItem[]> {
  const path = PATHS[mode];
  const list = EntityDefaultValues.updateMultipleEntityDefaultValues(
    await MultipleEntityService.create(entityName, {}, path),
  );
  return path.length
    ? EntityDefaultValues.updateServiceOrderHeadValues(list)
    : EntityDefaultValues.updateServiceAssignmentValues(list);
}

const update = (operation: string, write: () => Promise<void>): Promise<Outcome> =>
  announceWrite('UPDATE', `${NAME} - ${operation}`, write);

/** New work orders, work requests and operations; the service report; the completion of an assignment. */
export const ServiceAssignmentEntityActionCreator = {
  /** Opens the form's new records. With `notify` off the template is only read, which keeps it for work offline. */
  createEntity(mode: CreationMode, entityName = 'ServiceAssignment', notify = true) {
    const what = `${NAME} - createEntity`;
    const failed = (error: Error): void => dispatch('CREATE_SERVICEASSIGNMENTENTITY_FAILED', { error });
    if (!notify) return announce(what, () => readTemplate(mode, entityName), undefined, failed);
    const selected = LeftPanelLocalStorage.serviceAssignmentData.get();
    return openRecord.announce({
      what,
      async work() {
        const template = await readTemplate(mode, entityName);
        const user = UserLocalStorage.crmUser.get();
        const last = lastAssignmentFor(mode);
        return [
          ...ServiceAssignmentDefaultValues.setupDefaultValue(template, mode, user, selected, last),
          ...entityListOf(last, 'ServiceOrderHead', 'ServiceOrderHeadAddress'),
        ];
      },
      done: (entityData) =>
        dispatch('CREATE_SERVICEASSIGNMENTENTITY_DONE', { entityName, entityData, rowLink: mode }),
      failed,
    });
  },
  /** Makes the records that take the place of a refused order or request. `ViewTransactionStore` keeps them. */
  createEntityFromTransaction: (mode: CreationMode, entityName = 'ServiceAssignment') =>
    announce(
      `${NAME} - createEntityFromTransaction`,
      async () => {
        const template = await readTemplate(mode, entityName);
        return ServiceAssignmentDefaultValues.setupDefaultValue(
          template,
          mode,
          UserLocalStorage.crmUser.get(),
        );
      },
      (entityData) => dispatch('CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE', { entityData }),
      (error) => dispatch('CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED', { error }),
    ),

  /** Saves new work on the device and queues its creation. */
  saveEntity(work: NewWork): Promise<Outcome> {
    const isOfTransaction = work.replaces && PATHS[work.mode].length > 0;
    return announce(
      `${NAME} - saveEntity`,
      () => saveNewWork(work),
      () =>
        isOfTransaction
          ? dispatch('SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE')
          : dispatch('SAVE_MULTIPLE_ENTITY_DONE', { result: 'DONE' }),
      (error) =>
        dispatch(
          isOfTransaction ? 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED' : 'SAVE_MULTIPLE_ENTITY_FAILED',
          {
            error: messageOf(error, 'Error in saveEntity method'),
          },
        ),
    );
  },

  /** Lets the server forget the failed transaction of a service line. */
  ignoreEntityError: (change: EntityUpload, refused: readonly RefusedRequest[] = []) =>
    update('ignoreEntityError', async () => {
      await ServiceErrorReportAPI.ignoreEntityError(change);
      for (const { id } of refused) if (id) dispatch('DELETE_TRANSACTIONS_SUCCESS', id);
    }),

  // This app uses nothing of what follows.

  /**
   * Keeps the order to complete an assignment, which a sync point sends after all that was saved before it. `change` is
   * the status change that it follows.
   */
  completeAssignmentInCache: (assignmentId: string, change: Partial<EntityUpload>): Promise<Outcome> =>
    announce(`${NAME} - completeAssignmentInCache`, async () => {
      await LocalCache.upsertEntityAndMergeEntityMap(closingOf(assignmentId, change));
    }),
  /** Sends the service report of the form with its repair notes. `isResubmit`: the notebook was sent before. */
  submitErrorReportAndRepairNote: (change: EntityUpload, isResubmit: boolean) =>
    update('submitErrorReportAndRepairNote', () =>
      ServiceErrorReportAPI.submitErrorReportAndRepairNote(change, isResubmit),
    ),
  /** Sends the report's records without the assignment. */
  updateServiceReport: (change: EntityUpload) =>
    update('updateServiceReport', () => ServiceErrorReportAPI.updateServiceReport(change)),
  hasNoPendingMiscCostAndTimeReport,
};
