import '../stores/allStores';
import { LocalCache } from '../common/cache/LocalCache';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { logged } from '../common/device/logged';
import { removeSentRecordings, updateOptionsViaInterceptor } from '../common/device/uploadContent';
import type { ApplicationId } from '../common/facts/application';
import { LoggingSettingsLocalStorage } from '../common/storage/LoggingSettingsLocalStorage';
import { readAheadMarks } from '../common/storage/readAheadMarks';
import { environment } from '../core/environment';
import { TimeOutError } from '../core/errors';
import { type StartOptions, zelk } from '../core/zelk';
import { BaseDataService } from '../services/basedata/BaseDataService';
import { authorizeQueued } from '../services/executor/authorizeQueued';
import { POLL_SETTINGS, QmListenerService } from '../services/QmListenerService';
import { withTimeout } from './withTimeout';

export interface Application {
  readonly applicationId: ApplicationId;
  readonly formFactor: string;
}

const PATIENCE_MS = 120_000;
/** The clean-up waits this long, so that the first screen stands before it. */
const CLEAN_UP_DELAY_MS = 10_000;

/**
 * Whether the error says that the storage is full, which a new database would not mend. Compared by name, since the
 * error's class is the device's.
 */
const isStorageFull = (error: unknown): boolean =>
  error instanceof Error && error.name === 'StorageFullError';

/** Tries twice: a file that failed to open once is no reason for a rebuild, which takes the day's data with it. */
const initCore = (settings: StartOptions['settings']): Promise<void> =>
  zelk.init({ settings }).catch(() => zelk.init({ settings }));

/** Starts the core. Rejects when it neither starts nor can be built anew. */
async function startCore({ applicationId, formFactor }: Application, onRebuild?: () => void): Promise<void> {
  zelk.beforeRebuild(readAheadMarks.clear);
  const settings = { interactiveBasedataRetries: true, appId: applicationId, formFactor, ...POLL_SETTINGS };
  for (let isFirst = true; ; isFirst = false) {
    try {
      return await withTimeout(initCore(settings), PATIENCE_MS, 'The start');
    } catch (error) {
      LoggerUtils.error(`[ApplicationAPI - startCore] The core does not start: ${error}`);
      if (isStorageFull(error) || !(isFirst || error instanceof TimeOutError)) throw error;
    }
    if (isFirst) onRebuild?.();
    await rebuildCore();
  }
}

/** Unsent changes are set aside first; when that fails, so does this, and the database stays. */
async function rebuildCore(): Promise<void> {
  try {
    await withTimeout(zelk.deleteDatabase(), PATIENCE_MS, 'The deletion');
    LoggerUtils.info('[ApplicationAPI - rebuildCore] Database deleted successfully.');
  } catch (error) {
    LoggerUtils.error(`[ApplicationAPI - rebuildCore] Failed to delete database. Error: ${error}`);
    throw error;
  }
}

async function applyLogLevel(): Promise<void> {
  const isTrace = await LoggingSettingsLocalStorage.isTraceLogLevelFromDB();
  await LoggingSettingsLocalStorage.setLogLevel(isTrace ? 'trace' : 'info');
}

/** Runs a step without which the start goes on. */
const tryTo = (what: string, work: () => Promise<unknown>): Promise<unknown> =>
  logged(`ApplicationAPI - init: ${what}`, work).catch(() => undefined);

export const ApplicationAPI = {
  /** Everything that the framework needs before anyone can sign in. */
  async init(application: Application, onRebuild?: () => void): Promise<void> {
    // The core sends as soon as it runs: without these, empty files, and outcomes that nobody hears of.
    zelk.uploadFileInterceptor.registerFunction(updateOptionsViaInterceptor);
    zelk.auth.registerAuthorization(authorizeQueued);
    QmListenerService.initialize();
    void tryTo('open the cache', () => LocalCache.open());
    await startCore(application, onRebuild);
    await tryTo('store the poll settings', QmListenerService.writePollSettings);
    await tryTo('store the log level', applyLogLevel);
    void BaseDataService.rememberNames();
    environment.schedule(() => void tryTo('remove old recordings', removeSentRecordings), CLEAN_UP_DELAY_MS);
    // Opening it gives back the room of the last download. Whoever needs it earlier opens it.
    const openBatchDatabase = async () => (await import('../batchdl/BatchDlDB')).BatchDlDB.open();
    environment.schedule(() => void tryTo('open the download', openBatchDatabase), CLEAN_UP_DELAY_MS);
  },
};
