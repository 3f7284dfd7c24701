import { type Application, ApplicationAPI } from '../api/ApplicationAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { ApplicationService } from '../services/ApplicationService';
import { announce } from './announce';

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
  getApplicationType: () =>
    announce(
      'ApplicationActionCreator - getApplicationType',
      ApplicationService.getApplicationType,
      (type) => dispatch('FETCH_APPLICATION_TYPE_DONE', type),
      () => dispatch('FETCH_APPLICATION_TYPE_FAILED'),
    ),
};
