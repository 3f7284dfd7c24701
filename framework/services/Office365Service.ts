import { PluginUtils } from '../common/device/PluginUtils';
import { WebAPIExecutor } from './WebAPIExecutor';

/** Outlook on the device. */
export const Office365Service = {
  /** Rejects: a browser has no identity library to sign in with. */
  authenticate: (): Promise<never> => PluginUtils.signInInteractive(),
  getOutlookSettings: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Navigation/OutlookSettings' }),
  /** Whether the server keeps notes itself or in Outlook. */
  getMailorNone: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/DBRegistry/GetNotesOrOutlook' }),
};
