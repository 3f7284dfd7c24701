import { keySet, type ValueOf } from './keySet';

/** The network's events on the core's emitter; they carry no data. */
export const NetworkState = keySet('online', 'offline');
export type NetworkState = ValueOf<typeof NetworkState>;

/** The event by which a store says that something has changed. */
export const CHANGE_EVENT = 'CHANGE_EVENT';
