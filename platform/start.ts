import { watchBackButton } from './backButton';
import { ownDatabases } from './databases';
import { watchKeyboard } from './keyboard';
import { watchManagedConfig } from './managedConfig';
import { secrets } from './secrets';

export { onWaitingForOtherWindow, openDatabase } from './databases';

declare global {
  interface DocumentEventMap {
    /** Sent once for each page: from here on every part of the platform answers. */
    platformready: Event;
  }
}

let starting: Promise<void> | undefined;

/**
 * Starts the platform, and first of all gets hold of the databases. Whatever came before that would believe itself
 * started in a window that only waits, and could give up on data that the other window is working on.
 *
 * @param neededFirst The databases without which there is no first screen. They are opened ahead.
 */
export function startPlatform(neededFirst: readonly string[] = []): Promise<void> {
  starting ??= start(neededFirst);
  return starting;
}

async function start(neededFirst: readonly string[]): Promise<void> {
  // The worker is started before the first wait, after which the page may be busy for long with the app's code.
  const owned = ownDatabases(neededFirst);
  owned.catch(() => undefined); // heard below
  if (!(await canKeepData())) {
    throw new Error(
      'This browser cannot keep data on the device. Open the app in a current browser, at an address that begins with https.',
    );
  }
  await owned;
  await secrets.open();
  void askToKeepData();
  await watchManagedConfig();
  watchBackButton();
  watchKeyboard();
  document.dispatchEvent(new Event('platformready'));
}

/** Whether the browser lets the app keep files. Some private windows have the functions and refuse their use. */
async function canKeepData(): Promise<boolean> {
  const folder = await navigator.storage?.getDirectory?.().catch(() => undefined);
  return folder !== undefined && navigator.locks !== undefined;
}

/** Asks the browser not to delete the data when space runs out. Some browsers ask the user, so nobody awaits this. */
async function askToKeepData(): Promise<void> {
  const isKept = await navigator.storage.persist().catch(() => false);
  console.info(isKept ? 'The browser keeps the data' : 'The browser may delete the data when space runs out');
}
