import { saveFile } from 'platform/saveFile';
import { environment } from '../../core/environment';
import { isUnanswered } from '../../core/errors';
import { audit } from '../../core/log/audit';
import { logger } from '../../core/log/logger';
import { logSettingConstants } from '../constants';
import { logText } from './logText';

const DAY_MS = 86_400_000;
const { trace, debug, info, warn, error } = logger;

export const LoggerUtils = {
  trace,
  debug,
  info,
  warn,
  error,

  /**
   * One line of a failed request; its details may be whatever was sent and answered. A server that does not answer is
   * only warned of: that is a technician's ordinary day, and would bury the errors.
   */
  logZelkError(prefix: string, ...details: readonly unknown[]): void {
    const write = details.some(isUnanswered) ? warn : error;
    write([prefix, ...details.map(logText)].join(' '));
  },

  /** Removes what is older than that many days, or everything. */
  clearLogFile: (days = 0): Promise<void> => audit.remove(new Date(environment.now() - days * DAY_MS)),

  /** Hands the user the latest lines as a file. */
  async downloadLogFile(): Promise<void> {
    const lines = await audit.latest(logSettingConstants.MAX_LOG_ROW_COUNT);
    const texts = lines.map(
      ({ time, level, text }) => `${new Date(time).toISOString()} ${level.toUpperCase()} ${text}`,
    );
    const today = new Date(environment.now()).toISOString().slice(0, 10);
    saveFile(`log-${today}.txt`, new Blob([texts.join('\n')], { type: 'text/plain' }));
  },
};
