import type { ApplicationTypes } from '../common/constants';
import type { Feature } from '../common/records/session';
import { noteOrigin } from '../core/read/answerOrigin';
import type { ReadMode } from '../core/types';
import { isFeatureList, isNumber } from './answerForms';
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
  /** Gives the type in a record: a number alone would not tell whether it was kept. */
  getApplicationType: async (
    mode: ReadMode = 'WAIT_UNLESS_KEPT',
  ): Promise<{ readonly type: ApplicationTypes }> => {
    const answer = await WebAPIExecutor.getRequestWithTimestamp<ApplicationTypes>({
      urlResource: '/Application/GetApplicationType',
      zelk: { mode, isWellFormed: isNumber },
    });
    return noteOrigin({ ...answer, body: { type: answer.body } }).body;
  },
  getFeatureList: (mode: ReadMode = 'WAIT_UNLESS_KEPT'): Promise<readonly Feature[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Feature/GetFeatureList',
      zelk: { mode, isWellFormed: isFeatureList },
    }),
};
