import { storedJson } from './LocalStore';

export interface DeltaTable {
  readonly TableID: string;
  readonly DeltaUpdate: number | string;
  /** UTC text: what has changed since is asked for next time. */
  readonly LastUpdateTimestamp: string;
  readonly [column: string]: unknown;
}

/** Tables of the base data that the server offers as differences. */
export const DeltaUpdateLocalStorage = storedJson<readonly DeltaTable[]>(
  'KEY_DELTA_UPDATE_TIMESTAMP_STORAGE',
  [],
);
