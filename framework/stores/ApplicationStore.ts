import type { ApplicationTypes } from '../common/constants';
import { type ApplicationId, application } from '../common/facts/application';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_APPLICATION_TYPE_DONE: ApplicationTypes;
  }
}

class Application extends Store {
  #isInitialized = false;
  #type: ApplicationTypes | undefined;

  /** Undefined until the framework has started. */
  get applicationId(): ApplicationId | undefined {
    return this.#isInitialized ? application.id : undefined;
  }
  get formFactor(): string {
    return application.formFactor;
  }
  getApplicationType(): ApplicationTypes | undefined {
    return this.#type;
  }

  protected override readonly handlers: ActionHandlers = {
    APPLICATION_INITIALIZED: ({ applicationId, formFactor }) => {
      Object.assign(application, { id: applicationId, formFactor });
      this.#isInitialized = true;
      this.emitChange({ event: 'APPLICATION_INITIALIZED' });
    },
    FETCH_APPLICATION_TYPE_DONE: (type) => {
      this.#type = type;
      this.emitChange({ event: 'FETCH_APPLICATION_TYPE_DONE' });
    },
  };
}
export const ApplicationStore = new Application();
