/*
 * Keeps one switch, which is off until an action turns it on. The answer of the server, a failed
 * fetch and a toggle all go through the same setter, which stores the value before it emits the
 * change.
 */
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    OPPORTUNITY_NUMBER_SETTINGS_FETCH_SUCCESS: { readonly Enabled: boolean };
    OPPORTUNITY_NUMBER_SETTINGS_FETCH_FAILED: undefined;
    OPPORTUNITY_NUMBER_SETTINGS_TOGGLED: undefined;
  }
}

/** Whether the server numbers opportunities, so that nobody types a number. */
class OpportunityNumberSettings extends Store {
  readonly #state = this.hold(() => ({ isEnabled: false }));

  isEnabled(): boolean {
    return this.#state.isEnabled;
  }

  protected override readonly handlers: ActionHandlers = {
    OPPORTUNITY_NUMBER_SETTINGS_FETCH_SUCCESS: ({ Enabled }) => this.#set(Enabled),
    // A failed fetch counts as off, even when an earlier answer had turned the switch on.
    OPPORTUNITY_NUMBER_SETTINGS_FETCH_FAILED: () => this.#set(false),
    OPPORTUNITY_NUMBER_SETTINGS_TOGGLED: () => this.#set(!this.#state.isEnabled),
  };

  #set(isEnabled: boolean): void {
    this.#state.set({ isEnabled });
    this.emitChange();
  }

  // This app uses nothing of what follows.
  clearStore(): void {
    // Goes past `#set`, so it does not call `emitChange`.
    this.#state.set({ isEnabled: false });
  }
}
export const OpportunityNumberSettingsStore = new OpportunityNumberSettings();
