import type { ApplicationTypes } from '../common/constants';
import type { Feature } from '../common/records/session';
import type { ReadMode } from '../core/types';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What kind of server this is, and what it lets the app do. */
export const ApplicationService = {
  /** Asked while signing in, with the credentials that are tried. */
  getIsOnPremParameter: async (authorization: string): Promise<boolean> => {
    const answer = await WebAPIExecutor.getRawRequest({
      urlResource: '/Application/IsOnPrem',
      headers: { Authorization: authorization },
      zelk: { mode: 'ONLY_FROM_NETWORK' },
    });
    return String(answer).toLowerCase() === 'true';
  },
  getApplicationType: (): Promise<ApplicationTypes> =>
    WebAPIExecutor.getRequest({ urlResource: '/Application/GetApplicationType' }),
  getFeatureList: (mode?: ReadMode): Promise<readonly Feature[]> =>
    WebAPIExecutor.getRequest({ urlResource: '/Feature/GetFeatureList', zelk: { mode } }),
};
