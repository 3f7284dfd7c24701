/*
 * Turns the static data events of a running load into dispatched actions. `during` attaches the
 * handlers from one table to the emitter, awaits the load it is given and detaches them
 * afterwards, whether the load resolves or rejects. The load's result or error passes through
 * unchanged.
 */
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { zelk } from '../../core/zelk';

interface Progress {
  readonly TableName: string;
  readonly DownloadedFiles: number;
  readonly FilesRemaining: number;
}

/** Tells the stores of each step of a load of base data. */
export const staticDataNotices = {
  notifyStaticDataPartialReloadStarted: (): void => dispatch('STATIC_DATA_PARTIAL_RELOAD_STARTED'),
  notifyStaticDataInitializing: (info: { lastBasedataUpdate: string | null }): void =>
    dispatch('STATIC_DATA_INITIALIZING', { info }),
  // Only the table's name is taken from the event; both counts go out as -1, whatever it carried.
  notifyStaticDataFileStarted: ({ TableName }: Progress): void =>
    dispatch('STATIC_DATA_FILE_STARTED', { info: { TableName, DownloadedFiles: -1, FilesRemaining: -1 } }),
  notifyStaticDataFileDone: (info: Progress): void => dispatch('STATIC_DATA_FILE_DONE', { info }),
  notifyStaticDataClearDone: (): void => dispatch('STATIC_DATA_CLEAR_DONE'),
};

const { staticData } = zelk.events;
const RELAYED = {
  [staticData.staticDataPartialReloadStarted]: staticDataNotices.notifyStaticDataPartialReloadStarted,
  [staticData.staticDataInitializing]: staticDataNotices.notifyStaticDataInitializing,
  [staticData.staticDataFileStarted]: staticDataNotices.notifyStaticDataFileStarted,
  [staticData.staticDataFileDone]: staticDataNotices.notifyStaticDataFileDone,
  [staticData.staticDataClearDone]: staticDataNotices.notifyStaticDataClearDone,
};

/** Lets the stores follow a load of base data while it runs. */
export const StaticDataEventRelay = {
  async during<T>(load: () => Promise<T>): Promise<T> {
    const handlers = Object.entries(RELAYED);
    for (const [event, handler] of handlers) zelk.eventEmitter.on(event, handler);
    try {
      // Without `await` the `finally` block would run as soon as the promise exists, and the
      // handlers would be gone while the load is still running.
      return await load();
    } finally {
      for (const [event, handler] of handlers) zelk.eventEmitter.removeListener(event, handler);
    }
  },
};
