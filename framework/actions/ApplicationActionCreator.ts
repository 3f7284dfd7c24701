import { type Application, ApplicationAPI } from '../api/ApplicationAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { ApplicationService } from '../services/ApplicationService';
import { announce } from './announce';

export const ApplicationActionCreator = {
  /**
   * Starts the framework; `startBrowserEnvironment` comes before. `onRebuild` is called when the data on the device
   * cannot be used and is about to be built anew. Rejects when the app cannot be started.
   */
  async initializeApp(application: Application, onRebuild?: () => void): Promise<void> {
    await ApplicationAPI.init(application, onRebuild);
    dispatch('APPLICATION_INITIALIZED', { initialized: true, ...application });
  },
  getApplicationType: (): Promise<void> =>
    announce(
      'ApplicationActionCreator - getApplicationType',
      ApplicationService.getApplicationType,
      (type) => dispatch('FETCH_APPLICATION_TYPE_DONE', type),
      () => dispatch('FETCH_APPLICATION_TYPE_FAILED'),
    ),
};
