/*
 * Tells what was done on machines in past jobs. Both routes start from the assignments that
 * isPastJob lets through, narrow them by machine or by order and operation number, and leave the
 * shape of the answer to historyEntry and serviceReport.
 */
import type { Context } from 'hono';
import type { Resources } from '../Demo';
import { requiredParameter } from '../http/input';
import { JoinedRow } from '../lists/JoinedRow';
import { isPastJob } from '../lists/pastJob';
import { historyEntry, serviceReport } from './pastWork';

/** The first language that a request asks for, such as "en-GB". */
const languageOf = (c: Context): string =>
  /^[a-z]{2,3}(-[a-z\d]{2,8})*/i.exec(c.req.header('Accept-Language') ?? '')?.[0] ?? 'en-GB';

/** What was done on a machine before. */
export const history: Resources = (server, { store }) => {
  // Built anew for each request, so changes to the jobs show at once.
  const pastJobs = () =>
    store
      .table('ServiceAssignment')
      .all()
      .map((job) => new JoinedRow(store, 'ServiceAssignment', job))
      .filter(isPastJob);

  server.get('/EquipmentServiceHistory/GetEquipmentServiceHistoryListByEquipmentID', (c) => {
    const id = requiredParameter(c, 'EquipmentID').toUpperCase();
    const jobs = pastJobs().filter(({ main }) => main.EquipmentID === id);
    return c.json(jobs.map((job) => historyEntry(job, store, languageOf(c))));
  });
  server.get('/EquipmentServiceHistory/MainServiceErrorReport', (c) => {
    const order = requiredParameter(c, 'ReferenceOrderNumber');
    const operation = requiredParameter(c, 'ReferenceOrderLine');
    // Both numbers must be equal as text, and the first job that fits is taken. Without one the
    // answer is an empty object.
    const job = pastJobs().find(
      (each) =>
        each.value('ServiceOrderHead.OrderNumber') === order &&
        each.main.ServiceAssignmentNumber === operation,
    );
    return c.json(job ? serviceReport(job, store) : {});
  });
};
