import type { StringTableEntry } from '../common/facts/texts';
import { WebAPIExecutor } from './WebAPIExecutor';

const APPLICATION = 9;

export const StringTableService = {
  /** The texts of the user interface in that language. */
  getStringTableFromAPI: (languageId: string): Promise<readonly StringTableEntry[]> =>
    WebAPIExecutor.getList({
      urlResource: '/StringTable/GetList',
      data: { LanguageID: languageId, Application: APPLICATION },
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),
};
