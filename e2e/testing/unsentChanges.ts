/*
 * Writes changes into the app's database from a test, through the worker that the app itself has
 * started. `leaveUnsent` arranges for that worker to be caught, reloads the page, and then sends
 * its SQL with `run`, which passes each request to `askWorker` inside the page. The counter is
 * raised before each insert, so a later change has a higher revision.
 */
import type { SqlAnswer, SqlRequest, WorkerMessage } from 'platform/sql/messages';
import type { Page } from 'playwright';
import { toRow } from 'tavrin-common/common/cache/uploadRows';
import { NO_EVENT_ID } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';

type Change = Pick<EntityUploadRecord, 'entityId' | 'entityName' | 'entityMap' | 'childFilterParams'>;

/** Runs in the page: asks the app's own database worker, under an id that the app never uses. */
function askWorker(request: SqlRequest): Promise<SqlAnswer> {
  // Playwright sends this function to the page as text, so it can use its argument and the page's
  // globals, but nothing else from this module.
  const { sqlWorker } = globalThis as unknown as { sqlWorker: Worker };
  return new Promise((resolve) => {
    sqlWorker.addEventListener('message', ({ data }: MessageEvent<WorkerMessage>) => {
      const answer = data.kind === 'answers' && data.answers.find(({ id }) => id === request.id);
      if (answer) resolve(answer);
    });
    sqlWorker.postMessage([request]);
  });
}

/**
 * Counts down across all calls, so no id comes twice: the first `run` opens with -1 and queries
 * with -2, the next uses -3 and -4.
 */
let lastId = 0;
async function run(page: Page, name: string, sql: string, values: readonly (string | number)[] = []) {
  for (const request of [
    { id: --lastId, op: 'open', name, args: [] },
    { id: --lastId, op: 'run', name, args: [sql, [values]] },
  ] as SqlRequest[]) {
    const answer = await page.evaluate(askWorker, request);
    if ('error' in answer) throw new Error(answer.error);
    if (request.op === 'run') return (answer.value as { rows: Record<string, unknown>[] }).rows;
  }
  return [];
}

/**
 * Puts changes on a signed-in device as if its technician had saved them, the last one last. The page is loaded anew
 * for it; `hasStarted` waits until the app stands again.
 */
export async function leaveUnsent(
  page: Page,
  changes: readonly Change[],
  hasStarted: () => Promise<void>,
): Promise<void> {
  // An init script takes effect from the next load on, before the page's own scripts, hence the
  // reload after it. Other workers are created as usual.
  await page.addInitScript(() => {
    globalThis.Worker = class extends Worker {
      constructor(...given: ConstructorParameters<typeof Worker>) {
        super(...given);
        if (String(given[0]).includes('sql.worker')) Object.assign(globalThis, { sqlWorker: this });
      }
    };
  });
  await page.reload();
  await hasStarted();
  const [owner] = await run(page, 'core', "SELECT value FROM Settings WHERE key = 'owner'");
  for (const change of changes) {
    const [counter] = await run(
      page,
      'cache',
      'UPDATE revision_counter SET value = value + 1 RETURNING value',
    );
    // If the counter stood at 4, this row gets revision 5, while its queued and arrived revisions
    // stay 0.
    const row = toRow(String(owner?.value), {
      ...change,
      status: 'CACHED',
      queueId: change.entityId,
      parentQueueId: '',
      eventId: NO_EVENT_ID,
      errorMsg: '',
      parentStatus: '',
      parentErrorMsg: '',
      filterGroupId: '',
      linkEntityName: '',
      linkEntityId: '',
      linkEntityParams: {},
      updateDate: Date.now(),
      revision: Number(counter?.value),
      queuedRevision: 0,
      arrivedRevision: 0,
      serverHasIt: 'YES',
      isRemoved: false,
      isBeingQueued: false,
      knownSince: {},
      sentWith: {},
    });
    // Keys and values of one object come in the same order, so columns and values match. Arrays in
    // a template join with commas: two names give `(a,b) VALUES(?,?)`.
    const names = Object.keys(row);
    await run(
      page,
      'cache',
      `INSERT INTO entity_upload(${names}) VALUES(${names.map(() => '?')})`,
      Object.values(row),
    );
  }
}
