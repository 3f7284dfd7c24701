/*
 * Asks for the opportunity number settings and the number series, and hands each answer to the
 * stores as a dispatched action. The settings go through announceFact under the name
 * 'opportunityNumbers', the series through announce. In both, a success is written to the debug
 * log before it is dispatched, and a failure is dispatched without its error.
 */
import { OpportunityNumberSettingsAPI } from '../api/OpportunityNumberSettingsAPI';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { logText } from '../common/device/logText';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ReadMode } from '../core/types';
import { announce } from './announce';
import { announceFact } from './announceFact';

const NAME = 'OpportunityNumberSettingsActionCreator';

export const OpportunityNumberSettingsActionCreator = {
  /** Whether the server numbers opportunities. */
  getOpporunityNumberSettings: (mode?: ReadMode) =>
    announceFact(
      'opportunityNumbers',
      () => OpportunityNumberSettingsAPI.getOpportunityNumberSettingsStatus(mode),
      (status) => {
        LoggerUtils.debug(`[${NAME}] Opportunity Number Settings Status: ${logText(status)}`);
        dispatch('OPPORTUNITY_NUMBER_SETTINGS_FETCH_SUCCESS', status);
      },
      () => dispatch('OPPORTUNITY_NUMBER_SETTINGS_FETCH_FAILED'),
    ),

  // This app uses nothing of what follows.
  toggleSettings: (): void => dispatch('OPPORTUNITY_NUMBER_SETTINGS_TOGGLED'),
  // Takes no read mode, unlike the settings above. Listeners learn only that the fetch failed; the
  // error itself is in the returned outcome.
  getOpportunityNumberSeries: () =>
    announce(
      `${NAME} - Failed to get the Opportunity Number Series:`,
      OpportunityNumberSettingsAPI.getOpportunityNumberSeries,
      (series) => {
        LoggerUtils.debug(`[${NAME}] Opportunity Number Series: ${logText(series)}`);
        dispatch('OPPORTUNITY_NUMBER_SERIES_FETCH_SUCCESS', series);
      },
      () => dispatch('OPPORTUNITY_NUMBER_SERIES_FETCH_FAILED'),
    ),
};
