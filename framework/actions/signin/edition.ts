import { SoftwareType } from '../../common/constants';
import { YorpUtils } from '../../common/device/YorpUtils';
import { RequestError } from '../../core/errors';
import { ApplicationActionCreator } from '../ApplicationActionCreator';

/** The failure of a sign-in at a server that this app was not made for. */
const INCOMPATIBLE = 'incompatibleServerAndApp';

/**
 * Checks the server's edition. Rejects when the server says that it is of the other edition. One that does not say
 * counts as the right one.
 */
export async function checkEdition(authorization: string): Promise<void> {
  const isOnPremises = await ApplicationActionCreator.getIsOnPremParameter(authorization);
  if (!isOnPremises.ok) return;
  const edition = isOnPremises.result ? SoftwareType.onPremises : SoftwareType.cloud;
  if (edition !== YorpUtils.getSoftwareType()) throw new RequestError(INCOMPATIBLE);
}
