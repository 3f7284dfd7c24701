import { LocalCache } from '../../common/cache/LocalCache';
import { HuxTableIDs, MenuItemTypes } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { CalendarService } from '../../services/CalendarService';
import { NavigationStore } from '../../stores/NavigationStore';
import { FROM_SERVER, succeeds } from '../steps';
import { readChosenMenus, readDateRange } from './downloadSettings';

/** How far a range reaches to either side of today. */
const REACH: Readonly<Record<string, readonly [months: number, days: number]>> = {
  ONE_WEEK: [0, 7],
  TWO_WEEKS: [0, 14],
  ONE_MONTH: [1, 0],
};

/** Gives the ends of a range in epoch ms. A day that its month lacks carries over; an unknown code gives no length. */
export function rangeAround(now: Date, code: string): [from: number, to: number] {
  const reach = REACH[code];
  if (!reach) return [now.getTime(), now.getTime()];
  const end = (side: number): number =>
    new Date(now.getFullYear(), now.getMonth() + side * reach[0], now.getDate() + side * reach[1]).getTime();
  return [end(-1), end(1)];
}

const includesActivities = (listIds: readonly string[]): boolean =>
  NavigationStore.getStartMenu().some(
    ({ '@attributes': { type }, filter: { '@attributes': list } }) =>
      type === MenuItemTypes.filter &&
      list.maintableid.toUpperCase() === HuxTableIDs.KEY_MAINTABLE_ACTIVITY &&
      listIds.includes(list.id.toUpperCase()),
  );

export const CalendarQueueManager = {
  /** Keeps the activities around today: those of the accounts, or all when their list was chosen for offline use. */
  startProcessSequence: (accountIds: readonly string[], withStartMenu = false): Promise<boolean> =>
    succeeds(
      '[CalendarQueueManager - startProcessSequence] Downloading calendar contents to cache has encountered an error:',
      async () => {
        await LocalCache.createCalendarTable();
        const [from, to] = rangeAround(new Date(DateUtils.nowToEpochTime()), await readDateRange());
        const keepsAll = withStartMenu && includesActivities(await readChosenMenus());
        const activities = await CalendarService.getEntityListByDate('Activity', from, to, FROM_SERVER);
        await LocalCache.insertReplaceCalendarContent(
          activities.filter(({ AccountID }) => keepsAll || accountIds.includes(String(AccountID))),
        );
        LoggerUtils.debug('GET CALENDAR CONTENTS HAS FINISHED');
      },
    ),
};
