import { FeatureConstants } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import { IssueNumberSettingAPI } from '../common/settings/IssueNumberSettingAPI';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

/** `FileData`: a settings document, XML in base64. */
type Settings = { readonly FileData?: string | null };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    ISSUE_NUMBER_SETTINGS_FETCH_SUCCESS: Settings;
    ISSUE_NUMBER_SETTINGS_FETCH_FAILED: undefined;
    ISSUE_NUMBER_SERIES_FETCH_SUCCESS: unknown;
    ISSUE_NUMBER_SERIES_FETCH_FAILED: undefined;
  }
}

/** Whether issues get their numbers from the server, and which. Of the other application. */
class IssueNumberSeries extends Store {
  #settings: Settings | null = null;
  #series: unknown = null;
  #isOn = false;

  get issueNumberSettings(): Settings | null {
    return this.#settings;
  }
  get issueNumberSeries(): unknown {
    return this.#series;
  }
  get isEnabled(): boolean {
    return this.#isOn && IsFeatureEnabled(FeatureConstants.GenerateIssueNumberSeries);
  }
  clearStore(): void {
    this.#series = null;
    this.#setSettings(null);
  }

  protected override readonly handlers: ActionHandlers = {
    ISSUE_NUMBER_SETTINGS_FETCH_SUCCESS: (settings) => this.#setSettings(settings),
    ISSUE_NUMBER_SETTINGS_FETCH_FAILED: () => this.#setSettings(null),
    ISSUE_NUMBER_SERIES_FETCH_SUCCESS: (series) => {
      this.#series = series;
      this.emitChange({ event: 'ISSUE_NUMBER_SERIES_FETCH_SUCCESS', data: series });
    },
    ISSUE_NUMBER_SERIES_FETCH_FAILED: () => {
      this.#series = null;
      this.emitChange({ event: 'ISSUE_NUMBER_SERIES_FETCH_FAILED' });
    },
  };

  #setSettings(settings: Settings | null): void {
    this.#settings = settings;
    this.#isOn = false; // also when the document cannot be read
    this.#isOn = IssueNumberSettingAPI.isGenerateIssueNumberSettingEnabled(settings?.FileData);
  }
}
export const IssueNumberSeriesStore = new IssueNumberSeries();
