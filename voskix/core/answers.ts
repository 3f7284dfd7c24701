/** Whether a handler's answer comes later: a promise, or a deferred. */
export const isPromise = (answer: unknown): answer is PromiseLike<unknown> =>
  typeof (answer as Partial<PromiseLike<unknown>> | null | undefined)?.then === 'function';

/**
 * Goes on unless a handler's answer is false, 0 or the text "false". A promise is waited for, and refuses when it
 * fails; any other answer counts at once.
 */
export function unlessRefused(answer: unknown, go: () => void): void {
  const decide = (value: unknown): void => {
    if (value !== 0 && String(value).toLowerCase() !== 'false') go();
  };
  if (isPromise(answer)) answer.then(decide, () => {});
  else decide(answer);
}
