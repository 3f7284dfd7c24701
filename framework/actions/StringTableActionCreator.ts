import { dispatch } from '../common/dispatch/CommonDispatcher';

import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { announce } from './announce';

export const StringTableActionCreator = {
  /** Reads all texts in the user's language, from the base data. */
  fetchStringTable: () =>
    announce(
      'StringTableActionCreator - fetchStringTable',
      BaseDataDbService.fetchAllStringTableFromDb,
      (stringTable) => dispatch('FETCH_STRING_TABLE_DONE', { stringTable }),
      (error) => dispatch('FETCH_STRING_TABLE_FAILED', { error }),
    ),
};
