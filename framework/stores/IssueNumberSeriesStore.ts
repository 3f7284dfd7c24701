/*
 * Keeps two fetched answers about issue numbers: a settings document and a number series. Both
 * outcomes of the settings fetch go through one private setter, which derives an on/off flag from
 * the document, while the series outcomes store their value and emit an event of the same name.
 * Whether numbering is enabled then depends on that flag and on a feature switch together.
 */
import { FeatureConstants } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import { IssueNumberSettingAPI } from '../common/utils/IssueNumberSettingAPI';
import { type ActionHandlers, type Relayed, Store } from './Store';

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

type Events = Relayed<'ISSUE_NUMBER_SERIES_FETCH_SUCCESS' | 'ISSUE_NUMBER_SERIES_FETCH_FAILED'>;

type Unheard = 'ISSUE_NUMBER_SERIES_FETCH_FAILED' | 'ISSUE_NUMBER_SERIES_FETCH_SUCCESS';

/** Whether issues get their numbers from the server, and which. Of the other application. */
class IssueNumberSeries extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    settings: null as Settings | null,
    series: null as unknown,
    isOn: false,
  }));

  protected override readonly handlers: ActionHandlers = {
    // Neither settings outcome emits an event here; only the two series outcomes do.
    ISSUE_NUMBER_SETTINGS_FETCH_SUCCESS: (settings) => this.#setSettings(settings),
    ISSUE_NUMBER_SETTINGS_FETCH_FAILED: () => this.#setSettings(null),
    ISSUE_NUMBER_SERIES_FETCH_SUCCESS: (series) => {
      this.#state.set({ series });
      this.emit('ISSUE_NUMBER_SERIES_FETCH_SUCCESS', series);
    },
    ISSUE_NUMBER_SERIES_FETCH_FAILED: () => {
      this.#state.set({ series: null });
      this.emit('ISSUE_NUMBER_SERIES_FETCH_FAILED');
    },
  };

  #setSettings(settings: Settings | null): void {
    this.#state.set({ settings, isOn: false }); // also when the document cannot be read
    // After a failed fetch `settings` is null and the check gets undefined, so no flag from an
    // earlier document survives.
    this.#state.set({ isOn: IssueNumberSettingAPI.isGenerateIssueNumberSettingEnabled(settings?.FileData) });
  }

  // This app uses nothing of what follows.
  get issueNumberSettings(): Settings | null {
    return this.#state.settings;
  }
  get issueNumberSeries(): unknown {
    return this.#state.series;
  }
  /**
   * The feature is asked at each read once the document allows numbering, so a switched feature
   * counts without another settings fetch.
   */
  get isEnabled(): boolean {
    return this.#state.isOn && IsFeatureEnabled(FeatureConstants.GenerateIssueNumberSeries);
  }
  clearStore(): void {
    this.#state.set({ series: null });
    this.#setSettings(null);
  }
}
export const IssueNumberSeriesStore = new IssueNumberSeries();
