// What is kept under "ServiceAssignment": new work, a job's report and its order's number, and changes of its status.

import { toCachedTransaction } from '../../../common/cache/uploadRows';
import { dispatch } from '../../../common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { EntityUpload } from '../../../common/records/uploads';
import { StringUtils } from '../../../common/utils/StringUtils';
import { ServiceAssignmentService } from '../../../services/ServiceAssignmentService';
import { ViewTransactionService } from '../../../services/ViewTransactionService';
import { finishRemoval } from '../../cancel/newWork';
import { entityListOf } from '../../entityLists';
import { isToBeCreated, sendWaitingCreation } from '../../newwork/waitingCreations';
import { ServiceErrorReportAPI, sendAssignment, sendNotes } from '../../ServiceErrorReportAPI';
import { ServiceOrderHeadAPI, sendOrderNumber } from '../../ServiceOrderHeadAPI';
import { anyRecord } from './anyRecord';
import {
  type Correction,
  correctBy,
  correctRecord,
  correctWith,
  type Kind,
  type Sender,
  type Table,
} from './Kind';

/**
 * ORDER builds on these two, so a correction of any of the three creations needs both.
 */
const OPERATION = ['ServiceAssignment', 'ServiceAssignmentElement'] as const;
const ORDER = [...OPERATION, 'ServiceOrderHead'] as const;

/**
 * `needed` must be there, while `others` may be missing. The body of the request is made from the
 * list built here, so the OperationService that AddOperation adds to its `tables` later is let in
 * but is not part of that body.
 */
function creation(kind: string, needed: readonly Table[], ...others: readonly Table[]): Correction {
  const tables = [...needed, ...others];
  return { tables, needed, correct: correctBy(kind, (records) => entityListOf(records, ...tables)) };
}

/** The tables of a job's own record, each with a request that carries it alone. */
const ALONE = {
  ServiceAssignment: sendAssignment(),
  ServiceRepairNotebook: sendNotes(),
  ServiceOrderHead: sendOrderNumber,
};
/** Corrects a request that carries this table. The others follow by requests of their own. */
function ofJob(carried: keyof typeof ALONE, correct: Correction['correct']): Correction {
  // Takes out the carried table, which would otherwise be sent twice: for ServiceRepairNotebook,
  // the assignment and the order's number are left as requests of their own.
  const { [carried]: _, ...others } = ALONE;
  // Changes to all three tables are accepted, whichever of them the refused request carried.
  return { tables: Object.keys(ALONE) as Table[], others, correct };
}
/**
 * Only the function is taken. The single table that correctRecord names is dropped, because ofJob
 * names the tables itself.
 */
const { correct: correctReport } = correctRecord('AddServiceErrorReport', 'ServiceAssignment');
const { correct: correctNotes } = correctRecord('UpdateServiceRepairNotebook', 'ServiceRepairNotebook');
/**
 * This request needs the keys of the assignment and its element beside the record. The
 * assignment's key falls back to the queue's id, a missing element to an empty text and a missing
 * order to an empty record.
 */
const correctOrderNumber = correctWith((requestId, records, queue) =>
  ViewTransactionService.editFailedUpdateMCOTransaction(
    String(records.ServiceAssignment?.PrimaryKey ?? queue.queueId),
    String(records.ServiceAssignmentElement?.PrimaryKey ?? ''),
    requestId,
    records.ServiceOrderHead ?? {},
    queue,
  ),
);

const sendReport: Sender = (change) => {
  // Dispatched before the report is submitted, with the change both as a cached transaction and as
  // the record itself.
  if (IsFeatureEnabled('AllowAppendSignOffEventsInRepairNotes'))
    dispatch('SET_APPEND_SIGN_OFF_UPON_COMPLETION', {
      appendSignOffUponCompletion: { currentCacheItem: toCachedTransaction(change), cache: change },
    });
  return ServiceErrorReportAPI.submitServiceErrorReportWithNotes(change);
};

/**
 * Works on a copy: the filter parameters are emptied and the link parameters replaced by the
 * status "Sent", while the caller's change stays as it was.
 */
const sendReportAtOnce = (isResubmit: boolean) => (change: EntityUpload) =>
  ServiceErrorReportAPI.submitErrorReportAndRepairNote(
    { ...change, childFilterParams: {}, linkEntityParams: { params: { serviceErrorReportStatus: 'Sent' } } },
    isResubmit,
  );

/**
 * The first entry that fits is used, so the order matters. Work still to be created stands before
 * the report, so that new work with notes is created and not sent as a report on a job.
 */
const KINDS: readonly Kind[] = [
  // A status change and a new date are records beside the assignment's own. The former has its request in P1.
  {
    // Must stay ahead of the next entry: the id of a status change is no GUID either, so it would
    // be taken for a new date.
    fits: ({ childFilterParams }) => Array.isArray(childFilterParams.P1),
    send: ServiceAssignmentService.uploadAssignmentStatus,
  },
  {
    fits: ({ entityId }) => !StringUtils.isGUID(entityId),
    send: ServiceAssignmentService.rescheduleAssignment,
  },
  {
    fits: isToBeCreated,
    send: sendWaitingCreation,
    corrections: {
      AddOperation: {
        ...creation('AddOperation', OPERATION),
        tables: [...OPERATION, 'OperationService'],
      },
      AddWorkOrder: creation('AddWorkOrder', ORDER, 'ServiceOrderHeadAddress'),
      AddWorkRequest: creation('AddWorkRequest', ORDER, 'ServiceOrderHeadAddress'),
    },
  },
  {
    // Stands before the report, so a change linked to the order comes here even if it holds notes.
    fits: ({ linkEntityName }) => linkEntityName === 'ServiceOrderHead',
    send: ServiceOrderHeadAPI.updateCustomerOrderNumber,
    update: ServiceOrderHeadAPI.updateCustomerOrderNumber,
    corrections: { UpdateMCO: ofJob('ServiceOrderHead', correctOrderNumber) },
  },
  {
    // A notebook record is enough, even with empty text, whereas the assignment rule in
    // transactionKinds.ts asks for text.
    fits: ({ entityMap, linkEntityName }) =>
      linkEntityName === 'ServiceErrorReport' || entityMap.ServiceRepairNotebook,
    send: sendReport,
    // Of a report whose notebook the server knows, only what was refused is repeated.
    create: sendReportAtOnce(false),
    update: sendReportAtOnce(true),
    corrections: {
      AddServiceReport: ofJob('ServiceAssignment', correctReport),
      UpdateServiceReport: ofJob('ServiceAssignment', correctReport),
      UpdateServiceRepairNotebook: ofJob('ServiceRepairNotebook', correctNotes),
    },
  },
];

/**
 * anyRecord has no `fits` and so takes whatever is left; placed earlier, it would hide the entries
 * behind it. `remove` follows the spread to replace the one that anyRecord brings.
 */
export const jobRecord: readonly Kind[] = [...KINDS, anyRecord].map((kind) => ({
  ...kind,
  remove: finishRemoval,
}));
