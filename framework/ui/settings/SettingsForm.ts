import { DeviceSettingsActionCreator } from '../../actions/DeviceSettingsActionCreator';
import { UXSettingsActionCreator } from '../../actions/UXSettingsActionCreator';
import { logSettingConstants, SettingsKeys } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { appDoes } from '../../common/facts/application';
import { LoggingSettingsLocalStorage } from '../../common/storage/LoggingSettingsLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { settings } from '../../core/settings';
import { SettingsService } from '../../services/SettingsService';
import { DeviceSettingsStore } from '../../stores/DeviceSettingsStore';
import { UXSettingsStore } from '../../stores/UXSettingsStore';
import { ScreenModel } from '../kit/follow';

const { LOG_RETENTION_MIN, LOG_RETENTION_MAX } = logSettingConstants;

/** What the switches and fields of the settings show. */
export interface SettingsChoices {
  readonly isTrace: boolean;
  /** Days, as typed. */
  readonly logRetention: string;
  readonly isClassic: boolean;
  /** The server's locale and time zone rather than the device's. */
  readonly usesServerLocale: boolean;
  readonly usesServerTimeZone: boolean;
  /** What the other application downloads: "ONE_WEEK", "TWO_WEEKS", "ONE_MONTH". */
  readonly dateRange: string;
  /** Upper-cased filter ids of its start menu. */
  readonly downloadedMenus: readonly string[];
}

/** The downloads are read later. */
const chosenNow = (): SettingsChoices => ({
  isTrace: LoggingSettingsLocalStorage.isTraceLogLevelFromLocalStorage(),
  logRetention: LoggingSettingsLocalStorage.getLogRetentionFromLocalStorage() ?? '',
  isClassic: !UXSettingsStore.useModernUi,
  usesServerLocale: !DeviceSettingsStore.useDeviceRegionalSettings,
  usesServerTimeZone: !DeviceSettingsStore.useDeviceTimezoneSettings,
  dateRange: '',
  downloadedMenus: [],
});

/** The settings being edited. Nothing counts before it is saved; then all of it does, at once. */
export class SettingsForm extends ScreenModel {
  readonly #before = chosenNow();
  readonly hasDownloads = appDoes('choosesDownloads');
  choices = this.#before;
  /** English name of the server's locale. */
  localeName = '';
  /** The choices for downloading are known. */
  isReady = !this.hasDownloads;

  change(changes: Partial<SettingsChoices>): void {
    this.choices = { ...this.choices, ...changes };
    this.changed();
  }

  /** Stores and applies the settings. Rejects when something could not be stored; the rest then holds all the same. */
  async save(): Promise<void> {
    const now = this.choices;
    const before = this.#before;
    const { setLogLevel, setLogRetention } = LoggingSettingsLocalStorage;
    const days = ParseUtils.parseWithBoundaries(
      now.logRetention,
      ParseUtils.parseInt,
      LOG_RETENTION_MIN,
      LOG_RETENTION_MAX,
    );
    const stored = [setLogLevel(now.isTrace ? 'trace' : 'info'), setLogRetention(days)];
    if (this.hasDownloads)
      stored.push(
        settings.set(SettingsKeys.huxDateRange, now.dateRange),
        settings.set(SettingsKeys.huxSelectedStartMenuDownloads, JSON.stringify(now.downloadedMenus)),
      );
    if (now.isClassic !== before.isClassic) UXSettingsActionCreator.enableModernUi(!now.isClassic);
    if (now.usesServerLocale !== before.usesServerLocale)
      DeviceSettingsActionCreator.setUseDeviceRegionalSettings(!now.usesServerLocale);
    if (now.usesServerTimeZone !== before.usesServerTimeZone)
      DeviceSettingsActionCreator.setUseDeviceTimezoneSettings(!now.usesServerTimeZone);
    await Promise.all(stored);
  }

  override start(): () => void {
    void this.#nameLocale();
    if (!this.isReady) void this.#readDownloads();
    return () => undefined;
  }

  async #nameLocale(): Promise<void> {
    const code = DateUtils.getLocaleFromQuillet();
    if (!code) return;
    this.localeName = await StringUtils.localeToString(code);
    this.changed();
  }

  async #readDownloads(): Promise<void> {
    const [dateRange, menus] = await Promise.all([
      SettingsService.getHUXDateRange(),
      SettingsService.getSelectedStartMenuDownloads(),
    ]);
    const downloadedMenus = StringUtils.isJson(menus);
    this.isReady = true;
    this.change({
      dateRange: dateRange || 'ONE_WEEK',
      downloadedMenus: Array.isArray(downloadedMenus) ? downloadedMenus.map(String) : [],
    });
  }
}
