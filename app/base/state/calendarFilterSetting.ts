import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { storedJson } from 'tavrin-common/common/storage/LocalStore';
import type { CalendarFilterSetting } from './AgendaList';
import { groupByChoices, PLANNED_START } from './agendaColumns';

const UNTOUCHED: CalendarFilterSetting = {
  searchString: '',
  isSearchVisible: false,
  isAscending: true,
  selectedGroupByColumn: null,
  navigationData: null,
};
const setting = storedJson<Partial<CalendarFilterSetting>>('CALENDAR_FIILTER_SETTING', {});

/** How the technician searches, sorts and groups the agenda. Whoever changes it then says so by an action. */
export const calendarFilterSetting = {
  get: (): CalendarFilterSetting => ({ ...UNTOUCHED, ...setting.get() }),
  change: (changes: Partial<CalendarFilterSetting>): void =>
    setting.set({ ...calendarFilterSetting.get(), ...changes }),
  clearSearch: (): void => calendarFilterSetting.change({ searchString: '', isSearchVisible: false }),

  /** Stores, at every load, what the list can be grouped by. A choice made once stays, whatever the list shows now. */
  keepGroupByChoices(layout: FilterLayoutResponse | null | undefined): void {
    if (!layout) return;
    const filterGroupList = groupByChoices(layout);
    const chosen = calendarFilterSetting.get().selectedGroupByColumn;
    calendarFilterSetting.change({
      filterGroupList,
      selectedGroupByColumn: chosen ?? filterGroupList[0] ?? null,
    });
  },

  /** Gives the column by which the list is grouped: the chosen one, unless only an earlier layout had it. */
  groupByColumn(layout: FilterLayoutResponse | null | undefined) {
    const { selectedGroupByColumn: chosen } = calendarFilterSetting.get();
    const columnOf = (name?: string) => layout?.ColumnList.find(({ ColumnName }) => ColumnName === name);
    return columnOf(chosen?.ColumnName) ?? columnOf(PLANNED_START);
  },

  // This app uses nothing of what follows.
  clear: setting.clear,
};
