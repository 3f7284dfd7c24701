import { linksToAssignment } from '../../common/constants';
import { keyedRows } from '../../common/lists/keyedRows';
import type { FilterRequest, FilterRow, ListContent } from '../../common/records/lists';
import { FilterListService } from '../../services/FilterListService';
import type { Params } from '../../services/filterlists/contentRequest';
import { BatchDlDB } from '../BatchDlDB';
import { FROM_SERVER } from '../steps';
import type { ContentEntry } from '../tables/ContentDLQueue';
import type { ContentRecord } from '../tables/FilterLayoutColumnMapping';
import type { ParamSet } from '../tables/ParamsMapping';
import { QueueStatus } from '../tables/queue';

const NO_ROW_ACTION = -1;
/** The records of such rows are not fetched with the list: only chosen assignments are, for the left panel. */

/** What differs between the kinds of lists. */
export interface ContentPlan {
  request(isPaging: boolean): Partial<FilterRequest>;
  readonly params?: Params;
  /** Whether to store only the rows chosen for download, instead of every row fetched. */
  readonly keepsChosenOnly?: boolean;
  storedRows(filterGroupId: string): Promise<ContentRecord[] | undefined>;
  subKey?(row: ContentRecord): string | undefined;
  paramsToPass(row: ContentRecord): ParamSet;
  /** The records of this table are fetched although its rows do not open. */
  readonly alwaysFetched?: string;
}

/** Reads a list from the server, page by page while the pages come full. */
export async function* pagesOf(request: FilterRequest, params: Params): AsyncGenerator<ListContent> {
  let before = '';
  for (let { pageNumber } = request; ; pageNumber = (pageNumber ?? 1) + 1) {
    const page = await FilterListService.getFilterContent(
      { ...request, pageNumber, mode: FROM_SERVER },
      params,
    );
    const rows = page?.FilterRow ?? [];
    // A server that ignores the page's number would be asked without end.
    const received = JSON.stringify(rows);
    if (!rows.length || received === before) return;
    yield { ...page, FilterRow: keyedRows(rows) };
    if (!request.isPaging || rows.length < (request.pageSize ?? Number.POSITIVE_INFINITY)) return;
    before = received;
  }
}

async function chosenOf(rows: readonly FilterRow[]): Promise<FilterRow[]> {
  const areChosen = await Promise.all(
    rows.map((row) => BatchDlDB.isServiceAssignmentOnDlList(row.PrimaryKey)),
  );
  return rows.filter((_, index) => areChosen[index]);
}

/** Stores a page, and notes what its rows lead to: their records, and the parameters of their child lists. */
async function processPage(entry: ContentEntry, plan: ContentPlan, page: ListContent): Promise<void> {
  const { FilterGroupId, FilterId, ParamsFromParent, TreeLevel } = entry;
  const FilterRow = plan.keepsChosenOnly ? await chosenOf(page.FilterRow) : page.FilterRow;
  await BatchDlDB.saveFilterLayout(page.Layout);
  await BatchDlDB.saveFilterContent(FilterGroupId, FilterId, ParamsFromParent, { ...page, FilterRow });
  const [main, subTables = [], stored = [], { rowAction, rowLink }] = await Promise.all([
    BatchDlDB.getFilterMainTable(FilterGroupId),
    BatchDlDB.getFilterSubTables(FilterGroupId),
    plan.storedRows(FilterGroupId),
    BatchDlDB.getRowActionLinkMapping(FilterGroupId),
  ]);
  if (!main?.TableId) return;
  const keys = new Set(FilterRow.map(({ PrimaryKey }) => PrimaryKey));
  const rows = stored.filter(({ RowPrimaryKey }) => keys.has(RowPrimaryKey));

  const opens = rowAction !== NO_ROW_ACTION && !linksToAssignment(rowLink);
  if (opens || main.TableName === plan.alwaysFetched)
    await BatchDlDB.addEntityDLQueueEntries({
      MainTableId: main.TableId,
      MainTableName: main.TableName,
      SubTableIdList: subTables.map(({ TableId }) => TableId),
      SubTableNameList: subTables.map(({ TableName }) => TableName),
      PrimaryKeyList: rows.map((row) => ({ Main: row.RowPrimaryKey, Sub: plan.subKey?.(row) })),
    });
  const Entries = rows.map((row) => ({
    RowPrimaryKey: row.RowPrimaryKey,
    ParamsToPass: plan.paramsToPass(row),
  }));
  await BatchDlDB.addParamsMappingEntries({ TreeLevel, FilterGroupId, Entries });
}

/** Downloads one row of the content queue. It rejects, and the row is not Done, when a page is not read or not stored. */
export async function downloadContent(entry: ContentEntry, plan: ContentPlan): Promise<void> {
  const isPaging = await BatchDlDB.isFilterLayoutHasPaging(entry.FilterGroupId);
  const list = { filterGroupId: entry.FilterGroupId, filterId: entry.FilterId, isPaging };
  for await (const page of pagesOf({ ...list, ...plan.request(isPaging) }, plan.params))
    await processPage(entry, plan, page);
  await BatchDlDB.updateContentRequestStatus(entry, QueueStatus.Done);
}

/** Asks for the first page of that size; a list without pages is asked for whole. */
export const firstPage = (isPaging: boolean, pageSize: number): Partial<FilterRequest> =>
  isPaging ? { pageSize, pageNumber: 1 } : {};

/** Gives the row's key as the code by which its child lists select, where that is wanted. */
export const codeOf = ({ RowPrimaryKey }: ContentRecord, isWanted = false): ParamSet =>
  isWanted ? { CodeID: RowPrimaryKey } : {};
