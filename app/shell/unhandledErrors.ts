import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';

const log = (error: unknown): void =>
  LoggerUtils.logZelkError('[unhandled]', error instanceof Error ? (error.stack ?? error) : error);

/** Writes the errors that nobody handles to the log: a technician's device has no console that anyone reads. */
export function logUnhandledErrors(): void {
  addEventListener('error', ({ error, message }) => log(error ?? message));
  addEventListener('unhandledrejection', ({ reason }) => log(reason));
}
