/** Whether a handler's answer comes later: a promise, or a deferred. */
export const isPromise = (answer: unknown): answer is PromiseLike<unknown> =>
  typeof (answer as Partial<PromiseLike<unknown>> | null | undefined)?.then === 'function';

/** Something whose `done` gives an answer, and maybe more than that. A deferred also has a `fail`. */
interface Deferred {
  done(settle: (...answers: never[]) => void): unknown;
  fail?(refuse: () => void): unknown;
}
const isDeferred = (answer: unknown): answer is Deferred =>
  typeof (answer as Partial<Deferred> | null | undefined)?.done === 'function';

export const comesLater = (answer: unknown): boolean => isDeferred(answer) || isPromise(answer);

/** Hands on what a handler has answered: at once, or when it comes. An answer that fails is a no, unless `fail` says else. */
export function whenAnswered(
  answer: unknown,
  settle: (answer: unknown, ...more: unknown[]) => void,
  fail: () => void = () => settle(false),
): void {
  if (isDeferred(answer)) {
    answer.done(settle);
    answer.fail?.(fail);
  } else if (isPromise(answer)) answer.then(settle, fail);
  else settle(answer);
}

/** Goes on unless a handler's answer is false, 0 or the text "false", now or later. */
export function unlessRefused(answer: unknown, go: () => void): void {
  whenAnswered(answer, (value) => {
    if (value !== 0 && String(value).toLowerCase() !== 'false') go();
  });
}

/**
 * Whether a step may be taken at once: a handler refuses it with false. For an answer that comes later the result is
 * false too, and `goLater` takes the step once it is allowed.
 */
export function mayGoOn(answer: unknown, goLater: () => void): boolean {
  if (!comesLater(answer)) return answer !== false;
  whenAnswered(answer, (value) => {
    if (value !== false) goLater();
  });
  return false;
}
