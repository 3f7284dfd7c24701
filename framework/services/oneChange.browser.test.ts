/*
 * Runs the app in a browser against an in-process server and follows queued status changes until
 * the server has settled them. The environment's fetch notes every request in a shared list before
 * the server answers it, so the tests can count what was really sent. Each test orders its failure
 * first, then queues or reads, and polls for the outcome because the queue works on in the
 * background. App and server live through all tests, so each status test takes a visit of its own.
 */
import { element } from 'tavrin-server/data/keys';
import type { Failure } from 'tavrin-server/failures/Failures';
import { createServer } from 'tavrin-server/server';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { LocalCache } from '../common/cache/LocalCache';
import { StatusType } from '../common/constants';
import { startBrowserEnvironment } from '../common/device/browserEnvironment';
import { setEnvironment } from '../core/environment';
import { ServiceAssignmentService } from './ServiceAssignmentService';
import { TransactionService } from './TransactionService';
import { signInAtGateway, startApp } from './testing/app';
import { WebAPIExecutor } from './WebAPIExecutor';

// The road of a change from the technician's tap to the server and back, on the browser's own database.

/** Long pauses would only make the test slow. */
const HASTE = 100;
const READ = { urlResource: '/Language/GetUserLanguage' };

const server = createServer();
const requests: string[] = [];
const count = (part: string): number => requests.filter((line) => line.includes(part)).length;
let app: Awaited<ReturnType<typeof startApp>>;

beforeAll(async () => {
  await startBrowserEnvironment();
  setEnvironment({
    schedule(run, delayMs) {
      // A pause of 60,000 ms lasts 600 ms here.
      const timer = setTimeout(run, delayMs / HASTE);
      return () => clearTimeout(timer);
    },
    fetch(request) {
      // Noted before the server answers, so tries that are refused or whose answer is lost count
      // as well.
      requests.push(`${request.method} ${request.url}`);
      return server.fetch(request);
    },
    // The test's own page is another one.
    ownPage: async () => new Response('<div id="react"></div>'),
  });
  // With three polls, a transaction that is slow for two still succeeds, while one that stays
  // pending runs into the timeout.
  app = await startApp({ transactionPollCount: 3 });
});
beforeEach(() => {
  server.failures.clear();
  // Emptied in place: the fetch above and count hold this same array.
  requests.length = 0;
});

/** The technician leaves for one of the visits. */
async function leaveFor(visit: number) {
  const elementId = element(visit);
  // Reads the server's row anew at each call, so hasArrived sees what has come since.
  const stored = () => server.store.table('ServiceAssignmentElement').get(elementId);
  const assignmentId = String(stored()?.ServiceAssignmentID);
  const change = { assignmentId, elementId, status: StatusType.TravelStarted, date: Date.now() };
  await ServiceAssignmentService.updateAssignmentStatus(change, {
    entityId: assignmentId,
    queueId: assignmentId,
    entityName: 'ServiceAssignment',
    entityMap: { ServiceAssignmentElement: { PrimaryKey: elementId, Status: change.status } },
  });
  // Read while the change still waits; state and reachSyncPoint go on using this list after the
  // queue has moved on.
  const waiting = await TransactionService.fetchCachedTransactionsPerAssignment(assignmentId);
  return {
    hasArrived: () => stored()?.Status === change.status,
    async state() {
      const record = await LocalCache.getEntityUpload(String(waiting[0]?.entityId));
      return [record?.status, record?.errorMsg];
    },
    async reachSyncPoint() {
      for (const { dataForCache } of waiting)
        await ServiceAssignmentService.uploadAssignmentStatus(dataForCache);
    },
  };
}

test.each<[string, number, Failure, status: string, text: string]>([
  ['done', 2, { kind: 'transactionSlow', polls: 2 }, 'WITH_SUCCESS', ''],
  [
    'refused',
    8,
    { kind: 'transactionFailed', text: 'Period is closed' },
    'STOPPED_SINCE_ERROR',
    'Period is closed',
  ],
  ['never finished', 9, { kind: 'transactionPending' }, 'STOPPED_SINCE_TIMEOUT', 'ZELK timeout'],
  ['sent again when its answer never came', 12, { kind: 'answerLost' }, 'WITH_SUCCESS', ''],
])('a change is kept, sent at its sync point, asked for, and %s', async (_, visit, failure, status, text) => {
  server.failures.order({ on: 'UpdateMultiple/Status', failure });
  const { state, reachSyncPoint, hasArrived } = await leaveFor(visit);
  // Queuing alone must send nothing: the list of requests is still empty.
  expect([await state(), requests]).toEqual([['CACHED', ''], []]);
  await reachSyncPoint();
  await expect.poll(state).toEqual([`QM_SYNC_${status}`, text]);
  expect(hasArrived()).toBe(status === 'WITH_SUCCESS');
  // Only a lost answer leads to a second post; a refused or unfinished transaction is not posted
  // again.
  expect(count('UpdateMultiple/Status')).toBe(failure.kind === 'answerLost' ? 2 : 1);
  expect(count('/Transaction?')).toBeGreaterThan(0);
});

test('refused three times, the user has to sign in again; the change waits for it', async () => {
  server.failures.order({ times: 'always', failure: { kind: 'refused' } });
  const { state, reachSyncPoint, hasArrived } = await leaveFor(10);
  await reachSyncPoint();
  await expect(WebAPIExecutor.getRequest(READ)).rejects.toMatchObject({ status: 401 });
  await expect.poll(() => app.actions).toEqual(['SIGN_OUT_REQUIRED']);
  expect(count('GetUserLanguage')).toBe(3);
  // Lifted before the sign-in, as the failure was ordered for all requests.
  server.failures.clear();
  expect([await state(), hasArrived()]).toEqual([['QM_SYNC_IN_PROGRESS', ''], false]);
  await app.signIn();
  // No second sync point is needed: the change goes on once the user is back.
  await expect.poll(state).toEqual(['QM_SYNC_WITH_SUCCESS', '']);
  expect(hasArrived()).toBe(true);
});

test('a token that has expired is renewed once for 20 requests', async () => {
  await signInAtGateway(server, 0);
  // Started together, so that they share one renewal instead of finding a token that an earlier
  // one has renewed.
  const answers = await Promise.all(Array.from({ length: 20 }, () => WebAPIExecutor.getRequest(READ)));
  expect([answers.length, count('POST https://server.test/gateway/token')]).toEqual([20, 1]);
});
