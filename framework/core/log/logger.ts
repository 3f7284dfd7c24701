import { environment } from '../environment';

const LOG_LEVELS = ['trace', 'debug', 'info', 'warn', 'error'] as const;
export type LogLevel = (typeof LOG_LEVELS)[number];
export interface LogLine {
  readonly level: LogLevel;
  /** The time of writing, in epoch ms. */
  readonly time: number;
  readonly text: string;
}

const rank = (level: LogLevel): number => LOG_LEVELS.indexOf(level);
let keep: ((line: LogLine) => void) | undefined;
let consoleLevel: LogLevel = 'warn';
let persistenceLevel: LogLevel = 'warn';

function write(level: LogLevel, text: string): void {
  const line: LogLine = { level, time: environment.now(), text };
  if (rank(level) >= rank(consoleLevel)) {
    console[level === 'trace' ? 'debug' : level](text);
  }
  if (rank(level) >= rank(persistenceLevel)) keep?.(line);
}

/** Lines from the persistence level on are also kept in the audit log. */
export const logger = {
  trace: (text: string): void => write('trace', text),
  debug: (text: string): void => write('debug', text),
  info: (text: string): void => write('info', text),
  warn: (text: string): void => write('warn', text),
  error: (text: string): void => write('error', text),

  setPersistenceLevel(level: LogLevel): void {
    persistenceLevel = level;
  },
  /** The audit log takes the lines from here. */
  persistWith(store: ((line: LogLine) => void) | undefined): void {
    keep = store;
  },

  // This app uses nothing of what follows.
  setConsoleLevel(level: LogLevel): void {
    consoleLevel = level;
  },
};
