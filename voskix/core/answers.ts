import type { Control } from './Control';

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

/** The steps that wait for an answer, by what they are about. */
const waiting = new WeakMap<object, { readonly step: unknown; readonly isCurrent: () => boolean }>();

/**
 * Asks the page whether a step may be taken, and hands on the answer, at once or later. Meanwhile the same step is not
 * asked for again, and another one about the same thing takes its place.
 */
export function askOnce(
  control: Pick<Control, 'ticket'>,
  about: object,
  step: unknown,
  ask: () => unknown,
  settle: (answer: unknown, isLate: boolean, ...more: unknown[]) => void,
): void {
  const former = waiting.get(about);
  if (former?.step === step && former?.isCurrent()) return;
  const isCurrent = control.ticket(about);
  const answer = ask();
  if (!comesLater(answer)) {
    settle(answer, false);
    return;
  }
  waiting.set(about, { step, isCurrent });
  whenAnswered(answer, (value, ...more) => {
    if (!isCurrent()) return;
    waiting.delete(about);
    settle(value, true, ...more);
  });
}

/** Takes a step unless a handler refuses it with false, now or later. True says that it was taken at once. */
export function takeStep(
  control: Pick<Control, 'ticket'>,
  about: object,
  step: unknown,
  ask: () => unknown,
  take: (isLate: boolean) => void,
): boolean {
  let isTaken = false;
  askOnce(control, about, step, ask, (answer, isLate) => {
    if (answer === false) return;
    isTaken = !isLate;
    take(isLate);
  });
  return isTaken;
}
