import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { Dispatcher } from '../dispatch/Dispatcher';

declare module '../dispatch/AppActionData' {
  interface AppActionData {
    CALENDAR_DISPLAY_INITIAL: undefined;
    CALENDAR_DISPLAY_ONE_WEEK: undefined;
    CALENDAR_DISPLAY_FOUR_WEEK: undefined;
    CALENDAR_SHOW: undefined;
    CALENDAR_HIDE: undefined;
    CALENDAR_DISPLAY_SELECT_DATE: Date;
    /** The new first day of the strip. */
    CALENDAR_DISPLAY_PREV_PAGE: Date;
    CALENDAR_DISPLAY_NEXT_PAGE: Date;
  }
}

/** The strip of days above the agenda, and the notice that a queue has stopped on an error. */
export const CalendarActionCreator = {
  /** Shows this week with today selected. */
  initializeCalendarDisplay: (): void => Dispatcher.dispatch('CALENDAR_DISPLAY_INITIAL'),
  displayOneWeekCalendar: (): void => Dispatcher.dispatch('CALENDAR_DISPLAY_ONE_WEEK'),
  displayFourWeekCalendar: (): void => Dispatcher.dispatch('CALENDAR_DISPLAY_FOUR_WEEK'),
  showCalendar: (): void => Dispatcher.dispatch('CALENDAR_SHOW'),
  selectDate: (day: Date): void => Dispatcher.dispatch('CALENDAR_DISPLAY_SELECT_DATE', day),
  displayPrevPage: (firstDay: Date): void => Dispatcher.dispatch('CALENDAR_DISPLAY_PREV_PAGE', firstDay),
  displayNextPage: (firstDay: Date): void => Dispatcher.dispatch('CALENDAR_DISPLAY_NEXT_PAGE', firstDay),

  displayQMSyncErrorNotification: (hasSyncError: boolean): void =>
    Dispatcher.dispatch('QM_SYNC_ERROR', hasSyncError),
  /** Starts the queues again that have stopped on an error. Online the notice goes, until one stops again. */
  async resendStoppedQueues(): Promise<void> {
    if (ZelkUtils.isOnline()) Dispatcher.dispatch('QM_SYNC_ERROR', false);
    try {
      const queues = await QmListenerService.getQueueIdForAllNonEmptyQueues();
      if (queues.length) await QmListenerService.syncAllWithSyncStatusError();
      LoggerUtils.debug(queues.length ? 'VOKL | syncAllWithSyncStatusError DONE' : 'VOKL | all queues EMPTY');
    } catch (error) {
      LoggerUtils.error(`VOKL | syncAllWithSyncStatusError ERROR ${error}`);
    }
  },
  /** Raises the notice when a queue stands stopped; never takes it back. */
  async isQueueHasSyncStatusError(): Promise<void> {
    try {
      if (await QmListenerService.isQueueHasSyncStatusError()) Dispatcher.dispatch('QM_SYNC_ERROR', true);
    } catch (error) {
      LoggerUtils.error(`[CalendarActionCreator - isQueueHasSyncStatusError] ${error}`);
    }
  },

  // This app uses nothing of what follows.
  hideCalendar: (): void => Dispatcher.dispatch('CALENDAR_HIDE'),
};
