import { type LogLevel, logger } from '../../core/log/logger';
import { settings } from '../../core/settings';
import { logSettingConstants, SettingsKeys } from '../constants';
import { LoggerUtils } from '../device/LoggerUtils';
import { ParseUtils } from '../utils/ParseUtils';
import { storedText } from './LocalStore';

const { LOG_RETENTION_MIN, LOG_RETENTION_MAX, LOG_RETENTION_DEFAULT } = logSettingConstants;

/** Copies of two settings that are wanted before the core has started. */
const logLevel = storedText(SettingsKeys.logLevel);
const logRetention = storedText(SettingsKeys.logRetentionPeriod);

const settingOf = (key: SettingsKeys): Promise<string | undefined> =>
  settings.get(key).catch(() => undefined);

export const LoggingSettingsLocalStorage = {
  /** The audit log keeps lines from that level on. */
  async setLogLevel(level: LogLevel): Promise<void> {
    logger.setPersistenceLevel(level);
    logLevel.set(level);
    await settings.set(SettingsKeys.logLevel, level);
  },
  isTraceLogLevelFromLocalStorage: (): boolean => logLevel.get() === 'trace',
  isTraceLogLevelFromDB: async (): Promise<boolean> => (await settingOf(SettingsKeys.logLevel)) === 'trace',

  /** Does nothing unless it is a number of days that may be chosen. */
  async setLogRetention(period: unknown, clearNow = false): Promise<void> {
    const days = ParseUtils.parseWithDefault(period, 0);
    if (days < LOG_RETENTION_MIN || days > LOG_RETENTION_MAX) return;
    if (clearNow) await LoggerUtils.clearLogFile(days);
    logRetention.set(String(days));
    await settings.set(SettingsKeys.logRetentionPeriod, String(days));
  },
  getLogRetentionFromLocalStorage: logRetention.get,
  getLogRetentionFromDB: async (): Promise<string> =>
    (await settingOf(SettingsKeys.logRetentionPeriod)) || String(LOG_RETENTION_DEFAULT),
};
