import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { StringTableEntry } from '../common/facts/texts';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { announce } from './announce';

export const StringTableActionCreator = {
  /** All texts in the user's language, from the base data. */
  fetchStringTable: (): Promise<void> =>
    announce(
      'StringTableActionCreator - fetchStringTable',
      BaseDataDbService.fetchAllStringTableFromDb,
      (rows) =>
        dispatch('FETCH_STRING_TABLE_DONE', { stringTable: rows as unknown as readonly StringTableEntry[] }),
      (error) => dispatch('FETCH_STRING_TABLE_FAILED', { error }),
    ),
};
