/*
 * Runs the service layer against a simulated server and device: reads must answer with objects,
 * and writes must leave no queue behind. Each test builds its own world through setUp, and the
 * writes are kept in a table of named functions that one test runs in turn. Because the writes go
 * through queues, the tests move the device on by an hour before they look at what is left.
 */
import { expect, test } from 'vitest';
import { HOUR_MS, startWork } from './testing/work';

/**
 * Merges the simulated world and the exports of the services into one flat object, so that a test
 * can take what it needs by name. Where names clash, the later spread wins: a service export would
 * replace a value of the same name from startWork.
 */
async function setUp() {
  // Has to finish before the services are loaded. They are imported dynamically for that reason; a
  // static import would evaluate them ahead of this call.
  const work = await startWork();
  const { TableIDs } = await import('../common/constants');
  const services = {
    ...(await import('./CancelTransactionService')),
    ...(await import('./DialogService')),
    ...(await import('./EntityService')),
    ...(await import('./EquipmentMeterReadingService')),
    ...(await import('./MultipleEntityService')),
    ...(await import('./SafetyCheckService')),
    ...(await import('./ServiceAssignmentReportedTimeService')),
    ...(await import('./ServiceAssignmentService')),
    ...(await import('./StringTableService')),
    ...(await import('./TransactionService')),
    ...(await import('./ViewTransactionService')),
  };
  const table = (name: string) => work.server.store.table(name);
  // The first element that belongs to the user decides which assignment the tests work on. Without
  // such an element nothing fails here: String(undefined) gives the text 'undefined' as the id,
  // and the trouble shows only in later calls.
  const element = table('ServiceAssignmentElement').where({ CRMUserID: work.user })[0];
  const assignment = String(element?.ServiceAssignmentID);
  // Looks the table up when called, so a write sees the rows that earlier writes have left. An
  // empty table gives the text 'undefined'.
  const first = (name: string): string => String(table(name).all()[0]?.PrimaryKey);
  return { ...work, ...services, TableIDs, table, assignment, element: String(element?.PrimaryKey), first };
}
/**
 * Derived from setUp, so a service added there is available to the writes without being declared
 * again.
 */
type Work = Awaited<ReturnType<typeof setUp>>;

test('every read gets an answer', async () => {
  const work = await setUp();
  const { assignment, element, first, user, TableIDs } = work;
  const query = { pageNumber: 1, selectedStatus: '0', fromDate: 0, toDate: 0 };
  const { ServiceAssignment, ServiceAssignmentElement, ServiceLine } = TableIDs;
  // The reads run one after the other, in the order of the properties. One that rejects ends the
  // test before any answer is compared.
  const answers: Record<string, unknown> = {
    texts: await work.StringTableService.getStringTableFromAPI('EN'),
    record: await work.EntityService.get('ServiceAssignment', assignment),
    template: await work.EntityService.create('ServiceLine'),
    templates: await work.MultipleEntityService.create('ServiceLine', { LineType: 10 }),
    image: await work.EntityService.getEntityImage('CRMUser', user),
    form: await work.DialogService.get(ServiceAssignment, '2'),
    subTable: await work.DialogService.getSubTableContent(
      ServiceAssignment,
      assignment,
      ServiceAssignmentElement,
      element,
    ),
    subTables: await work.DialogService.getAllSubTableContent(ServiceAssignment, assignment, element, [
      ServiceAssignmentElement,
    ]),
    order: await work.ServiceAssignmentService.getWorkOrder(first('ServiceOrderHead')),
    assignment: await work.ServiceAssignmentService.getServiceAssignment(assignment),
    taken: await work.ServiceAssignmentService.getK8DeallocationHistory(user, 0, 10),
    document: await work.ServiceAssignmentService.createServiceAssignmentDocument(),
    log: await work.ViewTransactionService.getViewTransactionData(query),
    icons: await work.ViewTransactionService.getAgendaIconData([assignment], 'Failed', 0),
    failedTime: await work.ViewTransactionService.getORREXRequestIDOfFailedTimeReport(
      ServiceLine,
      'x',
      'Failed',
    ),
    failed: await work.CancelTransactionService.getTransactionDetails(first('ServiceLine')),
    unreported: await work.TransactionService.fetchUnreportedCheckLists(assignment),
    reported: await work.TransactionService.fetchReportedCheckLists(assignment),
    warranty: await work.TransactionService.getItemWarrantyByAssignment(assignment, [first('Product')]),
    readings: await work.EquipmentMeterReadingService.getReportedAssignmentMeterReading(assignment),
    tasks: await work.SafetyCheckService.fetchSafetyInspectionTasks(assignment),
    checked: await work.SafetyCheckService.fetchSafetyNotebookLog(assignment, 'x'),
    times: await work.ServiceAssignmentReportedTimeService.getServiceAssignmentTimeList(assignment),
    reports:
      await work.ServiceAssignmentReportedTimeService.getServiceAssignmentReportedTimeEntries(assignment),
  };
  // Collects the reads without a proper answer, so that a failure shows their names. The second
  // condition is needed for null, whose typeof is 'object' as well. An empty list counts as an
  // answer.
  expect(Object.entries(answers).filter(([, answer]) => typeof answer !== 'object' || !answer)).toEqual([]);
  // toMatchObject ignores additional properties but compares the length of arrays: subTables and
  // warranty must each hold exactly one entry, matching the one table and the one product asked
  // for.
  expect(answers).toMatchObject({
    record: { PrimaryKey: assignment },
    subTable: { PrimaryKey: element },
    subTables: [{ Value: { PrimaryKey: element } }],
    log: { TransactionList: expect.any(Array) },
    warranty: [{ ReturnProcessing: expect.any(Boolean) }],
  });
});

/**
 * The key names the write in a failed comparison. The order matters, because all of them run in
 * the same world: 'remove by POST', for instance, looks for its service line after 'remove' has
 * run.
 */
const writes: Record<string, (work: Work) => Promise<unknown>> = {
  update: ({ EntityService, assignment }) =>
    EntityService.updateToQM(
      'ServiceAssignment',
      { PrimaryKey: assignment, Description: 'New' },
      { queueId: assignment },
    ),
  remove: ({ EntityService, first }) => EntityService.remove('ServiceLine', first('ServiceLine')),
  'remove by POST': ({ EntityService, first }) =>
    EntityService.removeUsingPost('ServiceLine', first('ServiceLine')),
  complete: ({ ServiceAssignmentService, assignment }) =>
    ServiceAssignmentService.completeAssignment(assignment),
  rescind: ({ ServiceAssignmentService, assignment }) =>
    ServiceAssignmentService.rescindAssignment(assignment),
  'empty transaction': ({ ServiceAssignmentService, assignment, first }) =>
    ServiceAssignmentService.emptyTransactionServiceLine(assignment, first('ServiceLine')),
  'remove document': ({ ServiceAssignmentService }) =>
    ServiceAssignmentService.removeServiceAssignmentDocument('a/b&c'),
  confirm: ({ ServiceAssignmentService, assignment, element }) =>
    ServiceAssignmentService.confirmInK8DeallocationHistory(assignment, element),
  reschedule: ({ ServiceAssignmentService, assignment }) =>
    ServiceAssignmentService.rescheduleAssignment({
      entityId: assignment,
      queueId: assignment,
      entityMap: { ServiceAssignment: { PrimaryKey: assignment, AssignmentPlannedStartDATE: 1 } },
    }),
  document: ({ ServiceAssignmentService, assignment }) =>
    ServiceAssignmentService.saveServiceAssignmentDocument({
      entityId: 'D1',
      queueId: 'D1',
      entityMap: { ServiceAssignmentDocument: { PrimaryKey: 'D1', ServiceAssignmentID: assignment } },
    }),
  // device.now is read when this write runs. By then the ten writes above have each moved the
  // device on by an hour, so a date taken during setup would be out of step.
  dispatch: ({ ServiceAssignmentService, assignment: assignmentId, element: elementId, device }) =>
    ServiceAssignmentService.updateAllTechAllocatedToDispatchStatus([
      { assignmentId, elementId, status: 140, date: device.now, queueId: assignmentId },
    ]),
  'cancel requests': ({ CancelTransactionService, assignment }) =>
    CancelTransactionService.cancelServiceAssignmentTransactions(assignment, `${assignment}_CANCEL`),
  'cancel replaced work': ({ CancelTransactionService, assignment, element }) =>
    CancelTransactionService.cancelReplacedWork(assignment, { elementId: element, hasNewVersion: true }),
  'safety check': ({ SafetyCheckService, assignment, device }) =>
    SafetyCheckService.addEventLog(
      { ServiceAssignmentID: assignment, TextLine1: 'OK', TextData: '', ReportingDATE: device.now },
      'E1',
    ),
  'clear value': ({ SafetyCheckService, first }) =>
    SafetyCheckService.clearReportedValue(first('ServiceAssignmentElementValue')),
  'remove time': ({ ServiceAssignmentReportedTimeService }) =>
    ServiceAssignmentReportedTimeService.deleteServiceAssignmentReportedTime('R1', 'R1'),
  'resend failed': ({ ViewTransactionService, table }) =>
    ViewTransactionService.resendFailedTransaction(failedRequest(table)),
  'delete failed': ({ ViewTransactionService, table }) =>
    ViewTransactionService.deleteFailedTransaction(failedRequest(table), '1'),
};
/**
 * Stands below the table that uses it, which works because the writes are called only once the
 * whole module has been evaluated. It searches anew on each call, and gives 'undefined' as text
 * when no row matches.
 */
const failedRequest = (table: Work['table']): string =>
  String(table('ORREXRequestTable').where({ RequestStatus: 4 })[0]?.PrimaryKey);

// The two rounds expect 1 and then 0 queues. The refusal with status 400 must leave its queue
// waiting in the first round; the second request must then clear that one too, not just complete
// itself, or the count would stay above 0.
test('a request that is refused and asked for again leaves nothing behind', async () => {
  const { device, server, table, ViewTransactionService } = await setUp();
  const { QmListenerService } = await import('./QmListenerService');
  const failure = { kind: 'error', status: 400, text: 'No' } as const;
  // Ordered once, outside the loop, and before the first request so that it is met by it.
  server.failures.order({ on: '/Transaction/Resend', failure });
  for (const queues of [1, 0]) {
    await ViewTransactionService.resendFailedTransaction(failedRequest(table));
    // The call above returning says nothing about what became of the event, so time has to pass
    // before the queues are counted.
    await device.advance(HOUR_MS);
    expect(await QmListenerService.getQueueIdForAllNonEmptyQueues()).toHaveLength(queues);
  }
});

test('every write is taken and completed', async () => {
  // One world serves all the writes; what a write changes on the server is still there for the
  // next.
  const work = await setUp();
  const { QmListenerService } = await import('./QmListenerService');
  for (const [name, write] of Object.entries(writes)) {
    await write(work);
    await work.device.advance(HOUR_MS);
    // The name is compared along with the queues only to show which write got stuck. The check
    // covers all queues, so it must hold after each write before the next begins.
    expect([name, await QmListenerService.getQueueIdForAllNonEmptyQueues()]).toEqual([name, []]);
  }
  // The id 'a/b&c' has to arrive encoded, with / as %2F and & as %26. Sent plainly, the & would
  // end the parameter and the server would read the id as 'a/b'.
  expect(work.requests.map(({ line }) => line)).toContain('DELETE /GUV/Remove?GUVID=a%2Fb%26c');
});
