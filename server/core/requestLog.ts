/*
 * Shows clients what became of the requests that were passed on to the back office. Lists start
 * from newestFirst, which narrows the user's requests by status and date, and rowOf turns each
 * request into a row with the numbers and names that people know. Other routes look up single
 * requests, the data sent with them, or the lines of a job that are not yet reported. Nothing is
 * changed here.
 */
import { TransactionStatus } from 'tavrin-common/common/constants/sync';
import type { Call, Resources } from '../Demo';
import { bodyOf, isFields, parameter, requiredParameter } from '../http/input';
import { JoinedRow } from '../lists/JoinedRow';
import { pageOf } from '../lists/page';
import type { Store } from '../store/Store';
import type { Fields, StoredRecord } from '../store/Table';
import { requestStatus } from '../writes/BackOffice';
import { requestName } from '../writes/requestType';
import { utcText } from './baseData';
import { requestOf } from './requestRepair';
import { safetyTasks } from './safety';

const statuses = Object.values(TransactionStatus);
/**
 * Compares as text, so a status stored as a number is found as well. An unknown status goes by the
 * name of created.
 */
const statusName = (status: unknown): string =>
  statuses.find(({ id }) => id === String(status))?.value ?? TransactionStatus.created.value;

/** Clients ask by number or by name; "0" means all. */
function hasStatus({ RequestStatus }: StoredRecord, wanted: string | undefined): boolean {
  // A missing or unknown status finds nothing and then lets every request pass, as "0" does.
  const status = statuses.find(({ id, value }) => id === wanted || value === wanted);
  return !status || status === TransactionStatus.all || status.id === String(RequestStatus);
}

/** The numbers by which people know what a request is about. Received goods belong to no job: their line names its own order. */
function numbersOf(store: Store, request: StoredRecord, row: JoinedRow) {
  // The request names a table and a key, which lead to the record that it is about. That record's
  // own numbers count only where the joined row has null or undefined.
  const record = store.find(String(request.TableID))?.get(request.Key);
  return {
    order: row.value('ServiceOrderHead.OrderNumber') ?? record?.OrderNumber,
    operation: row.value('ServiceAssignment.ServiceAssignmentNumber') ?? record?.LineNumber,
  };
}

function rowOf(store: Store, request: StoredRecord): Fields {
  const row = new JoinedRow(store, 'ORREXRequestTable', request);
  // Stays undefined for a request without a known element, and the row then shows no element
  // number.
  const element = store.table('ServiceAssignmentElement').get(request.ElementID);
  // An inspection is part of a visit, and stands under the number that the visit's card shows.
  const visit = Number(element?.ElementType) === 5 ? row.record('ServiceAssignmentElement') : element;
  const { order, operation } = numbersOf(store, request, row);
  // Only failed requests can be edited or sent again. Cancelling is open to pending ones too.
  const isFailed = request.RequestStatus === requestStatus.failed;
  // Assignment joins the numbers that exist: order 4711, operation 10 and element 2 give
  // "4711-10-2". Without an operation the element's number is left out as well, so "4711" remains.
  return {
    TransactionType: request.TransactionType,
    TableID: request.TableID,
    Key: request.Key,
    ServiceAssignmentID: request.ServiceAssignmentID,
    ElementID: request.ElementID,
    EquipmentID: row.value('ServiceAssignment.EquipmentID'),
    RequestStatus: statusName(request.RequestStatus),
    ORREXRequestTableID: request.PrimaryKey,
    CreateDate: utcText(Number(request.CreateDATE)),
    // Work that was refused has no numbers yet, or only that of the order which it was to join.
    Assignment: [order, operation, operation && visit?.ElementNumber].filter(Boolean).join('-'),
    Request: requestName(request.TransactionType),
    ElementStatus: request.ElementStatus,
    ResponseErrorMessage: request.ResponseErrorMessage ?? '',
    CanEdit: isFailed,
    CanResend: isFailed,
    CanCancel: isFailed || request.RequestStatus === requestStatus.pending,
  };
}

/** The log of what was passed on to the back office. */
export const requestLog: Resources = (server, demo) => {
  const { store, backOffice } = demo;

  // Sorting works in place, but on the new array that filter has made, so the back office's own
  // order stays untouched.
  const newestFirst = (c: Call): readonly StoredRecord[] =>
    backOffice
      .requestsOf(c.var.user)
      .filter((request) => hasStatus(request, parameter(c, 'SelectedTransactionStatus')))
      .filter(({ CreateDATE }) => {
        // Both bounds are times in milliseconds and belong to the range. A missing one counts as
        // 0, which as a start excludes nothing and as an end means that there is none.
        const [from, to] = ['FromDate', 'ToDate'].map((name) => Number(parameter(c, name) ?? 0));
        return Number(CreateDATE) >= (from ?? 0) && (!to || Number(CreateDATE) <= to);
      })
      .sort((a, b) => Number(b.CreateDATE) - Number(a.CreateDATE));
  server.get('/Transaction/GetAssignmentTransactionList', (c) => {
    const requests = newestFirst(c).filter((request) => {
      const row = new JoinedRow(store, 'ORREXRequestTable', request);
      const { order, operation } = numbersOf(store, request, row);
      const searched = {
        OrderNo: order,
        OperationNo: operation,
        InternalOrderNumber: row.value('ServiceOrderHead.InternalOrderNumber'),
      };
      // The names in searched are also those of the parameters. Part of a number is enough, so
      // "71" finds 4711, and all three must fit. A parameter that was not sent counts as empty
      // text, which every text contains.
      return Object.entries(searched).every(([name, value]) =>
        String(value ?? '').includes(parameter(c, name) ?? ''),
      );
    });
    // The count covers all matches, while rows are built only for the page.
    return c.json({
      NoOfRecords: requests.length,
      TransactionList: pageOf(c, requests, { usualSize: 10 }).map((request) => rowOf(store, request)),
    });
  });

  server.post('/Transaction/SafetyCheckInspection', async (c) => {
    const body = await bodyOf(c);
    // A body without a list of jobs is no error: both lists of the answer are then empty.
    const ids = isFields(body) && Array.isArray(body.ServiceAssignmentID) ? body.ServiceAssignmentID : [];
    // Upper case matches the stored keys, and the set keeps a job named twice from being listed
    // twice.
    const wanted = new Set(ids.map((id: unknown) => String(id).toUpperCase()));
    return c.json({
      SafetyCheckData: [...wanted].flatMap((ServiceAssignmentID) =>
        safetyTasks(store, ServiceAssignmentID).map((task) => ({ ServiceAssignmentID, ...task })),
      ),
      AssignmentTransactionList: newestFirst(c)
        .filter(({ ServiceAssignmentID }) => wanted.has(String(ServiceAssignmentID)))
        .map((request) => rowOf(store, request)),
    });
  });

  server.get('/Transaction/ORREXRequest/EntityDetails', (c) => {
    // Takes the first request for this record that has the wanted status. If there is none, the
    // answer is an empty object.
    const [request] = backOffice.log
      .where({
        TableID: requiredParameter(c, 'RequestTableID'),
        Key: requiredParameter(c, 'RequestTableKey'),
      })
      .filter((one) => hasStatus(one, parameter(c, 'SelectedTransactionStatus')));
    return c.json(
      request ? { ORREXRequestTableID: request.PrimaryKey, TransactionType: request.TransactionType } : {},
    );
  });

  server.get('/Transaction/GetRequestData', (c) => {
    const request = requestOf(c, backOffice);
    const table = store.find(String(request.TableID));
    // Puts the table's name before each column, so OrderNumber of ServiceOrderHead is sent as
    // "ServiceOrderHead.OrderNumber".
    const fields = Object.entries(backOffice.dataOf(request)).map(([column, value]) => [
      `${table?.definition.name}.${column}`,
      value,
    ]);
    // The element's key comes last and so replaces a value of the same name in the data.
    return c.json({
      ...Object.fromEntries(fields),
      'ServiceAssignmentElement.ServiceAssignmentElementID': request.ElementID,
    });
  });

  // Gives only the keys of the failed requests about a record; an empty list means that none
  // failed.
  server.get('/Transaction/GetDetails', (c) =>
    c.json(
      backOffice.log
        .where({ Key: requiredParameter(c, 'PrimaryKey'), RequestStatus: requestStatus.failed })
        .map(({ PrimaryKey }) => ({ Id: PrimaryKey })),
    ),
  );

  /** Lists the lines that are still to be reported. */
  server.get('/Transaction/ServiceAssignment/PendingLines', (c) =>
    c.json(
      store
        .table('ServiceLine')
        .where({ ServiceAssignmentID: requiredParameter(c, 'ServiceAssignmentID') })
        .filter((line) => Number(line.LineStatus) < 90 && !line.IsComplete)
        .map((line) => ({ ...line, ServiceLineID: line.PrimaryKey })),
    ),
  );
};
