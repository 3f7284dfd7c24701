// An app that a test can open in a frame of its own, and close at any moment together with its worker.
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { registerAuthorization } from '../auth/authorization';
import { setOwner } from '../auth/owner';
import { openCoreDatabase } from '../database/database';
import { setEnvironment } from '../environment';
import { queueManager, startQueues } from '../queue/queueManager';
import { settings } from '../settings';
import { create } from '../write/write';
import type { Save } from './modelServer';
import { noSecrets } from './noSecrets';

/** Long pauses would only make the test slow. */
const HASTE = 100;
const ENDPOINT = 'https://server.test/REST';

async function open(fetch: (request: Request) => Promise<Response>) {
  const call = startSqlWorker();
  setEnvironment({
    fetch,
    secrets: noSecrets,
    openDatabase: (name) => SqlDatabase.open(call, `neverLost-${name}`),
    schedule(run, delayMs) {
      const timer = setTimeout(run, delayMs / HASTE);
      return () => clearTimeout(timer);
    },
  });
  await openCoreDatabase();
  await settings.load({ endpointUrl: ENDPOINT });
  registerAuthorization(async (options) => options);
  await setOwner('ANNA', ENDPOINT);
  await startQueues();
  return {
    save: (data: Save) => create({ urlResource: '/ServiceLine/Save', data }, data.queueId),
    resend: () => queueManager.syncAllWithSyncStatusError(),
    unsent: () => queueManager.getQueueIdForAllNonEmptyQueues(),
  };
}

export type OpenApp = typeof open;
Object.assign(window, { openApp: open });
