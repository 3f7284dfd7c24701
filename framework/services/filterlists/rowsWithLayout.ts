// The cells of a list's rows are named by nothing but their places in the layout, which the office may change at any time.
// So the server is asked for both side by side, and whoever reads rows is given them in the order of the layout beside them.
import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { keyedRows } from '../../common/lists/keyedRows';
import type {
  FilterContentResponse,
  FilterLayoutResponse,
  FilterRow,
  ListContent,
} from '../../common/records/lists';
import { rulesOf } from '../../core/read/readModes';
import type { ReadMode } from '../../core/types';
import { isListLayout } from '../answerForms';
import { WebAPIExecutor } from '../WebAPIExecutor';
import type { ListRequest } from './contentRequest';

/** The names of a layout's columns by their places. */
type Columns = Readonly<Record<string, string>>;

const columnsOf = ({ ColumnList }: FilterLayoutResponse): Columns =>
  Object.fromEntries(ColumnList.map(({ ColumnOrder, ColumnName }) => [ColumnOrder, ColumnName]));

/** Gives rows with these columns in the order of the layout. What they lack of it is empty. */
function inOrderOf(
  layout: FilterLayoutResponse,
  columns: Columns,
  rows: readonly FilterRow[],
): readonly FilterRow[] {
  if (JSON.stringify(columns) === JSON.stringify(columnsOf(layout))) return rows;
  const left = Object.entries(columns);
  const places = layout.ColumnList.map(({ ColumnName, ColumnOrder }) => {
    const at = left.findIndex(([, name]) => name === ColumnName);
    const [found] = at < 0 ? [] : left.splice(at, 1); // the next column of that name is another one
    return { ColumnOrder, place: Number(found?.[0]) };
  });
  return keyedRows(rows).map((row) => ({
    ...row,
    Row: places.map(({ ColumnOrder, place }) => ({
      ...(row.Row.find((cell) => cell.ColumnOrder === place) ?? { PrimaryKey: null, Value: null }),
      ColumnOrder,
    })),
  }));
}

/** Gives the rows as somebody reads them who has this layout, from an earlier read of the list. */
export const rowsBy = (
  layout: FilterLayoutResponse,
  { Layout, FilterRow }: ListContent,
): readonly FilterRow[] => inOrderOf(layout, columnsOf(Layout), FilterRow);

const layoutRequest = (filterGroupId: string, mode?: ReadMode): ListRequest => ({
  urlResource: '/Filter/FilterLayout',
  data: { FilterGroupID: filterGroupId.toUpperCase() },
  zelk: { mode, isWellFormed: isListLayout },
});

async function askForLayout(request: ListRequest): Promise<FilterLayoutResponse> {
  const { body, isKept } = await WebAPIExecutor.getRequestWithTimestamp<FilterLayoutResponse>(request);
  if (!isKept)
    await LocalCache.saveFilterLayoutWebResponse(request.data.FilterGroupID, body).catch((error: unknown) =>
      LoggerUtils.logZelkError('[rowsWithLayout - askForLayout] The layout is not kept:', error),
    );
  return body;
}

/** Gives the layout that has come with the list's last rows. A device that has none asks the server. */
export async function getFilterLayoutFromCacheOrNetwork(request: ListRequest): Promise<FilterLayoutResponse> {
  const kept = await LocalCache.getFilterLayoutWebResponse(request.data.FilterGroupID);
  return isListLayout(kept) ? (kept as FilterLayoutResponse) : askForLayout(request);
}
export const getFilterLayout = (filterGroupId: string, mode?: ReadMode): Promise<FilterLayoutResponse> =>
  getFilterLayoutFromCacheOrNetwork(layoutRequest(filterGroupId, mode));

/** Reads rows with the layout by which they are read. */
export async function readRows(request: ListRequest): Promise<ListContent> {
  const { FilterGroupID } = request.data;
  const mode = request.zelk?.mode;
  const askForColumns = async (how: ReadMode) => ({
    Columns: columnsOf(await askForLayout(layoutRequest(FilterGroupID, how))),
  });
  // What is taken along comes in turn, and a layout that has just come does for the rows of many jobs.
  const taken = rulesOf(request)?.isForLater ? await askForColumns('TAKE_ALONG') : undefined;
  const content = await WebAPIExecutor.getRequest<FilterContentResponse & { readonly Columns?: Columns }>({
    ...request,
    zelk: { ...request.zelk, askBeside: async () => taken ?? askForColumns('WAIT_FOR_NETWORK') },
  });
  const Layout = await getFilterLayout(FilterGroupID, mode);
  // Rows that an earlier version has kept are in the order of the kept layout.
  const FilterRow = inOrderOf(Layout, content.Columns ?? columnsOf(Layout), content.FilterRow);
  return Object.assign(content, { Layout, FilterRow });
}
