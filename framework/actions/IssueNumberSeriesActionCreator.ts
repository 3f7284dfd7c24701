import { IssueNumberSeriesAPI } from '../api/IssueNumberSeriesAPI';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { logText } from '../common/device/logText';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from '../common/facts/features';
import { messageOf } from '../core/messageOf';
import { IssueNumberSeriesStore } from '../stores/IssueNumberSeriesStore';
import type { Outcome } from './announce';

/** Announces a read, and logs it at the debug level only: most servers have no number series. */
async function announceRead<T>(
  what: string,
  read: () => Promise<T>,
  done: (result: T) => void,
  failed: () => void,
): Promise<Outcome<T>> {
  try {
    const result = await read();
    LoggerUtils.debug(`[IssueNumberSeriesActionCreator] ${what}: ${logText(result)}`);
    done(result);
    return { ok: true, result };
  } catch (cause) {
    LoggerUtils.debug(`[IssueNumberSeriesActionCreator] Failed to get the ${what}: ${messageOf(cause)}`);
    failed();
    return { ok: false, error: new Error(messageOf(cause), { cause }) };
  }
}

/** The numbers of issues, for the framework's other application. */
export const IssueNumberSeriesActionCreator = {
  // This app uses nothing of what follows.

  /** Asks whether the server numbers issues. Gives undefined while the feature is off. */
  async getIssueNumberSeriesSettings() {
    if (!IsFeatureEnabled('GenerateIssueNumberSeries')) return undefined;
    IssueNumberSeriesStore.clearStore();
    return announceRead(
      'IssueNumberSeriesSettings',
      IssueNumberSeriesAPI.getIssueNumberSeriesSettings,
      (settings) => dispatch('ISSUE_NUMBER_SETTINGS_FETCH_SUCCESS', settings),
      () => dispatch('ISSUE_NUMBER_SETTINGS_FETCH_FAILED'),
    );
  },
  getIssueNumberSeries: () =>
    announceRead(
      'IssueNumberSeries',
      IssueNumberSeriesAPI.getIssueNumberSeries,
      (series) => dispatch('ISSUE_NUMBER_SERIES_FETCH_SUCCESS', series),
      () => dispatch('ISSUE_NUMBER_SERIES_FETCH_FAILED'),
    ),
};
