import { application } from '../../common/facts/application';
import { FilterListService } from '../../services/FilterListService';
import type { Params } from '../../services/filterlists/contentRequest';
import { BatchDlDB } from '../BatchDlDB';
import { FROM_SERVER } from '../steps';
import type { ContentEntry } from '../tables/ContentDLQueue';
import { codeOf, downloadContent, firstPage } from './contentPages';

/** Reads a list in one piece, with the very request of a form that shows it: the kept answer is found by its address. */
export const readAsShown = (filterGroupId: string, params: Params) =>
  FilterListService.getFilterContent({ filterGroupId, filterId: filterGroupId, mode: FROM_SERVER }, params);

export const ChildFilterContentExecutor = {
  /** Downloads one filter of a child list for one row of its parent. */
  async executeItem(entry: ContentEntry, usesCodeId?: boolean): Promise<void> {
    const { CodeID, ...params } = entry.ParamsFromParent ?? {};
    // This application's forms never ask for pages.
    if (application.id === 'VOKL' && (await BatchDlDB.isFilterLayoutHasPaging(entry.FilterGroupId)))
      await readAsShown(entry.FilterGroupId, params);
    await downloadContent(entry, {
      request: (isPaging) => ({
        ...firstPage(isPaging, 100),
        today: params.P8?.toString(),
        codeId: CodeID?.toString(),
      }),
      params,
      storedRows: BatchDlDB.getAllDistinctParamsUsed,
      paramsToPass: (row) => ({
        ...row.ParamsUsed,
        ...row.ChildFilterParameters,
        ...codeOf(row, usesCodeId),
      }),
    });
  },
};
