import type { WithNames } from 'tavrin-common/common/dispatch/Actions';
import type { ActionTypes } from './ActionTypes';

/** Action type → its data, for the application's `Dispatcher`. A store adds its own beside its handlers. */
// biome-ignore lint/suspicious/noEmptyInterface: the stores fill it
export interface AppActionData {}

/** Everything that `Dispatcher.dispatch` accepts. */
export type AppActions = WithNames<AppActionData, keyof typeof ActionTypes>;
