import { LoggerUtils } from '../common/device/LoggerUtils';

/**
 * Does the work, then tells the stores how it ended. Never rejects: screens follow the stores, and whoever awaits this
 * only learns that there is an outcome.
 */
export async function announce<T>(
  what: string,
  work: () => Promise<T>,
  done: (result: T) => void,
  failed?: (error: unknown) => void,
): Promise<void> {
  let result: T;
  try {
    result = await work();
  } catch (error) {
    LoggerUtils.logZelkError(`[${what}]`, error);
    failed?.(error);
    return;
  }
  done(result);
}
