import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DeviceSettingsStore } from 'tavrin-common/stores/DeviceSettingsStore';
import { type AppActionHandlers, BaseStore } from '../../base/dispatch/BaseStore';
import { addDays } from '../days';

interface Events {
  UPDATE_SELECTED_DATE: undefined;
  UPDATE_CALENDAR_DISPLAY: undefined;
}

const untouched = () => ({
  isOneWeek: true,
  isShown: true,
  /** Today, whichever day that is by now, until the technician picks one. */
  selected: undefined as Date | undefined,
  /** The start of the selected day's week, until the technician pages. */
  first: undefined as Date | undefined,
});

type Unheard = 'UPDATE_CALENDAR_DISPLAY';

/** The days that the strip above the agenda shows, and the one that is selected. */
class Calendar extends BaseStore<Events, Unheard> {
  readonly #state = this.hold(untouched);

  isOneWeekCalendarDisplay(): boolean {
    return this.#state.isOneWeek;
  }
  /** The number of days that are shown and paged. */
  getDayIncrement(): number {
    return this.#state.isOneWeek ? 7 : 28;
  }
  getSelectedDate(): Date {
    return this.#state.selected ?? DateUtils.todayToLocaleDate();
  }
  /** The first day that is shown. The day with which weeks begin may have changed since the technician paged. */
  getStartOfWeek(): Date {
    return this.getFirstDateOfWeek(this.#state.first ?? this.getSelectedDate());
  }
  getCalendarWeekList(): Date[] {
    const first = this.getStartOfWeek();
    return Array.from({ length: this.getDayIncrement() }, (_, days) => addDays(first, days));
  }
  /** Weeks begin on Sunday with the device's regional settings, else as the server's configuration says. */
  getFirstDateOfWeek(date: Date): Date {
    const firstDay = DeviceSettingsStore.useDeviceRegionalSettings ? 0 : DateUtils.getFirstDayOfWeek();
    return addDays(date, -((date.getDay() - firstDay + 7) % 7));
  }

  protected override readonly handlers: AppActionHandlers = {
    CALENDAR_DISPLAY_INITIAL: () => this.#show({ isOneWeek: true, selected: undefined, first: undefined }),
    CALENDAR_DISPLAY_ONE_WEEK: () => this.#show({ isOneWeek: true, first: undefined }),
    CALENDAR_DISPLAY_FOUR_WEEK: () => this.#show({ isOneWeek: false }),
    CALENDAR_SHOW: () => this.#show({ isShown: true }),
    CALENDAR_HIDE: () => this.#show({ isShown: false }),
    CALENDAR_DISPLAY_NEXT_PAGE: (first) => this.#show({ first }),
    CALENDAR_DISPLAY_PREV_PAGE: (first) => this.#show({ first }),
    CALENDAR_DISPLAY_SELECT_DATE: (selected) => {
      this.#state.set({ selected, first: this.getStartOfWeek() });
      this.emit('UPDATE_SELECTED_DATE');
    },
  };

  #show(changes: Partial<ReturnType<typeof untouched>>): void {
    this.#state.set(changes);
    this.emit('UPDATE_CALENDAR_DISPLAY');
  }

  // This app uses nothing of what follows.
  shouldShowCalendar(): boolean {
    return this.#state.isShown;
  }
}
export const CalendarStore = new Calendar();
