import { CachedTransactionsCountAPI } from '../api/CachedTransactionsCountAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { announce } from './announce';

/** The number of unsent changes, for a badge. */
export const ViewCachedTransactionActionCreator = {
  fetchCachedTransactionsCount: () =>
    announce(
      'ViewCachedTransactionActionCreator - fetchCachedTransactionsCount',
      CachedTransactionsCountAPI.fetchCachedTransactionsCount,
      (result) => dispatch('FETCH_CACHED_TRANSACTIONS_COUNT_DONE', { result }),
      () => dispatch('FETCH_CACHED_TRANSACTIONS_COUNT_FAILED'),
    ),
  convertCachedTransactionsCount: (count?: number | null): number | string =>
    CachedTransactionsCountAPI.convertCachedTransactionsCount(count ?? 0),
};
