import { WebAPIExecutor } from '../services/WebAPIExecutor';

/** Whether the server numbers opportunities, and how. */
export const OpportunityNumberSettingsAPI = {
  getOpportunityNumberSettingsStatus: (): Promise<{ readonly Enabled: boolean }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Opportunity/GetNumberSettings',
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),

  // This app uses nothing of what follows.
  getOpportunityNumberSeries: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Opportunity/GetNumberSeries' }),
};
