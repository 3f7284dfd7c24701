/*
 * Turns the actions of a base data load into a state that a progress display can read. The `load`
 * part tells whether the load runs, has ended or failed and which tables have come; the `files`
 * part counts finished files against their total. The two parts are fed by different actions and
 * are reset separately. Handlers go through #change or #count, which merge the new values and then
 * tell the listeners, or they just announce a change.
 */
import { messageOf } from '../core/messageOf';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_BASE_DATA: undefined;
    FETCH_BASE_DATA_AS_DELTA: undefined;
    FETCH_BASE_DATA_DONE: unknown;
    FETCH_BASE_DATA_FAILED: { error: unknown };
    BASEDATA_INITIALIZING: undefined;
    BASEDATA_LOADING_STARTED: { totalFileCount: number };
    BASEDATA_FILE_DOWNLOAD_DONE: undefined;
    BASEDATA_LOADING_COMPLETE: undefined;
    BASEDATA_LOADING_FAILED: { error: unknown };
  }
}

export interface TableDownload {
  readonly TableName: string;
  /** -1 until the first file is there. */
  readonly DownloadedFiles: number;
  readonly FilesRemaining: number;
  readonly done: boolean;
}

/**
 * Serves as the first state, as the reset for a full load and, through typeof, as the type of the
 * changes. It is shared, so it must not be altered in place; #change builds a new object instead.
 */
const IDLE = {
  isFetching: false,
  isDelta: false,
  hasStarted: false,
  hasEnded: false,
  error: null as string | null,
  tables: [] as readonly TableDownload[],
  /** Names of the tables that files have come for. */
  downloaded: [] as readonly string[],
  lastTable: '',
};

/** How far the load of the base data is; every step is a change. A failure counts until the next load begins. */
class BaseDataLoading extends Store {
  readonly #state = this.hold(() => ({ load: IDLE, files: { finished: 0, total: 0 } }));

  hasStarted(): boolean {
    return this.#state.load.hasStarted;
  }
  hasEnded(): boolean {
    return this.#state.load.hasEnded;
  }
  getError(): string | null {
    return this.#state.load.error;
  }
  getDownloadedEntities(): readonly string[] {
    return this.#state.load.downloaded;
  }
  getLastDownloadedTableName(): string {
    return this.#state.load.lastTable;
  }
  /** "(3/12)"; null while nobody knows how many files there are. */
  getDownloadProgress(): string | null {
    // A total of 0 stands for unknown, so 0 finished of 0 gives null and not "(0/0)".
    const { finished, total } = this.#state.files;
    return total ? `(${finished}/${total})` : null;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_BASE_DATA: () => this.#change({ ...IDLE, isFetching: true }),
    // Unlike a full load, a delta keeps the tables, the downloaded names and the last table of the
    // load before.
    FETCH_BASE_DATA_AS_DELTA: () =>
      this.#change({ isFetching: true, isDelta: true, hasStarted: false, hasEnded: false, error: null }),
    FETCH_BASE_DATA_DONE: () => this.#change({ isFetching: false, hasEnded: true, error: null }),
    // hasEnded stays false here, so a failed load is recognised by getError() and not by
    // hasEnded().
    FETCH_BASE_DATA_FAILED: ({ error }) =>
      this.#change({ error: messageOf(error, 'FETCH_BASE_DATA_FAILED') }),

    STATIC_DATA_INITIALIZING: () => this.#change({ tables: [] }),
    STATIC_DATA_CLEAR_DONE: () => this.#change({ tables: [] }),
    STATIC_DATA_FILE_STARTED: ({ info }) => {
      const { tables } = this.#state.load;
      // A table may come in several files but gets one entry. A file without a table name counts
      // as known, so that no nameless entry is added.
      const isKnown = !info.TableName || tables.some(({ TableName }) => TableName === info.TableName);
      this.#change({ hasStarted: true, tables: isKnown ? tables : [...tables, { ...info, done: false }] });
    },
    STATIC_DATA_FILE_DONE: ({ info }) => {
      const { tables, downloaded } = this.#state.load;
      // The table's entry is replaced by the newest info and is done once no files remain. The Set
      // keeps a name once and in its first place: after A and B, another file of A leaves A, B,
      // while lastTable becomes A.
      this.#change({
        tables: tables.map((table) =>
          table.TableName === info.TableName ? { ...info, done: info.FilesRemaining === 0 } : table,
        ),
        downloaded: [...new Set([...downloaded, info.TableName])],
        lastTable: info.TableName,
      });
    },

    BASEDATA_LOADING_COMPLETE: () => this.emitChange(),
    BASEDATA_LOADING_FAILED: () => this.emitChange(),
    // With the total back at 0, getDownloadProgress() gives null until BASEDATA_LOADING_STARTED
    // brings the new one. That action leaves `finished` alone, so the reset has to come first.
    BASEDATA_INITIALIZING: () => this.#count({ finished: 0, total: 0 }),
    BASEDATA_LOADING_STARTED: ({ totalFileCount }) => this.#count({ total: totalFileCount }),
    BASEDATA_FILE_DOWNLOAD_DONE: () => this.#count({ finished: this.#state.files.finished + 1 }),
  };

  #change(changes: Partial<typeof IDLE>): void {
    this.#state.set({ load: { ...this.#state.load, ...changes } });
    this.emitChange();
  }
  #count(changes: Partial<{ finished: number; total: number }>): void {
    this.#state.set({ files: { ...this.#state.files, ...changes } });
    this.emitChange();
  }

  // This app uses nothing of what follows.
  isFetchingData(): boolean {
    return this.#state.load.isFetching;
  }
  isDeltaUpdate(): boolean {
    return this.#state.load.isDelta;
  }
  getDownloadInfo(): readonly TableDownload[] {
    return this.#state.load.tables;
  }
}
export const BaseDataLoadingStore = new BaseDataLoading();
