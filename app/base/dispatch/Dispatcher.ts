import { DeferredDispatcher } from 'tavrin-common/common/dispatch/DeferredDispatcher';
import type { AppActions } from './AppActionData';

/** Reaches the application's own stores, a tick after the call. */
export const Dispatcher = new DeferredDispatcher<AppActions>();
