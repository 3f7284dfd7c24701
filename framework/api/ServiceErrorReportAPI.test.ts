/*
 * Checks how service error reports travel from the form or a sync point, through the device's
 * queue, to the server. Each test builds its own job with `setUp`, makes its calls, lets the queue
 * run with `letArrive` and then compares the requests written, the stored texts and the status of
 * the record. Since `writes` is compared as a whole list, a request that is repeated, missing or
 * out of order fails the test.
 */
import { line } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import type { EntityUpload } from '../common/records/uploads';
import { onJob } from './testing/onJob';

const ASSIGNMENT = 'POST /ServiceAssignment/Update';
const REPORT = 'POST /ServiceAssignment/UpdateMultiple/ServiceErrorReport';

/**
 * Adds to the job the API, a maker of report changes and a reader of what has arrived.
 */
async function setUp() {
  const work = await onJob(3);
  // Loaded after `onJob`; a static import at the top would run the module before the job is set
  // up.
  const { ServiceErrorReportAPI: API } = await import('./ServiceErrorReportAPI');
  const { id, onServer, server } = work;
  // The same text goes into the assignment and the notebook, so `arrived` can show whether both
  // were sent. The notebook has no key here; it gets one on saving.
  const report = (text: string): EntityUpload => ({
    entityId: id,
    queueId: id,
    entityName: 'ServiceAssignment',
    status: 'CACHED',
    childFilterParams: { P0: id },
    entityMap: {
      ServiceAssignment: { PrimaryKey: id, ServiceActionText: text },
      ServiceRepairNotebook: { TextData: text },
    },
  });
  /** The report's text on the server, then that of each of its notebooks. */
  const arrived = () => [
    onServer('ServiceAssignment', id)?.ServiceActionText,
    ...server.store
      .table('ServiceRepairNotebook')
      .where({ ServiceAssignmentID: id })
      .map(({ TextData }) => TextData),
  ];
  return { ...work, API, report, arrived };
}

// Each row gives the path to refuse, the expected kind of failure and the requests in order. If
// the assignment is refused, the report behind it has not left yet, so the resubmission sends
// both: assignment, assignment, report. In the other rows the assignment has arrived, and only the
// report is repeated.
test.each([
  ['nothing', undefined, 0, [ASSIGNMENT, REPORT, REPORT]],
  ['the assignment', '/ServiceAssignment/Update', 1, [ASSIGNMENT, ASSIGNMENT, REPORT]],
  ['the report', '/ServiceErrorReport', 2, [ASSIGNMENT, REPORT, REPORT]],
])('after %s was refused, a resubmission arrives last and alone', async (_, on, kind, expected) => {
  const { API, id, report, arrived, server, letArrive, writes, statusOf, LocalCache } = await setUp();
  if (on) server.failures.order({ on, failure: { kind: 'transactionFailed', text: 'Locked' } });
  await API.submitErrorReportAndRepairNote(report('first'), false);
  await letArrive();
  expect(await API.hasErrorInUpdateServiceReport(id)).toBe(kind);

  // The form shows the stored record, with the key that its notes have got.
  const second = report('second');
  // Keeping the stored key makes the second text replace the first. With a new key there would be
  // two notebooks, and `arrived` would give three texts.
  const stored = (await LocalCache.getEntityUpload(id))?.entityMap.ServiceRepairNotebook;
  await API.submitErrorReportAndRepairNote(
    {
      ...second,
      entityMap: { ...second.entityMap, ServiceRepairNotebook: { ...stored, TextData: 'second' } },
    },
    true,
  );
  await letArrive();
  expect([writes(), arrived(), await statusOf(id)]).toEqual([
    expected,
    ['second', 'second'],
    'QM_SYNC_WITH_SUCCESS',
  ]);
});

test('two sync points at once send the report and its notes once', async () => {
  const { API, report, arrived, LocalCache, waiting, letArrive, writes } = await setUp();
  await LocalCache.upsertEntityAndMergeEntityMap(report('done'));
  // Fails the test at once if no change is waiting, since the default is evaluated only then.
  const [change = expect.unreachable()] = await waiting();
  // Both calls start before either is awaited, so they overlap as two sync points would.
  await Promise.all([
    API.submitServiceErrorReportWithNotes(change),
    API.submitServiceErrorReportWithNotes(change),
  ]);
  await letArrive();
  expect(writes()).toEqual([ASSIGNMENT, 'POST /ServiceRepairNotebook/Save?Overwrite=true']);
  // Two texts mean one assignment and one notebook; a notebook saved twice under different keys
  // would add a third.
  expect([arrived(), await waiting()]).toEqual([['done', 'done'], []]);
});

test('a report whose requests are given up waits again', async () => {
  const { API, id, report, device, waiting, zelk } = await setUp();
  // Without a connection both requests stay in the queue, where they can still be given up.
  device.setConnection('none');
  await API.submitErrorReportAndRepairNote(report('first'), false);
  // The assignment's request goes wherever it stands, the report's because it is second, so the
  // queue ends up empty.
  await API.removeQueuedUpdateServiceErrorReport(id);
  await device.advance();
  expect([await zelk.queue.getEvents(id), (await waiting()).length]).toEqual([[], 1]);
});

test.each([
  ['settles the line', undefined, 'QM_SYNC_WITH_SUCCESS'],
  ['lets a change of the line wait on', 'CACHED', 'CACHED'],
] as const)('ignoring a line’s failed transaction %s', async (_, waitingAs, status) => {
  const { API, LocalCache, id, letArrive, writes, statusOf } = await setUp();
  const key = line(301);
  const change = {
    entityId: key,
    queueId: key,
    entityName: 'ServiceLine',
    entityMap: { ServiceLine: { PrimaryKey: key } },
  };
  // With a waiting change stored, the request is sent without carrying the record, so its status
  // stays CACHED.
  if (waitingAs) await LocalCache.upsertEntityAndMergeEntityMap({ ...change, status: waitingAs });
  // The change lacks its `filterGroupId` and is rejected before anything is sent, which is why one
  // request is expected below.
  await expect(API.ignoreEntityError(change)).rejects.toThrow('Incorrect arguments');
  await API.ignoreEntityError({ ...change, filterGroupId: 'MATERIAL' });
  await letArrive();
  expect(writes()).toEqual([
    expect.stringMatching(`/EmptyTransaction\\?ServiceAssignmentID=${id}.*PrimaryKey=${key}`),
  ]);
  expect(await statusOf(key)).toBe(status);
});
