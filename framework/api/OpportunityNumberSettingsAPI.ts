import type { ReadMode } from '../core/types';
import { isNumberSetting } from '../services/answerForms';
import { WebAPIExecutor } from '../services/WebAPIExecutor';

/** Whether the server numbers opportunities, and how. */
export const OpportunityNumberSettingsAPI = {
  getOpportunityNumberSettingsStatus: (
    mode: ReadMode = 'WAIT_UNLESS_KEPT',
  ): Promise<{ readonly Enabled: boolean }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Opportunity/GetNumberSettings',
      zelk: { mode, isWellFormed: isNumberSetting },
    }),

  // This app uses nothing of what follows.
  getOpportunityNumberSeries: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Opportunity/GetNumberSeries' }),
};
