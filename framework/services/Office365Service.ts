import { Constants } from '../common/constants';
import { PluginUtils } from '../common/device/PluginUtils';
import { environment } from '../core/environment';
import { ApplicationStore } from '../stores/ApplicationStore';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What the identity library gives after a sign-in. */
export interface Office365Authentication {
  readonly account?: {
    readonly claims?: readonly { readonly key: string; readonly value: string | number }[];
  };
}
export interface Office365Client {
  readonly authority: string;
  readonly clientId: string;
  readonly tenantId: string;
  readonly resourceUri: string;
}
/** The name under which the app is installed. Only a native shell has one, so it hands it in. */
export interface PackageIdentity {
  readonly packageId: string;
  /** The hash of the key with which the Android package is signed; by default that of `ApplicationStore`. */
  readonly keyHash?: string;
}

const { ANDROID_PREFIX, IOS_PREFIX, WINDOWS_URI } = Constants.O365_REDIRECT_URIS;
const REDIRECT_URIS: Readonly<Record<string, (identity: PackageIdentity) => string>> = {
  Android: ({ packageId, keyHash = ApplicationStore.getApplicationKeyhash() ?? '' }) =>
    `${ANDROID_PREFIX}${packageId}/${encodeURIComponent(keyHash)}`,
  iOS: ({ packageId }) => `${IOS_PREFIX}${packageId.replaceAll('.', '-')}://${packageId}`,
  windows: () => WINDOWS_URI,
};

/** Outlook on the device. */
export const Office365Service = {
  // This app uses nothing of what follows.

  /** Rejects: a browser has no identity library to sign in with. */
  authenticate: (): Promise<never> => PluginUtils.signInInteractive(),

  /** Says whether the token expires in the future. Its claim "exp" counts seconds on iOS and is a date elsewhere. */
  isAccessTokenValid(authentication: Office365Authentication | null | undefined): boolean {
    const expiry = authentication?.account?.claims?.find(({ key }) => key === 'exp')?.value;
    if (expiry === undefined) return false;
    return environment.now() < new Date(PluginUtils.isIos() ? Number(expiry) * 1000 : expiry).getTime();
  },

  /** Gives the options with which the identity library is started. */
  getMsalOptions: ({ authority, clientId, tenantId, resourceUri }: Office365Client) => ({
    authorities: [
      {
        type: 'AAD',
        audience: 'AzureADMyOrg',
        authorityUrl: authority,
        cloudInstance: 'MSALAzurePublicCloudInstance',
        default: true,
      },
    ],
    accountMode: 'MULTIPLE',
    multipleCloudsSupported: false,
    brokerRedirectUri: false,
    scopes: [`${resourceUri}/.default`],
    clientId,
    tenantId,
  }),

  /** Gives the address at which the sign-in returns to the app on this device. */
  getRedirectURIForO365Authentication: (identity: PackageIdentity): string | undefined =>
    REDIRECT_URIS[PluginUtils.getDevicePlatform()]?.(identity),

  getOutlookSettings: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Navigation/OutlookSettings' }),
  /** Says whether the server keeps notes itself or in Outlook. */
  getMailorNone: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/DBRegistry/GetNotesOrOutlook' }),
};
