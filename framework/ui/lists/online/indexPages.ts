/*
 * Builds the page source for one search of an index. Each read checks the network, then whether
 * the index holds anything, and only then sends the words with the open record's values. The
 * result of the count is shared by the pages of one search.
 */
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import type { EntityRecord } from '../../../common/records/uploads';
import { OnlineSearchService } from '../../../services/SearchService';
import { DetailStore } from '../../../stores/DetailStore';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import type { PageSource } from '../../kit/paging/PagedWindow';
import { text } from '../../kit/text';
import { NotAsked, onlinePages, PAGE_SIZE } from './onlinePages';
import { recordParameters } from './recordParameters';

/**
 * Blank input gives no words, where a plain split would give one empty word. " Shaft SEAL " gives
 * "shaft" and "seal".
 */
const wordsOf = (searchString: string): string[] =>
  searchString.trim() ? searchString.trim().toLowerCase().split(' ') : [];

/** The results of one search in the index of the server that the field's definition names. */
export function indexPages(
  definition: UserDefinedData,
  searchString: string,
): PageSource<EntityRecord, unknown> {
  const { ESParams, PairColumn, SetVal } = definition;
  const [kind = '', subKind = ''] = [definition.ESType, definition.ESSubType].map((name) =>
    String(name ?? ''),
  );
  // A field that names no index is told so by the search itself.
  let hasRecords = !kind || !subKind;

  return onlinePages(async (page) => {
    if (!ZelkUtils.isOnline()) throw new NotAsked();
    if (ESParams && PairColumn) DetailStore.setPairColumn(String(PairColumn), { setVal: SetVal });
    // Once a count was not zero, later pages skip this request; after a zero, a retry counts
    // again.
    hasRecords ||= (await OnlineSearchService.getTypeCount(subKind)) !== 0;
    if (!hasRecords)
      throw new Error(
        text(
          'MessageBox_ErrorElasticSearchEmpty',
          'Online search index is empty. Contact the administrator to start import of data.',
        ),
      );
    const parameters = recordParameters(ESParams);
    // Pages count from 1 here but from 0 in this call.
    return OnlineSearchService.searchOnline(
      kind,
      subKind,
      wordsOf(searchString),
      parameters,
      page - 1,
      PAGE_SIZE,
    );
  });
}
