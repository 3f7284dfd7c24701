import { LoggerUtils } from '../common/device/LoggerUtils';
import { SettingsService } from '../services/SettingsService';

export const SignInAPI = {
  /** Signs out and never rejects: whoever wants to leave is signed out for the app in any case. */
  signOut: (keepsEndpoint = false): Promise<void> =>
    SettingsService.setUserToSignOut(keepsEndpoint).catch((error: unknown) =>
      LoggerUtils.error(
        `[SignInAPI - signOut - SettingService.setUserToSignOut] signoutProcess error: ${error}`,
      ),
    ),
};
