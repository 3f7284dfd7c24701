import { SettingsKeys, UserStatus } from '../../common/constants';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';
import { resetData } from './dataReset';

export interface NewUser {
  readonly crmUserId: string;
  readonly loginName: string;
  readonly endpointUrl: string;
  /** The user has come through the gateway, which was set up for this sign-in and leads to the documents, too. */
  readonly isByGateway: boolean;
}

/**
 * Makes the device this user's: from here on nothing of anyone else is read or sent. A hand-over that is cut off is done
 * again at the next sign-in. Gives whether it was another user's.
 */
export async function handOver({
  crmUserId,
  loginName,
  endpointUrl,
  isByGateway,
}: NewUser): Promise<boolean> {
  const { auth, settings } = zelk;
  const [status, lastEndpoint, isResetWanted] = await Promise.all([
    SettingsService.getUserStatus(loginName),
    SettingsService.getLastEndpointUrl(),
    SettingsService.getSettingsAndSetToEmptyIfError(SettingsKeys.isClearUserDataChecked),
  ]);

  await settings.set(SettingsKeys.isClearUserDataChecked, 'TRUE'); // until this here is done
  await settings.set(SettingsKeys.isLoggedIn, '0');
  // Before the owner changes: no change of the new user may go out in the name of the old one.
  auth.oauth2.clearAuthTokens();
  const { authToken, office365Authentication } = UserLocalStorage;
  await Promise.all([authToken, office365Authentication].map((secret) => secret.set(null)));
  // Until the new server has named its document server, nothing may go to that of the last one.
  const isOtherServer = lastEndpoint !== '' && lastEndpoint !== endpointUrl;
  if (isOtherServer && !isByGateway)
    await Promise.all([SettingsService.setGuvUrl(''), SettingsService.setConnectionType('')]);
  const lastOwner = auth.currentOwner();
  await auth.setOwner(crmUserId, endpointUrl);

  // A name tells less than the owner's id: the server takes the same user's in several forms.
  const isOther = lastOwner ? lastOwner !== auth.currentOwner() : status !== UserStatus.isSameUser;
  if (isOther || isOtherServer || isResetWanted === 'TRUE') await resetData(isOtherServer);
  await SettingsService.setLastUser(loginName);
  await SettingsService.setLastEndpointUrl(endpointUrl);
  await settings.set(SettingsKeys.isClearUserDataChecked, 'FALSE');
  return isOther;
}
