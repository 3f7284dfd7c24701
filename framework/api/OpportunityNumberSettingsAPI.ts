import { WebAPIExecutor } from '../services/WebAPIExecutor';

/** Whether the server numbers opportunities, and how. */
export const OpportunityNumberSettingsAPI = {
  getOpportunityNumberSettingsStatus: (): Promise<{ readonly Enabled: boolean }> =>
    WebAPIExecutor.getRequest({ urlResource: '/Opportunity/GetNumberSettings' }),
  getOpportunityNumberSeries: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Opportunity/GetNumberSeries' }),
};
