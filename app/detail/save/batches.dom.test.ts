// One form that is saved for several assignments.
import { RowLinks } from 'tavrin-common/common/constants';
import { assignment, checkTask, element, elementValue, filterGroup } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import type { ServiceAssignmentDetail } from '../../selection/Batch';
import { inDetail, LISTS } from '../testing/inDetail';

/** The two operations of one order. Neither has a report yet. */
const JOBS = [5, 4];

/**
 * Opens job 5, readies both jobs on the server, hands them over as the selection, and only then
 * moves the route to the batch form named by `rowLink`.
 */
async function onBatchForm(rowLink: string) {
  const app = await inDetail(5);
  await import('../../selection/BatchFormStore');
  for (const job of JOBS)
    app.onServer('ServiceAssignment').save({ PrimaryKey: assignment(job), ServiceReportStatus: 0 });
  const notebooks = app.onServer('ServiceRepairNotebook');
  // With no notebook left on the server, a text that a test finds later can only come from its own
  // save.
  for (const { PrimaryKey } of notebooks.all()) notebooks.remove(PrimaryKey);
  // Job 5 becomes 0004000104-20 and job 4 becomes 0004000104-10, the names by which a message can
  // tell them apart.
  const selection: object[] = JOBS.map((job) => ({
    ServiceAssignmentID: assignment(job),
    ServiceAssignmentElementID: element(job),
    OrderNumber: '0004000104',
    AssignmentNumber: job === 4 ? 10 : 20,
    childFilterParams: { P0: assignment(job) },
  }));
  app.dispatch('VALIDATE_MULTIPLE_SERVICE_REPORT_DONE', {
    serviceAssignmentDetails: selection as ServiceAssignmentDetail[],
  });
  app.RouterAPI.replacePath(app.detailPath({ ...app.route(), rowLink }));
  return app;
}

test('a batch report names the assignment that it could not write, stays, and is left once all have it', async () => {
  const app = await onBatchForm(RowLinks.multipleServiceErrorReportUpdate);
  app.type('ServiceRepairNotebook', { TextData: 'Both done' });
  app.failNextWrite();
  // The array is evaluated from left to right, so `told` is read after the save has ended. The
  // pattern takes either job but ends after one name: a message that listed both would not match.
  expect([await app.save(), app.told]).toEqual([
    'stopped',
    [expect.stringMatching(/saved\. Try again\.\n0004000104-[12]0$/)],
  ]);
  // Nothing is typed again, so this save works only if the form has kept its entries after the
  // failed one.
  expect([await app.save(), app.route().primaryKey]).toEqual(['leave', undefined]);
  for (const job of JOBS)
    expect((await app.stored(assignment(job)))?.entityMap.ServiceRepairNotebook?.TextData).toBe('Both done');
});

test('a batch inspection needs a value for every task, and gives them to each assignment', async () => {
  const app = await onBatchForm(RowLinks.multipleInspectionTaskReportUpdate);
  // Job 5 gets element 905 with the values 5001 and 5002, job 4 gets element 904 with 4001 and
  // 4002. Both use the same check task, so only the sequence number tells the two values of a job
  // apart.
  for (const job of JOBS) {
    const ServiceAssignmentElementID = element(900 + job);
    app.onServer('ServiceAssignmentElement').save({
      PrimaryKey: ServiceAssignmentElementID,
      ServiceAssignmentID: assignment(job),
      ElementType: 5,
      Status: 145,
    });
    for (const SequenceNumber of [1, 2])
      app.onServer('ServiceAssignmentElementValue').save({
        PrimaryKey: elementValue(job * 1000 + SequenceNumber),
        ServiceAssignmentElementID,
        ServiceCheckListTaskID: checkTask(3),
        SequenceNumber,
        ReportedValue: '',
      });
  }
  await app.load({ list: 'inspection' });
  app.dispatch('INSPECTION_LIST_DISPLAYED', { filterGroupId: filterGroup(LISTS.tasks) });
  await app.list(LISTS.tasks);
  // Enters values for job 5 alone. Those of job 4 have to come from the save.
  const enter = (sequenceNumber: number) =>
    app.dispatch('ON_INSPECTION_ITEM_CHANGED', {
      primaryKey: elementValue(5000 + sequenceNumber),
      serviceAssignmentElementID: element(905),
      resultIdentity: 'BAR',
      sequenceNumber,
      reportValue: `${sequenceNumber}.5`,
    });

  enter(1);
  expect([await app.save(), app.told]).toEqual(['stopped', ['Please fill in all fields.']]);
  enter(2);
  // `told` still holds the message of the refused save, so the first entry is skipped.
  expect([await app.save(), app.told.slice(1)]).toEqual(['leave', []]);
  const stored = await Promise.all([5001, 5002, 4001, 4002].map((task) => app.stored(elementValue(task))));
  const values = stored.map((change) => change?.entityMap.ServiceAssignmentElementValue?.ReportedValue);
  // Sequence number 1 gives 1.5 and 2 gives 2.5, first for job 5 and then the same pair for job 4.
  expect(values).toEqual(['1.5', '2.5', '1.5', '2.5']);
});
