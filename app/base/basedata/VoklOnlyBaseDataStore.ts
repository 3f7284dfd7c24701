import { type ActionHandlers, errorText } from 'tavrin-common/stores/handlers';
import { Store } from 'tavrin-common/stores/Store';

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE: undefined;
    DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED: { error: unknown };
  }
}

/**
 * Whether the last load of what only this application needs has worked. It hears of it at once, so that whoever awaited the
 * load finds the outcome here.
 */
class VoklOnlyBaseData extends Store {
  #error: string | undefined;

  getError(): string | undefined {
    return this.#error;
  }

  protected override readonly handlers: ActionHandlers = {
    DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE: () => this.#end(undefined),
    DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED: ({ error }) => this.#end(errorText(error, 'Unknown error')),
  };

  #end(error: string | undefined): void {
    this.#error = error;
    this.emitChange();
  }
}
export const VoklOnlyBaseDataStore = new VoklOnlyBaseData();
