import { useSyncExternalStore } from 'react';
import { noConnectionText } from '../../common/device/noConnectionText';
import { events } from '../../core/constants';
import { eventEmitter } from '../../core/eventEmitter';
import { isOnline } from '../../core/net/connectivity';
import { isServerUsable } from '../../core/net/usableServer';

const NETWORK_EVENTS = Object.values(events.network);

function subscribe(listener: () => void): () => void {
  for (const event of NETWORK_EVENTS) eventEmitter.on(event, listener);
  return () => {
    for (const event of NETWORK_EVENTS) eventEmitter.removeListener(event, listener);
  };
}

/** Whether it holds now. Who asks is drawn anew also when only the reason changes, since he may say it. */
function useNow(holds: () => boolean): boolean {
  useSyncExternalStore(subscribe, noConnectionText);
  return useSyncExternalStore(subscribe, holds);
}

/** Whether the app is online: false without a network, and while the technician works offline by choice. */
export const useIsOnline = (): boolean => useNow(isOnline);

/** Whether the server can be used: false while offline, and also while the configured server is silent. */
export const useIsServerUsable = (): boolean => useNow(isServerUsable);
