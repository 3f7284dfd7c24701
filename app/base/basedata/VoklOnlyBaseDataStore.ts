/*
 * Keeps the outcome of the last base data load as an error text: the DONE action clears it, the
 * FAILED action sets it, and both tell the listeners.
 */
import { messageOf } from 'tavrin-common/core/messageOf';
import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE: undefined;
    DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED: { error: unknown };
  }
}

/** Whether the last load of what only this application needs has worked. */
class VoklOnlyBaseData extends Store {
  readonly #state = this.hold(() => ({ error: undefined as string | undefined }));

  /**
   * Undefined after a load that worked, but also before the first one has ended.
   */
  getError(): string | undefined {
    return this.#state.error;
  }

  protected override readonly handlers: ActionHandlers = {
    DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE: () => this.#end(undefined),
    DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED: ({ error }) => this.#end(messageOf(error, 'Unknown error')),
  };

  #end(error: string | undefined): void {
    this.#state.set({ error });
    this.emitChange();
  }
}
export const VoklOnlyBaseDataStore = new VoklOnlyBaseData();
