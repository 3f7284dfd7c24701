import { LoggerUtils } from './LoggerUtils';

/** Does the work; its failure is written to the log under `what`, with the details, and goes on to the caller. */
export async function logged<T>(
  what: string,
  work: () => Promise<T>,
  ...details: readonly unknown[]
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    LoggerUtils.logZelkError(`[${what}]`, error, ...details);
    throw error;
  }
}
