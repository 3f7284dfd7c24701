import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { Pauses } from 'tavrin-common/core/queue/Pauses';
import { retryWhenServerIsBack } from './retryWhenServerIsBack';

const LONGEST_PAUSE_MS = 4 * 3_600_000;

/**
 * Makes a step of a question to which an office may well have nothing to say. Something on the way may have said so in its
 * place, and the office may have it tomorrow: the step is done, and the question is asked again, ever more rarely. `ask`
 * gives false when there is nothing yet.
 */
export const mayHaveNone = (ask: () => Promise<boolean>) => async (): Promise<void> => {
  const askAgain = async (): Promise<void> => {
    if (!(await ask())) throw new Error('The office has none yet');
  };
  if (await ask()) return;
  const log = (error: unknown): void => LoggerUtils.info(`[mayHaveNone] ${error}`);
  void retryWhenServerIsBack(Promise.reject(new Error('none')), askAgain, log, new Pauses(LONGEST_PAUSE_MS));
};
