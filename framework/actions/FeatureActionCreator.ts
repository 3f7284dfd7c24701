/*
 * Reads what features the server allows and hands the list to the stores; `mode` goes on to the
 * service, and a failure is announced without its error.
 */
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ReadMode } from '../core/types';
import { ApplicationService } from '../services/ApplicationService';
import { announceFact } from './announceFact';

export const FeatureActionCreator = {
  /** What the server lets the app do. */
  getFeatureList: (mode?: ReadMode) =>
    announceFact(
      'features',
      () => ApplicationService.getFeatureList(mode),
      (featureList) => dispatch('GET_FEATURE_LIST_SUCCESS', { featureList }),
      () => dispatch('GET_FEATURE_LIST_FAILED'),
    ),
};
