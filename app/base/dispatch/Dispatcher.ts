import { DeferredDispatcher } from 'tavrin-common/common/dispatch/DeferredDispatcher';

/** Reaches the application's own stores, a tick after the call. */
export const Dispatcher = new DeferredDispatcher();
