import { SettingsKeys } from '../common/constants';
import { regional } from '../common/facts/regional';
import { settings } from '../core/settings';
import { type ActionHandlers, Store } from './Store';
import { readServerSettings, type ServerSettings, type SettingsDocument } from './settings/serverSettings';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The server's "fieldservicesettings", as `readSettingsDocument` gives them. */
    FIELD_SERVICE_SETTINGS_RECEIVED: SettingsDocument;
  }
}

interface Events {
  FIELD_SERVICE_SETTINGS_RECEIVED: undefined;
}

class Settings extends Store<Events> {
  readonly #state = this.hold(() => ({ values: readServerSettings({}) }));

  get<N extends keyof ServerSettings>(name: N): ServerSettings[N] {
    return this.#state.values[name];
  }
  /** Forgets what the server of the last sign-in has said. */
  initializeSettings(): void {
    this.#receive({});
  }

  protected override readonly handlers: ActionHandlers = {
    USER_CHANGED: () => this.initializeSettings(),
    FIELD_SERVICE_SETTINGS_RECEIVED: (document) => this.#receive(document),
  };

  #receive(document: SettingsDocument): void {
    this.#state.set({ values: readServerSettings(document) });
    regional.serverLocale = this.#state.values.getServerLocale || undefined;
    regional.serverTimeZone = this.#state.values.getServerTimeZone || undefined;
    this.emit('FIELD_SERVICE_SETTINGS_RECEIVED');
  }

  // This app uses nothing of what follows.

  /** Where the server is. Rejects when nobody has said so yet. */
  getEndpointUrl(): Promise<string> {
    return settings.get(SettingsKeys.endpointUrlDbKey);
  }
}

type Getters = { readonly [N in keyof ServerSettings]: () => ServerSettings[N] };
const store = new Settings();
const names = Object.keys(readServerSettings({})) as (keyof ServerSettings)[];

/** Has a getter for each of the server's settings: `SettingsStore.getAutoreportTime()`. */
export const SettingsStore = Object.assign(
  store,
  Object.fromEntries(names.map((name) => [name, () => store.get(name)])) as unknown as Getters,
);
