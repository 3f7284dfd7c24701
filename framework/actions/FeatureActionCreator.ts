import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ReadMode } from '../core/types';
import { ApplicationService } from '../services/ApplicationService';
import { announce } from './announce';

export const FeatureActionCreator = {
  /** What the server lets the app do. */
  getFeatureList: (mode?: ReadMode) =>
    announce(
      'FeatureActionCreator - getFeatureList',
      () => ApplicationService.getFeatureList(mode),
      (featureList) => dispatch('GET_FEATURE_LIST_SUCCESS', { featureList }),
      () => dispatch('GET_FEATURE_LIST_FAILED'),
    ),
};
