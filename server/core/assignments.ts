/*
 * Handles what is done to an assignment apart from saving it whole: changes of status, giving up
 * refused changes, confirming withdrawn work and keeping meter readings. Most changes are handed
 * as a callback to transactions.accept, with the parameters read beforehand; the meter reading
 * goes through storing instead. The remaining routes are lists picked by the key of an assignment,
 * order or user.
 */
import { OperationStatus } from 'tavrin-common/common/constants/statuses';
import type { Resources } from '../Demo';
import { recordOf, requiredParameter } from '../http/input';
import { pageOf } from '../lists/page';
import type { Fields } from '../store/Table';
import { requestStatus } from '../writes/BackOffice';
import { keepReading } from '../writes/keepReading';
import { storing } from '../writes/storing';

/** What happens to assignments besides being saved. Parameters stand in the address, there is no body. */
export const assignments: Resources = (server, demo) => {
  const { backOffice, store, transactions } = demo;

  // Adds a route that writes a few fields of one assignment. The fields come from a function
  // because some depend on the request: ServiceReportStatus=40 in the address becomes the number
  // 40 in the record.
  const changeTo = (path: string, fieldsOf: (status: string) => Fields, statusParameter = ''): void => {
    server.post(path, (c) => {
      const PrimaryKey = requiredParameter(c, 'ServiceAssignmentID');
      // Without a name for the parameter, the empty text ends the expression here. The routes with
      // a fixed status therefore do not demand a parameter that they have no use for.
      const status = statusParameter && requiredParameter(c, statusParameter);
      return transactions.accept(
        c,
        () => void store.table('ServiceAssignment').save({ ...fieldsOf(status), PrimaryKey }),
      );
    });
  };
  changeTo('/ServiceAssignment/Update/Complete', () => ({ Status: OperationStatus.Finished, IsComplete: 1 }));
  changeTo('/ServiceAssignment/Update/Rescinded', () => ({ Status: OperationStatus.Cancelled }));
  changeTo(
    '/ServiceAssignment/Update/ServiceErrorReport/Status',
    (status) => ({ ServiceReportStatus: Number(status) }),
    'ServiceReportStatus',
  );

  /** Gives up what was refused of a line. */
  server.post('/ServiceAssignment/EmptyTransaction', (c) => {
    // The key is that of the changed line, not of a request, so several refused requests may be
    // cancelled at once. Requests in another state are left alone.
    const Key = requiredParameter(c, 'PrimaryKey');
    return transactions.accept(c, () => {
      for (const request of backOffice.log.where({ Key, RequestStatus: requestStatus.failed }))
        backOffice.cancel(request);
    });
  });

  server.get('/ServiceOrderHead/GetServiceOrderHeadAddressList', (c) => {
    const ServiceOrderHeadID = requiredParameter(c, 'ServiceOrderHeadID');
    return c.json(store.table('ServiceOrderHeadAddress').where({ ServiceOrderHeadID }));
  });

  // A function, so that the table is looked up at each use and not once when the routes are added.
  const deallocated = () => store.table('DeallocatedWork');
  // Pages are counted from 0 here, with ten entries as the usual size.
  server.get('/K8DeallocationHistory', (c) =>
    c.json(
      pageOf(c, deallocated().where({ CRMUserID: requiredParameter(c, 'CRMUserID') }), {
        page: 'Page',
        size: 'ItemsPerPage',
        usualSize: 10,
        first: 0,
      }),
    ),
  );
  // Confirming removes the entries from the history. They are found by the element of the
  // assignment, so all entries for it go together; if there are none, nothing is removed and the
  // request is still accepted.
  server.post('/K8DeallocationHistory/Confirm', (c) => {
    const ServiceAssignmentElementID = requiredParameter(c, 'ServiceAssignmentElementID');
    return transactions.accept(c, () => {
      for (const { PrimaryKey } of deallocated().where({ ServiceAssignmentElementID }))
        deallocated().remove(PrimaryKey);
    });
  });

  // Sends just the key, status and time of change, with the key under the name
  // ServiceAssignmentTimeID.
  server.get('/ServiceAssignmentTime/GetList', (c) =>
    c.json(
      store
        .table('ServiceAssignmentTime')
        .where({ ServiceAssignmentID: requiredParameter(c, 'ServiceAssignmentID') })
        .map(({ PrimaryKey, Status, UpdateDATE }) => ({
          ServiceAssignmentTimeID: PrimaryKey,
          Status,
          UpdateDATE,
        })),
    ),
  );
  server.get('/ServiceAssignmentReportedTime/GetList', (c) =>
    c.json(
      store
        .table('ServiceAssignmentReportedTime')
        .where({ ServiceAssignmentID: requiredParameter(c, 'ServiceAssignmentID') }),
    ),
  );
  // Pending means a status up to and including 20: a line with 20 is listed, one with 30 is not. A
  // line whose status is undefined is left out, since the comparison with NaN is false.
  server.get('/ServiceMiscCostLine/GetPending', (c) =>
    c.json(
      store
        .table('ServiceMiscCostLine')
        .where({ ServiceAssignmentID: requiredParameter(c, 'ServiceAssignmentID') })
        .filter(({ MiscCostStatus }) => Number(MiscCostStatus) <= 20),
    ),
  );
  /** A reading is also kept for the assignment on which it was taken. */
  server.post('/EquipmentMeter/Update/Assignment', async (c) => {
    const ServiceAssignmentID = requiredParameter(c, 'ServiceAssignmentID');
    const table = store.table('EquipmentMeter');
    // The body has to be read before storing is called, because the same record goes both to the
    // table and to the copy for the assignment.
    const record = await recordOf(c);
    // Passed on instead of being called here, so that storing decides when the copy is kept.
    const also = () => keepReading(demo, ServiceAssignmentID, record);
    return storing(c, demo, [{ table, record }], { changes: table, part: 'Assignment', also });
  });
  // Reads MeterReading by assignment, and not EquipmentMeter, the table that the route above
  // stores to.
  server.get('/EquipmentMeter/GetReported', (c) => {
    const ServiceAssignmentID = requiredParameter(c, 'ServiceAssignmentID');
    return c.json(store.table('MeterReading').where({ ServiceAssignmentID }));
  });

  /** Notes are brought up to date in the back office before a list shows them. */
  server.post('/Equipment/SyncNote', (c) => c.json({}));
  server.post('/EquipmentAttribute/SyncNote', (c) => c.json({}));
};
