/*
 * Turns a filter group and a kind of load into the `AgendaLoad` that the steps of `loadAgenda`
 * work on. The kind decides whether device or server is asked, `soundRows` cleans what comes, and
 * the result also records who asked, when, and where the rows came from. The lists that later
 * steps fill start empty.
 */
import { isDateField } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { keyedRows } from 'tavrin-common/common/lists/keyedRows';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import { ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import type { ReadMode } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { listedElements } from 'tavrin-common/services/assignments/whoseJob';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { startOfToday } from 'tavrin-common/services/filterlists/contentRequest';
import type { AgendaLoad, LoadKind } from './AgendaLoad';

/**
 * `full` names no mode and so leaves the choice to the service; a refresh prefers the server but
 * accepts kept rows.
 */
const MODES: Readonly<Record<LoadKind, ReadMode | undefined>> = {
  device: 'ONLY_FROM_CACHE',
  full: undefined,
  refresh: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE',
};

/** Empties the cells that make no sense and leaves out rows without a key, so that neither costs the whole agenda. */
function soundRows({ ColumnList }: FilterLayoutResponse, rows: readonly (FilterRow | null)[]): FilterRow[] {
  const dateColumns = ColumnList.filter(({ FilterFieldType }) => isDateField(Number(FilterFieldType)));
  const dates = new Set(dateColumns.map(({ ColumnOrder }) => ColumnOrder));
  // Null is sound in any column. A date fails when its time is NaN, another cell when it holds an
  // object.
  const isSound = ({ ColumnOrder, Value }: FilterRow['Row'][number]): boolean =>
    Value === null ||
    (dates.has(ColumnOrder)
      ? !Number.isNaN(DateUtils.utcDateTimeToEpochTime(String(Value)))
      : typeof Value !== 'object');
  // Rows and bad cells are copied, not changed, and an emptied cell keeps its `ColumnOrder`.
  return keyedRows(rows).map((row) => ({
    ...row,
    Row: row.Row.map((cell) => (isSound(cell) ? cell : { ...cell, Value: null })),
  }));
}

/** Reads the agenda's layout and today's rows. Gives nothing when only the device is asked and it has none yet. */
export async function readList(filterGroupId: string, kind: LoadKind): Promise<AgendaLoad | undefined> {
  // Taken before the wait, so the load stays tied to the user who asked; `prepareOffline` stops
  // when another has signed in.
  const crmUserId = UserLocalStorage.getCrmUserId() ?? '';
  const content = await FilterListService.getContentAsShown(
    filterGroupId,
    { P8: startOfToday() },
    { mode: MODES[kind] },
  ).catch((cause: unknown) => {
    // A first start without kept rows is no error: undefined ends the load quietly. Other kinds
    // throw, with the original error as cause.
    if (kind === 'device') return undefined;
    throw new Error(`Error retrieving layout and content for filtergroupID: ${filterGroupId}`, { cause });
  });
  if (!content) return undefined;
  const { Layout: layout } = content;
  const rowsAskedAt = zelk.askedAtOf(content);
  return {
    kind,
    filterGroupId,
    crmUserId,
    layout,
    rows: soundRows(layout, content.FilterRow),
    areRowsKept: zelk.originOf(content) !== 'SERVER',
    rowsAskedAt,
    listed: listedElements(filterGroupId, rowsAskedAt),
    knownJobs: ListedJobsLocalStorage.ofUser(crmUserId).get(),
    unlisted: [],
    undecided: [],
    openWork: [],
    latestChanges: [],
  };
}
