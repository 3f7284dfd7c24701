import type { Fields, StoredRecord } from '../store/Table';

/** Read 1, write 2, delete 4, create 8, assign 16, share 32, append 64. */
export const allRights = 127;

export const withRights = (record: StoredRecord): Fields => ({ SecurityCode: allRights, ...record });
