import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { zelk } from '../../core/zelk';

interface Progress {
  readonly TableName: string;
  readonly DownloadedFiles: number;
  readonly FilesRemaining: number;
}

const { staticData } = zelk.events;
const RELAYED = {
  [staticData.staticDataPartialReloadStarted]: () => dispatch('STATIC_DATA_PARTIAL_RELOAD_STARTED'),
  [staticData.staticDataInitializing]: (info: { lastBasedataUpdate: string | null }) =>
    dispatch('STATIC_DATA_INITIALIZING', { info }),
  [staticData.staticDataFileStarted]: ({ TableName }: Progress) =>
    dispatch('STATIC_DATA_FILE_STARTED', { info: { TableName, DownloadedFiles: -1, FilesRemaining: -1 } }),
  [staticData.staticDataFileDone]: (info: Progress) => dispatch('STATIC_DATA_FILE_DONE', { info }),
  [staticData.staticDataClearDone]: () => dispatch('STATIC_DATA_CLEAR_DONE'),
};

/** Lets the stores follow a load of base data while it runs. */
export const StaticDataEventRelay = {
  async during<T>(load: () => Promise<T>): Promise<T> {
    const handlers = Object.entries(RELAYED);
    for (const [event, handler] of handlers) zelk.eventEmitter.on(event, handler);
    try {
      return await load();
    } finally {
      for (const [event, handler] of handlers) zelk.eventEmitter.removeListener(event, handler);
    }
  },
};
