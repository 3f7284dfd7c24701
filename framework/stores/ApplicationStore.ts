import type { ApplicationTypes } from '../common/constants';
import { type ApplicationId, application } from '../common/facts/application';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_APPLICATION_TYPE_DONE: ApplicationTypes;
  }
}

interface Events {
  APPLICATION_INITIALIZED: undefined;
  FETCH_APPLICATION_TYPE_DONE: undefined;
}

class Application extends Store<Events> {
  #isInitialized = false;
  readonly #state = this.hold(() => ({ type: undefined as ApplicationTypes | undefined }));

  /** Undefined until the framework has started. */
  get applicationId(): ApplicationId | undefined {
    return this.#isInitialized ? application.id : undefined;
  }
  get formFactor(): string {
    return application.formFactor;
  }
  getApplicationType(): ApplicationTypes | undefined {
    return this.#state.type;
  }

  protected override readonly handlers: ActionHandlers = {
    APPLICATION_INITIALIZED: ({ applicationId, formFactor }) => {
      Object.assign(application, { id: applicationId, formFactor });
      this.#isInitialized = true;
      this.emit('APPLICATION_INITIALIZED');
    },
    FETCH_APPLICATION_TYPE_DONE: (type) => {
      this.#state.set({ type });
      this.emit('FETCH_APPLICATION_TYPE_DONE');
    },
  };
}
export const ApplicationStore = new Application();
