import { SettingsKeys } from '../common/constants';
import { regional } from '../common/facts/regional';
import { settings } from '../core/settings';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';
import { readServerSettings, type ServerSettings, type SettingsDocument } from './settings/serverSettings';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The server's "fieldservicesettings", as `readSettingsDocument` gives them. */
    FIELD_SERVICE_SETTINGS_RECEIVED: SettingsDocument;
  }
}

class Settings extends Store {
  #values = readServerSettings({});

  get<N extends keyof ServerSettings>(name: N): ServerSettings[N] {
    return this.#values[name];
  }
  /** Where the server is. Rejects when nobody has said so yet. */
  getEndpointUrl(): Promise<string> {
    return settings.get(SettingsKeys.endpointUrlDbKey);
  }
  /** Forgets what the server of the last sign-in has said. */
  initializeSettings(): void {
    this.#receive({});
  }

  protected override readonly handlers: ActionHandlers = {
    FIELD_SERVICE_SETTINGS_RECEIVED: (document) => this.#receive(document),
  };

  #receive(document: SettingsDocument): void {
    this.#values = readServerSettings(document);
    regional.serverLocale = this.#values.getServerLocale || undefined;
    regional.serverTimeZone = this.#values.getServerTimeZone || undefined;
    this.emitChange({ event: 'FIELD_SERVICE_SETTINGS_RECEIVED' });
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
