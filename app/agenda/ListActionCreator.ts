import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { LatestReads } from 'tavrin-common/actions/LatestReads';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { zelk } from 'tavrin-common/core/zelk';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { Dispatcher } from '../base/dispatch/Dispatcher';
import type { CalendarFilterListResult, GroupByColumn } from '../base/state/AgendaList';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { calendarFilterSetting } from '../base/state/calendarFilterSetting';
import type { AgendaLoad, LoadKind } from './load/AgendaLoad';
import { loadAgenda } from './load/loadAgenda';

/** The result is undefined when a newer load has replaced this one, or when the device alone has no rows. */
export type LoadOutcome = Outcome<AgendaLoad | undefined>;

const loads = new LatestReads();

function show({ kind, crmUserId, layout, rows, latestChanges, openWork }: AgendaLoad): void {
  if (crmUserId !== (UserLocalStorage.getCrmUserId() ?? '')) return;
  ListActionCreator.fetchCalendarFilterListDone({
    layout,
    filter: { MainTableID: layout.MainTableID, FilterRow: rows },
    maxChangeStatusList: latestChanges,
    isFromManualRefresh: kind === 'refresh',
    withIncompleteAndPendingTransactions:
      kind === 'device' ? CalendarFilterStore.getWithIncompleteAndPendingTransactions() : openWork,
  });
}

/** Loads and shows the agenda. Given `isStillNeeded`, a running load goes on and this one shows only if needed. */
const load = (filterGroupId: string, kind: LoadKind, isStillNeeded?: () => boolean): Promise<LoadOutcome> =>
  loads.announce({
    what: 'ListActionCreators - fetchCalendarFilterAsPromise - fetchLayoutAndContent',
    continues: Boolean(isStillNeeded),
    work: (isLatest) => loadAgenda(filterGroupId, kind, isLatest),
    done: (loaded) => (isStillNeeded?.() ?? true) && show(loaded),
    failed: (error) => kind !== 'device' && ListActionCreator.fetchCalendarFilterListFailed(error),
  });

/** A refresh waits as long as the server takes. Once that is silent, the device's rows stand in meanwhile. */
async function refresh(filterGroupId: string): Promise<LoadOutcome> {
  let isWaiting = true;
  const refreshed = load(filterGroupId, 'refresh').finally(() => {
    isWaiting = false;
  });
  if (!(await zelk.unlessServerSilent(refreshed))) await load(filterGroupId, 'device', () => isWaiting);
  return refreshed;
}

async function upload(outcome: LoadOutcome, isFromManualRefresh: boolean): Promise<void> {
  const { uploadLeftBehind } = await import('./load/uploadLeftBehind');
  await uploadLeftBehind(outcome.ok ? outcome.result : undefined);
  if (!outcome.ok || !isFromManualRefresh || !IsFeatureEnabled('UploadCachedTransactionsOnFilterRefresh'))
    return;
  // A refresh that a newer load has replaced still uploads.
  const ids =
    outcome.result?.rows.map((row) => row.PrimaryKey) ?? CalendarFilterStore.getServiceAssignmentIDList();
  if (ids.length) await (await import('tavrin-common/api/uploadPendingChanges')).uploadPendingChanges(ids);
}

/** Loads the agenda, and changes how it is searched, sorted and grouped. */
export const ListActionCreator = {
  /**
   * With `retrieveFromUserData` it shows the rows that the device has, if any, and does nothing else. Otherwise the
   * uploads and the preparation for offline work go on behind the outcome.
   */
  async fetchCalendarFilterList(
    filterGroupId: string,
    retrieveFromUserData = false,
    isFromManualRefresh = false,
  ): Promise<LoadOutcome> {
    if (retrieveFromUserData) return load(filterGroupId, 'device');
    const outcome = await (isFromManualRefresh ? refresh(filterGroupId) : load(filterGroupId, 'full'));
    void announce('ListActionCreator - upload', () => upload(outcome, isFromManualRefresh));
    const { result } = outcome.ok ? outcome : {};
    if (result)
      void announce('ListActionCreator - prepare', async () =>
        (await import('./load/prepareOffline')).prepareOffline(result),
      );
    return outcome;
  },

  fetchCalendarFilterListDone(result: CalendarFilterListResult): void {
    calendarFilterSetting.keepGroupByChoices(result.layout);
    FilterListStore.saveCalendarFilter(result.filter?.FilterRow ?? null, result.layout);
    Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_DONE', result);
  },
  fetchCalendarFilterListFailed: (error: unknown): void =>
    Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_FAILED', { error }),

  filterCalendarFilterList(searchString: string): void {
    calendarFilterSetting.change({ searchString });
    Dispatcher.dispatch('FILTER_CALENDAR_FILTER_LIST');
  },
  sortCalendarFilterList(isAscending: boolean): void {
    calendarFilterSetting.change({ isAscending });
    Dispatcher.dispatch('SORT_CALENDAR_FILTER_LIST');
  },
  groupCalendarFilterList(selectedGroupByColumn: GroupByColumn | null): void {
    calendarFilterSetting.change({ selectedGroupByColumn });
    Dispatcher.dispatch('GROUP_CALENDAR_FILTER_LIST');
  },
  /** Empties the search; the header then empties its field. */
  resetCalendarFilterList(): void {
    calendarFilterSetting.change({ searchString: '' });
    Dispatcher.dispatch('RESET_CALENDAR_FILTER_LIST');
  },

  // This app uses nothing of what follows.
  fetchCalendarFilterListForItemUpdateDone(
    list: Pick<CalendarFilterListResult, 'layout' | 'filter' | 'maxChangeStatusList'>,
  ): void {
    calendarFilterSetting.keepGroupByChoices(list.layout);
    Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE', list);
  },
};
