import { keySet, type ValueOf } from './keySet';

/** On the core's emitter, without data. */
export const NetworkState = keySet('online', 'offline');
export type NetworkState = ValueOf<typeof NetworkState>;

/** Of stores: something has changed. */
export const CHANGE_EVENT = 'CHANGE_EVENT';
