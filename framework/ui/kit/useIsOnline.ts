import { useSyncExternalStore } from 'react';
import { events } from '../../core/constants';
import { eventEmitter } from '../../core/eventEmitter';
import { isOnline } from '../../core/net/connectivity';

const { online, offline } = events.network;

function subscribe(listener: () => void): () => void {
  for (const event of [online, offline]) eventEmitter.on(event, listener);
  return () => {
    for (const event of [online, offline]) eventEmitter.removeListener(event, listener);
  };
}
/** False without a network, and while the technician works offline by choice. */
export const useIsOnline = (): boolean => useSyncExternalStore(subscribe, isOnline);
