import type { CalendarViewType } from '../constants';
import { getString } from '../facts/texts';

export const CalendarViewConstants = {
  /** Names of the calendar's views in the user's language. */
  getItems: (): Record<CalendarViewType, string> => ({
    month: getString('Label_Month', 'Month'),
    week: getString('Label_Week', 'Week'),
    day: getString('Label_Day', 'Day'),
  }),
};
