import { storedNumber } from 'tavrin-common/common/storage/LocalStore';

const tableCount = storedNumber('BASE_DATA_ALL_TABLE_COUNT_LOCAL_STORAGE', 0);

/** How many tables the base data has: what the progress of its first load is measured by. */
export const BaseDataLocalStorage = {
  saveAllBaseDataTableCountStorage: (count: number): void => tableCount.set(count),
  retrieveAllBaseDataTableCountStorage: tableCount.get,
};
