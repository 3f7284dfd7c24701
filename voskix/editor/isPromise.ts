/** Whether a handler's answer comes later: a promise, or a deferred. */
export const isPromise = (answer: unknown): answer is PromiseLike<unknown> =>
  typeof (answer as Partial<PromiseLike<unknown>> | null | undefined)?.then === 'function';
