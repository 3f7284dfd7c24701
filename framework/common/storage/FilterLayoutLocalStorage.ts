import type { FilterGroupMetadata, FilterLayoutResponse } from '../records/lists';
import { type Stored, storedJson } from './LocalStore';

export interface FilterLayoutStorageRecord {
  readonly layout?: FilterLayoutResponse;
  readonly metadata?: FilterGroupMetadata;
}

/** A list's columns and sub-filters; its key is the id of the filter group, as the server writes it. */
export const FilterLayoutLocalStorage = (filterGroupId: string): Stored<FilterLayoutStorageRecord> =>
  storedJson<FilterLayoutStorageRecord>(filterGroupId, {});
