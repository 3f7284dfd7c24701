import { SoftwareType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { YorpUtils } from '../../common/device/YorpUtils';
import { RequestError } from '../../core/errors';
import { ApplicationService } from '../../services/ApplicationService';
import { SettingsService } from '../../services/SettingsService';

/** The failure of a sign-in at a server that this app was not made for. */
const INCOMPATIBLE = 'incompatibleServerAndApp';

/** Rejects when the server says that it is of the other edition. One that does not say counts as the right one. */
export async function checkEdition(authorization: string): Promise<void> {
  let isOnPremises: boolean;
  try {
    isOnPremises = await ApplicationService.getIsOnPremParameter(authorization);
  } catch (error) {
    LoggerUtils.logZelkError('[edition - checkEdition] The edition of the server is not known:', error);
    return;
  }
  await SettingsService.setIsOnPremParameter(isOnPremises);
  const edition = isOnPremises ? SoftwareType.onPremises : SoftwareType.cloud;
  if (edition !== YorpUtils.getSoftwareType()) throw new RequestError(INCOMPATIBLE);
}
