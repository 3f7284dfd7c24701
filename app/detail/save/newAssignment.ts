// The upload of a new order, request or operation, and of an assignment that the transaction manager has opened.

import {
  isCreationMode,
  ServiceAssignmentEntityActionCreator,
} from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import type { CreationMode } from 'tavrin-common/api/newwork/NewWork';
import { goesWithCreation, takesCorrections } from 'tavrin-common/api/newwork/waitingCreations';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { MenuItemTypes, RowLinks } from 'tavrin-common/common/constants';
import type { EntityListItem } from 'tavrin-common/common/records/uploads';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { text } from 'tavrin-common/ui/kit/text';
import { requestName, sayUploading } from '../../base/kit/sayUploading';
import { PrepareEntityUtils } from '../../rules/PrepareEntityUtils';
import { wayToOrder } from '../notices/orderOffline';
import { isNew } from '../OpenRecord';
import { ASSIGNMENT, isOfNewOrder, removeServiceRepairNotebook } from './assignment';
import { correctedRequest, correctTransaction } from './correction';
import { labelsOf } from './formRules';
import { changedColumns, endWith, refuse, type Save, type SaveEnd, type SaveStep, setColumns } from './Save';

const NEW_ORDERS: readonly unknown[] = [RowLinks.createWorkOrder, RowLinks.createWorkRequest];

/** Lists the form's records as the request takes them, the order under the key by which its assignment names it. */
function listOf(save: Save): EntityListItem[] {
  const { route, loaded } = save.record;
  removeServiceRepairNotebook(save);
  const orderId = save.entities[ASSIGNMENT]?.ServiceOrderHeadID;
  if (orderId && save.entities.ServiceOrderHead)
    setColumns(save, 'ServiceOrderHead', { PrimaryKey: orderId });
  if (NEW_ORDERS.includes(route.rowLink)) return PrepareEntityUtils.prepareWorkOrderEntities(save.entities);
  return route.rowLink === RowLinks.createAssignmentFromDetail
    ? PrepareEntityUtils.prepareWorkOrderOperationEntities(save.entities, loaded)
    : PrepareEntityUtils.prepareServiceAssignmentEntities(save.entities);
}

function workOf(save: Save, mode: CreationMode) {
  const entities = listOf(save);
  const { changes, place } = save.record;
  const typed = { place: place.entries, entries: changes };
  return { mode, entityName: ASSIGNMENT, entities, currentEntities: save.entities, typed };
}

/** Refuses an operation without an order. It comes before all other fields: the order's customer decides which machines are offered. */
export const orderOfWork: SaveStep = ({ record, entities }) =>
  isCreationMode(record.route.rowLink) && isNew(record) && !entities[ASSIGNMENT]?.ServiceOrderHeadID
    ? refuse(
        [
          text('MessageBox_WorkOrderRequired', 'Choose the work order that the operation belongs to.'),
          wayToOrder(),
        ]
          .filter(Boolean)
          .join(' '),
      )
    : undefined;

/** Saves new work and queues it at once: unlike other records it waits for no sync point, which are all its own. */
export const createWork: SaveStep = async (save) => {
  const { rowLink, filterGroupId = '' } = save.record.route;
  if (!isCreationMode(rowLink) || !isNew(save.record)) return undefined;
  const work = { ...workOf(save, rowLink), filterGroupId };
  const saved = await ServiceAssignmentEntityActionCreator.saveEntity(work);
  if (saved.ok && rowLink === RowLinks.createWorkRequest) sayUploading(requestName());
  return endWith(save.record, saved);
};

/** Saves the work that takes the place of a refused order in the agenda, and finishes that. */
async function replaceWork(save: Save, mode: CreationMode, requestId: string): Promise<SaveEnd> {
  const { record } = save;
  const agenda = NavigationStore.findEntry(MenuItemTypes.calendarfilter);
  const work = workOf(save, mode);
  const replaces = {
    refused: ViewTransactionStore.refusedEntities,
    made: save.entities,
    requestId,
  };
  const filterGroupId = agenda?.filter['@attributes'].id ?? '';
  const saved = await ServiceAssignmentEntityActionCreator.saveEntity({ ...work, filterGroupId, replaces });
  if (!saved.ok) return endWith(record, saved);
  ViewTransactionStore.clearItemsForDeleteAndCreateNewEntities();
  await endWith(record, await ViewTransactionActionCreator.finishReplacement(requestId));
  // The form is left either way: another Save would make the order a second time.
  return 'leave';
}

/** Corrects the refused request of new work, unless that has to be made anew. */
export const correctWork: SaveStep = (save) => {
  const { rowLink, orrexRequestTableId: id } = save.record.route;
  if (!id || !isCreationMode(rowLink)) return undefined;
  if (ViewTransactionStore.isDeleteAndCreateNewEntitiesConfirmed) return replaceWork(save, rowLink, id);
  listOf(save); // this also ties the records to each other
  const request = correctedRequest(save);
  return request && correctTransaction(save, request);
};

/** Refuses what only its creation could have told the office of a new order, once that has left: a part of it would arrive. */
export const orderHasLeft: SaveStep = async (save) => {
  const { record } = save;
  if (!isOfNewOrder(record) || correctedRequest(save)?.id) return undefined;
  const late = changedColumns(record).filter(goesWithCreation);
  const stored = late.length && (await LocalCache.getEntityUpload(record.route.primaryKey ?? ''));
  if (!late.length || (stored && (await takesCorrections(stored)))) return undefined;
  return refuse(
    text(
      'MessageBox_OrderHasLeft',
      'This order is on its way to the office, or there already. This can no longer be changed: {0}. Make a new order, and delete this one. If it cannot be deleted, or comes back, ask the office to take it away.',
      labelsOf(late),
    ),
  );
};
