/**
 * 'none' when offline, else the kind of network, or 'unknown' where the browser does not tell.
 * Anything but 'none' only means that there is a network, not that the server can be reached.
 */
export function connectionType(): string {
  if (!navigator.onLine) return 'none';
  const { connection } = navigator as { connection?: { type?: string } };
  return connection?.type ?? 'unknown';
}

export function onConnectionChange(listener: () => void): void {
  addEventListener('online', listener);
  addEventListener('offline', listener);
}

/** The bytes that the browser still grants this app, which is less than the disk has. */
export async function freeSpace(): Promise<number> {
  const { quota, usage = 0 } = await navigator.storage.estimate();
  return quota === undefined ? Number.POSITIVE_INFINITY : Math.max(0, quota - usage);
}
