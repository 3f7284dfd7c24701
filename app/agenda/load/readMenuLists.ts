// Reads ahead the start menu's other lists, with the records that their rows open.
import { announce } from 'tavrin-common/actions/announce';
import { takesTimeReports } from 'tavrin-common/actions/lists/listContent';
import { keepRefusedReceipts } from 'tavrin-common/api/receipts/refusedReceipt';
import { MenuItemTypes } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { keyedRows } from 'tavrin-common/common/lists/keyedRows';
import { tableOfRow } from 'tavrin-common/common/lists/tableOfRow';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { StartMenuEntry } from 'tavrin-common/common/records/session';
import { readAheadMarks } from 'tavrin-common/common/storage/readAheadMarks';
import type { ReadMode } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { isRefusedForGood, requireAll } from 'tavrin-common/services/assignments/requireAll';
import { readRecordAhead } from 'tavrin-common/services/entities/preRead';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { PAGE_SIZE, startOfToday } from 'tavrin-common/services/filterlists/contentRequest';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';

type ListEntry = StartMenuEntry['filter']['@attributes'];

interface List {
  /** The table that the menu's entry names. */
  readonly mainTableId: string;
  readonly layout: FilterLayoutResponse;
  readonly rows: readonly FilterRow[];
}

/** Reads the first rows as the list's screen asks for them, and the query that puts the device's own reports among them. */
async function readList(
  { id: filterGroupId, maintableid: mainTableId }: ListEntry,
  mode: ReadMode,
): Promise<List> {
  const layout = await FilterListService.getFilterLayout(filterGroupId, mode);
  const { UsePaging, SubFilterList } = await FilterListService.getMetadata(filterGroupId, mode);
  const list = { filterGroupId, filterId: SubFilterList[0]?.FilterID, mode } as const;
  const query = takesTimeReports(layout)
    ? [FilterListService.getFilterQueryUsed(list, layout.MainTableID.toUpperCase())]
    : [];
  requireAll(await Promise.allSettled(query));
  const firstPage = { ...list, isPaging: true, pageNumber: 1, pageSize: PAGE_SIZE };
  const content = await (Number(UsePaging) === 1
    ? FilterListService.getFilterContent(firstPage)
    : FilterListService.getFilterContent(list, { P8: startOfToday() }));
  return {
    mainTableId,
    layout: content.Layout,
    rows: keyedRows(content.FilterRow ?? []).slice(0, PAGE_SIZE),
  };
}

/** Reads the records of rows that say something new. Gives what the rows say whose records lie on the device. */
async function readRecords(
  { mainTableId, layout, rows }: List,
  known: Readonly<Record<string, string>>,
  mayRead: () => boolean,
  mode: ReadMode,
): Promise<Record<string, string>> {
  const read: Record<string, string> = {};
  await inGroups(rows, async (row) => {
    const said = JSON.stringify(row.Row.map(({ Value }) => Value));
    if (known[row.PrimaryKey] !== said) {
      if (!mayRead()) return;
      await readRecordAhead(tableOfRow(mainTableId, layout, row), row.PrimaryKey, mode);
      keepRefusedReceipts([row], layout);
    }
    read[row.PrimaryKey] = said;
  });
  return read;
}

/** Has each list read anew, however recent it is. That holds until it was, also by a later load. */
export function retireMenuLists(): void {
  for (const { '@attributes': entry, filter } of NavigationStore.getStartMenu()) {
    if (entry.type !== MenuItemTypes.filter) continue;
    const mark = readAheadMarks.menuList(filter['@attributes'].id);
    mark.set({ ...mark.get(), readAt: 0 });
  }
}

/**
 * Reads each list anew after some minutes, since the office approves what was reported, and sends goods, at any time of the
 * day, and at once after a refusal. What could not be read is tried again by the next load of the agenda.
 */
export async function readMenuLists(mayRead: () => boolean): Promise<void> {
  for (const { '@attributes': entry, filter } of NavigationStore.getStartMenu()) {
    const filterGroupId = filter['@attributes'].id;
    const mark = readAheadMarks.menuList(filterGroupId);
    const { readAt, records: known } = mark.get();
    const now = DateUtils.nowToEpochTime();
    if (entry.type !== MenuItemTypes.filter || zelk.takingAlong.counts(readAt) || !mayRead()) continue;
    const mode = readAt ? 'TAKE_ALONG' : 'TAKE_ANEW';
    const list = await announce(`prepareOffline - menu list ${filterGroupId}`, () =>
      readList(filter['@attributes'], mode),
    );
    if (list.ok) {
      const records = await readRecords(list.result, known, mayRead, mode);
      const isWhole = list.result.rows.every(({ PrimaryKey }) => PrimaryKey in records);
      mark.set({ readAt: isWhole ? now : 0, records });
    } else if (isRefusedForGood(list.error)) mark.set({ readAt: now, records: known });
  }
}
