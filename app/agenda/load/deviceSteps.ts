// The steps of a load that only read what this device knows.
import { updateCompleteFilterRowWithSyncStatus } from 'tavrin-common/api/transactions/rowSyncStatus';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { getMergedFilterRow } from 'tavrin-common/common/entities/mergeRows';
import { isNews } from 'tavrin-common/common/entities/news';
import { keysOf, type LoadStep } from './AgendaLoad';

/** Lays the technician's changes over the rows, and adds the assignments that only the device has. The deleted ones go. */
export const mergePendingChanges: LoadStep = async (load) => {
  const kept = await LocalCache.getCachedFilterEntities(load.filterGroupId, {}, true);
  if (!kept.length) return load;
  const changes = kept.filter(({ isRemoved }) => !isRemoved);
  const gone = kept.filter((change) => change.isRemoved && isNews(change, load.rowsAskedAt));
  const ids = new Set(gone.map(({ entityId }) => entityId));
  const rows = load.rows.filter(({ PrimaryKey }) => !ids.has(PrimaryKey.toUpperCase()));
  return { ...load, rows: getMergedFilterRow(rows, load.layout, changes, load.rowsAskedAt) };
};

/** Tells each row how far its latest status change has come. */
export const markSyncState: LoadStep = async (load) => {
  const content = { MainTableID: load.layout.MainTableID, FilterRow: load.rows };
  const { FilterRow } = await updateCompleteFilterRowWithSyncStatus(content);
  return { ...load, rows: FilterRow };
};

/** Reads the status that the technician gave each listed element last. */
export const readLatestChanges: LoadStep = async (load) => {
  const keys = load.rows.flatMap((row) => keysOf(load, row) ?? []);
  return { ...load, latestChanges: await LocalCache.getMaxChangeStatusDatePerId(keys, load.crmUserId) };
};
