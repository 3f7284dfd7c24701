import { LatestReads } from '../../actions/LatestReads';
import { CachedTransactionsCountAPI } from '../../api/CachedTransactionsCountAPI';
import { PENDING_RECORDS_CHANGED } from '../../common/cache/changeRecords';
import { eventEmitter } from '../../core/eventEmitter';
import { listen } from '../kit/follow';

/**
 * Shows the number of changes that the server does not have, now and after each change of the pending records;
 * undefined when they cannot be counted. Gives the function that ends it.
 */
export function followUnsentCount(show: (count: number | string | undefined) => void): () => void {
  const reads = new LatestReads();
  const read = (): void =>
    void reads.announce({
      what: 'StartMenu - unsent changes',
      work: CachedTransactionsCountAPI.fetchCachedTransactionsCount,
      done: ({ cachedTransactionsCount }) => show(cachedTransactionsCount),
      failed: () => show(undefined),
    });
  const end = listen(eventEmitter, { [PENDING_RECORDS_CHANGED]: read });
  read();
  return () => {
    end();
    reads.dropAll();
  };
}
