import type { LifecycleActions } from 'tavrin-common/common/dispatch/lifecycle';
import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';
import type { AppActionData } from './AppActionData';
import { Dispatcher } from './Dispatcher';

type Heard = AppActionData & LifecycleActions;
export type AppActionHandlers = ActionHandlers<Heard>;

/** A store that hears the application's own actions, and those on which all stores empty themselves. */
export abstract class BaseStore<Events = object, Unheard extends keyof Events = never> extends Store<
  Events,
  Unheard,
  Heard
> {
  constructor() {
    super(Dispatcher);
  }
}
