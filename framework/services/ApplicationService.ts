import type { ApplicationTypes } from '../common/constants';
import type { Feature } from '../common/records/session';
import type { ReadMode } from '../core/types';
import { isFeatureList } from './answerForms';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What kind of server this is, and what it lets the app do. */
export const ApplicationService = {
  /** Asks whether the server runs on premises, with the credentials that a sign-in is trying. */
  getIsOnPremParameter: async (authorization: string): Promise<boolean> => {
    const answer = await WebAPIExecutor.getRawRequest({
      urlResource: '/Application/IsOnPrem',
      headers: { Authorization: authorization },
      zelk: { mode: 'WAIT_FOR_NETWORK' },
    });
    return String(answer).toLowerCase() === 'true';
  },
  getApplicationType: (): Promise<ApplicationTypes> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Application/GetApplicationType',
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),
  getFeatureList: (mode: ReadMode = 'WAIT_UNLESS_KEPT'): Promise<readonly Feature[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Feature/GetFeatureList',
      zelk: { mode, isWellFormed: isFeatureList },
    }),
};
