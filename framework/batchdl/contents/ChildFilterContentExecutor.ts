import { appDoes } from '../../common/facts/application';
import { FilterListService } from '../../services/FilterListService';
import { BatchDlDB } from '../BatchDlDB';
import { FROM_SERVER } from '../steps';
import type { ContentEntry } from '../tables/ContentDLQueue';
import { codeOf, downloadContent, firstPage } from './contentPages';

export const ChildFilterContentExecutor = {
  /** Downloads one filter of a child list for one row of its parent. */
  async executeItem(entry: ContentEntry, usesCodeId?: boolean): Promise<void> {
    const { CodeID, ...params } = entry.ParamsFromParent ?? {};
    const { FilterGroupId: list, FilterId } = entry;
    // This application's forms show a list whole, never by its parts or pages.
    const isPart = FilterId !== list || (await BatchDlDB.isFilterLayoutHasPaging(list));
    if (appDoes('showsChildListsWhole') && isPart)
      await FilterListService.getContentAsShown(list, params, { mode: FROM_SERVER });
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
