import { startSqlWorker } from './sql/browser';
import { SqlDatabase } from './sql/database';
import type { SqlCall } from './sql/engine';

const waitingListeners = new Set<() => void>();
let owning: Promise<SqlCall> | undefined;

/**
 * Resolves when this window holds the databases. They admit one window: another waits here until that is closed. The
 * first call may name those that the worker opens as soon as it holds them, however busy the page is then.
 */
export function ownDatabases(neededFirst: readonly string[] = []): Promise<SqlCall> {
  owning ??= startWorker(neededFirst);
  return owning;
}

/** Starts the SQL worker. Should it die while the page lives, another one takes over with all that was stored. */
function startWorker(neededFirst: readonly string[] = []): Promise<SqlCall> {
  return new Promise((resolve, reject) => {
    let wasReady = false;
    const call = startSqlWorker({
      waiting() {
        for (const listener of waitingListeners) listener();
      },
      ready() {
        wasReady = true;
        resolve(call);
      },
      stopped(error) {
        if (!wasReady) return reject(error);
        console.error(error.message, 'It is started again.');
        owning = startWorker();
        SqlDatabase.moveAll(call, owning);
      },
    });
    for (const name of neededFirst) call('open', name).catch(() => undefined); // `openDatabase` tries again, and tells
  });
}

export function onWaitingForOtherWindow(listener: () => void): void {
  waitingListeners.add(listener);
}

/**
 * Opens a database. Of one whose file cannot be read any more each statement rejects with a `DamagedDatabaseError`, and
 * `salvage` gives what is left: see `setAside`.
 */
export async function openDatabase(name: string): Promise<SqlDatabase> {
  return SqlDatabase.open(await ownDatabases(), name);
}

/**
 * Keeps a damaged database under another name, which it gives, so that `openDatabase` starts an empty one.
 * The old one can still be opened by its new name, and its tables read with `salvage`.
 */
export async function setAside(name: string): Promise<string> {
  return SqlDatabase.setAside(await ownDatabases(), name);
}
