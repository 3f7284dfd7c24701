import { LocalCache } from '../common/cache/LocalCache';
import { runsByItself } from '../common/entities/standing';

const ANY_STATUS = '0';
const ANY_DATE = 0;

/** "2k+" from a thousand on: the badge has no room for more. */
function convertCachedTransactionsCount(count: number): number | string {
  const thousands = Math.floor(count / 1000);
  if (!thousands) return count;
  return `${thousands}k${count % 1000 ? '+' : ''}`;
}

export const CachedTransactionsCountAPI = {
  convertCachedTransactionsCount,
  /** Counts all changes that are kept on the device, but for time that still runs by itself. */
  async fetchCachedTransactionsCount(): Promise<{ cachedTransactionsCount: number | string }> {
    const [count, hours] = await Promise.all([
      LocalCache.retrieveCacheTransactionsCount(ANY_STATUS, ANY_DATE, ANY_DATE),
      LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignmentReportedTime', []),
    ]);
    const running = hours.filter(({ entityMap }) => runsByItself(entityMap)).length;
    return { cachedTransactionsCount: convertCachedTransactionsCount(count - running) };
  },
};
