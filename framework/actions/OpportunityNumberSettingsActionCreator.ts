import { OpportunityNumberSettingsAPI } from '../api/OpportunityNumberSettingsAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { OpportunityNumberSettingsStore } from '../stores/OpportunityNumberSettingsStore';
import { announce } from './announce';

export const OpportunityNumberSettingsActionCreator = {
  toggleSettings: (): void => dispatch('OPPORTUNITY_NUMBER_SETTINGS_TOGGLED'),
  /** Whether the server numbers opportunities. */
  getOpporunityNumberSettings() {
    OpportunityNumberSettingsStore.clearStore();
    return announce(
      'OpportunityNumberSettingsActionCreator - getOpporunityNumberSettings',
      OpportunityNumberSettingsAPI.getOpportunityNumberSettingsStatus,
      (status) => dispatch('OPPORTUNITY_NUMBER_SETTINGS_FETCH_SUCCESS', status),
      () => dispatch('OPPORTUNITY_NUMBER_SETTINGS_FETCH_FAILED'),
    );
  },
  getOpportunityNumberSeries: () =>
    announce(
      'OpportunityNumberSettingsActionCreator - getOpportunityNumberSeries',
      OpportunityNumberSettingsAPI.getOpportunityNumberSeries,
      (series) => dispatch('OPPORTUNITY_NUMBER_SERIES_FETCH_SUCCESS', series),
      () => dispatch('OPPORTUNITY_NUMBER_SERIES_FETCH_FAILED'),
    ),
};
