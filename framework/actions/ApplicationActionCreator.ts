import { type Application, ApplicationAPI } from '../api/ApplicationAPI';
import { PluginUtils } from '../common/device/PluginUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ReadMode } from '../core/types';
import { ApplicationService } from '../services/ApplicationService';
import { SettingsService } from '../services/SettingsService';
import { announce } from './announce';
import { announceFact } from './announceFact';

export const ApplicationActionCreator = {
  /**
   * Starts the framework; `startBrowserEnvironment` comes before. `onRebuild` is called when the data on the device
   * cannot be used and is about to be built anew. Fails when the app cannot be started.
   */
  initializeApp: (application: Application, onRebuild?: () => void) =>
    announce(
      'ApplicationActionCreator - initializeApp',
      () => ApplicationAPI.init(application, onRebuild),
      () => dispatch('APPLICATION_INITIALIZED', { initialized: true, ...application }),
    ),
  /** Asks whether the server runs on premises and stores the answer. Without an answer true is stored. */
  getIsOnPremParameter: (authToken: string) =>
    announce('ApplicationActionCreator - getIsOnPremParameter', async () => {
      let isOnPremises = true;
      try {
        isOnPremises = await ApplicationService.getIsOnPremParameter(authToken);
        return isOnPremises;
      } finally {
        await SettingsService.setIsOnPremParameter(isOnPremises);
      }
    }),
  getApplicationType: (mode?: ReadMode) =>
    announceFact(
      'applicationType',
      () => ApplicationService.getApplicationType(mode),
      ({ type }) => dispatch('FETCH_APPLICATION_TYPE_DONE', type),
      () => dispatch('FETCH_APPLICATION_TYPE_FAILED'),
    ),

  // This app uses nothing of what follows.
  getApplicationKeyHash: () =>
    announce(
      'ApplicationActionCreator - getApplicationKeyHash',
      () => PluginUtils.getAppKeyHash(),
      (keyHash) => dispatch('FETCH_APPLIATION_KEYHASH_DONE', keyHash),
      () => dispatch('FETCH_APPLIATION_KEYHASH_FAILED'),
    ),
};
