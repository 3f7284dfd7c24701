/*
 * Holds what is known of the running application: its type and key hash in the store's own state,
 * its id and form factor in the shared `application` object. Dispatched actions fill these through
 * the handlers, and the getters read them back; nothing is fetched here. The id is held back until
 * APPLICATION_INITIALIZED has come, whereas the form factor is given out at any time.
 */
import type { ApplicationTypes } from '../common/constants';
import { type ApplicationId, application } from '../common/facts/application';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_APPLICATION_TYPE_DONE: ApplicationTypes;
    FETCH_APPLIATION_KEYHASH_DONE: string;
  }
}

interface Events {
  APPLICATION_INITIALIZED: undefined;
  FETCH_APPLICATION_TYPE_DONE: undefined;
}

type Unheard = 'APPLICATION_INITIALIZED' | 'FETCH_APPLICATION_TYPE_DONE';

class Application extends Store<Events, Unheard> {
  #isInitialized = false;
  /**
   * The assertions widen both fields; from undefined alone TypeScript would infer a type that
   * takes no later value.
   */
  readonly #state = this.hold(() => ({
    type: undefined as ApplicationTypes | undefined,
    keyHash: undefined as string | undefined,
  }));

  getApplicationType(): ApplicationTypes | undefined {
    return this.#state.type;
  }
  /** The hash of the key with which the installed Android package is signed. */
  getApplicationKeyhash(): string | undefined {
    return this.#state.keyHash;
  }

  protected override readonly handlers: ActionHandlers = {
    APPLICATION_INITIALIZED: ({ applicationId, formFactor }) => {
      // Writes into the imported object instead of replacing it, so whoever holds the same
      // reference sees the new values. The flag is set before the event goes out, so that a
      // listener asking for applicationId gets the id.
      Object.assign(application, { id: applicationId, formFactor });
      this.#isInitialized = true;
      this.emit('APPLICATION_INITIALIZED');
    },
    FETCH_APPLICATION_TYPE_DONE: (type) => {
      this.#state.set({ type });
      this.emit('FETCH_APPLICATION_TYPE_DONE');
    },
    FETCH_APPLIATION_KEYHASH_DONE: (keyHash) => this.#state.set({ keyHash }),
  };

  // This app uses nothing of what follows.

  /** The application's id; undefined until the framework has started. */
  get applicationId(): ApplicationId | undefined {
    return this.#isInitialized ? application.id : undefined;
  }
  get formFactor(): string {
    return application.formFactor;
  }
}
export const ApplicationStore = new Application();
