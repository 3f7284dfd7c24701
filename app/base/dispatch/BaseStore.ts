import { Store } from 'tavrin-common/stores/Store';
import { Dispatcher } from './Dispatcher';

/** A store that hears the application's own actions. */
export abstract class BaseStore extends Store {
  constructor() {
    super(Dispatcher);
  }
}
