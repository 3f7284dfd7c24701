import { DamagedDatabaseError } from 'platform/sql/errors';
import { lockAuthenticatedRequests, unlockAuthenticatedRequests } from './auth/authenticatedRequests';
import { registerAuthorization } from './auth/authorization';
import { oauth2 } from './auth/oauth2';
import { currentOwner, setOwner } from './auth/owner';
import { base64 } from './codec/base64';
import { xmlParser } from './codec/xmlParser';
import { constants, events } from './constants';
import { deleteDatabase, openCoreDatabase } from './database/database';
import { actOnHardOutOfDiskSpaceWarning, startDiskMonitor } from './database/diskSpace';
import * as errors from './errors';
import { eventEmitter } from './eventEmitter';
import { audit } from './log/audit';
import { logger } from './log/logger';
import {
  endpointIsReachable,
  isOfflineByChoice,
  isOnline,
  relayConnectivity,
  setOfflineMode,
} from './net/connectivity';
import { cancelAllOngoingRequests } from './net/http';
import { isServerUsable, unlessServerSilent } from './net/usableServer';
import { queueHooks } from './queue/hooks';
import { queue, queueManager, startQueues } from './queue/queueManager';
import { unsentChanges } from './queue/unsentChanges';
import { uploadFileInterceptor } from './queue/uploadFileInterceptor';
import { askedAtOf, originOf } from './read/answerOrigin';
import { read, readWithAbort } from './read/read';
import { cache } from './read/responseCache';
import { takingAlong } from './read/takingAlong';
import { settings } from './settings';
import { staticData } from './staticData/staticData';
import { create, remove, update, webapi } from './write/write';

export interface StartOptions {
  /** Default settings, stored where nothing is stored yet. */
  settings?: Readonly<Record<string, string | number | boolean>>;
  debugMode?: boolean;
}

const DEFAULT_SETTINGS = {
  transactionPollCount: 5,
  transactionPollRetryInterval: 5_000,
  diskSpaceCheckInterval: 300_000,
};

/** Resolves when changes can be queued. Register the hooks before: sending begins at once. */
async function init({ settings: own = {}, debugMode = false }: StartOptions = {}): Promise<void> {
  if (debugMode) logger.setPersistenceLevel('debug');
  const open = async (): Promise<void> => {
    await openCoreDatabase();
    await unsentChanges.check();
    await settings.load({ ...DEFAULT_SETTINGS, ...own });
  };
  try {
    await open();
  } catch (error) {
    if (!(error instanceof DamagedDatabaseError)) throw error;
    logger.error(`ZELK | The core database is built anew: ${error.message}`);
    await rebuild();
    await open();
  }
  audit.start();
  relayConnectivity();
  await startQueues();
  startDiskMonitor();
}

/** What other rooms have noted about kept answers has to go before these do. */
const rebuildHooks: (() => void)[] = [];

/**
 * Builds the core's database anew; most of it can be fetched again. Unsent changes and settings are carried over to
 * the new one.
 */
async function rebuild(): Promise<void> {
  const found = await unsentChanges.setAside();
  for (const forget of rebuildHooks) forget();
  await deleteDatabase(found);
}

/** The offline core, as the floors above see it. */
export const zelk = {
  init,
  deleteDatabase: rebuild,
  /** Registers what is to be forgotten before the database is built anew. That comes before `init`. */
  beforeRebuild: (forget: () => void): void => void rebuildHooks.push(forget),

  read,
  readWithAbort,
  originOf,
  askedAtOf,
  takingAlong,
  create,
  update,
  delete: remove,
  cancelAllOngoingRequests,

  isOnline,
  isServerUsable,
  unlessServerSilent,
  setOfflineMode,
  isOfflineByChoice,
  endpointIsReachable,
  actOnHardOutOfDiskSpaceWarning,

  queue,
  queueManager,
  queueHooks,
  webapi,
  staticData,
  settings,
  cache,
  uploadFileInterceptor,
  auth: { oauth2, registerAuthorization, currentOwner, setOwner },
  authenticatedRequests: { lockAuthenticatedRequests, unlockAuthenticatedRequests },

  audit,
  logger,
  eventEmitter,
  events,

  // This app uses nothing of what follows.
  constants,
  errors,
  base64,
  xmlParser,
};
