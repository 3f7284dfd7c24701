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

const comesLater = (answer: unknown): boolean => isDeferred(answer) || isPromise(answer);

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

/** Goes on with a handler's answer unless that is false, 0 or the text "false", now or later. */
export function unlessRefused(answer: unknown, go: (answer: unknown) => void): void {
  whenAnswered(answer, (value) => {
    if (value !== 0 && String(value).toLowerCase() !== 'false') go(value);
  });
}

/** A step that the page may refuse. */
interface Step {
  /** Tells it from other steps about the same thing. */
  readonly step: unknown;
  /** What it is about, if that is not the control itself. */
  readonly about?: object | undefined;
  readonly ask: () => unknown;
}
/** Asking the page whether a step may be taken. */
interface Question {
  readonly step: unknown;
  isWaiting: boolean;
  /** Whether the control that asks has not ended. */
  readonly isAlive: () => boolean;
}
/** The newest question of each control about each thing: two grids may show the same record. */
const questionsOf = new WeakMap<object, WeakMap<object, Question>>();

/**
 * Asks the page whether a step may be taken, and hands on the answer, at once or later. Meanwhile the same step is not
 * asked for again, and another one about the same thing takes its place, unless that is refused at once.
 */
export function askOnce(
  control: Pick<Control, 'ticket'>,
  { step, about = control, ask }: Step,
  settle: (answer: unknown, isLate: boolean, ...more: unknown[]) => void,
): void {
  const questions = questionsOf.get(control) ?? new WeakMap<object, Question>();
  questionsOf.set(control, questions);
  const former = questions.get(about);
  if (former?.isWaiting && former.step === step && former.isAlive()) return;
  const question: Question = { step, isWaiting: false, isAlive: control.ticket({}) };
  questions.set(about, question);
  const isCurrent = (): boolean => questions.get(about) === question && question.isAlive();
  const answer = ask();
  if (!comesLater(answer)) {
    if (answer === false && former && isCurrent()) questions.set(about, former);
    settle(answer, false);
    return;
  }
  question.isWaiting = true;
  whenAnswered(answer, (value, ...more) => {
    if (!isCurrent()) return;
    question.isWaiting = false;
    settle(value, true, ...more);
  });
}

/** Takes a step unless a handler refuses it with false, now or later. True says that it was taken at once. */
export function takeStep(
  control: Pick<Control, 'ticket'>,
  step: Step,
  take: (isLate: boolean) => void,
): boolean {
  let isTaken = false;
  askOnce(control, step, (answer, isLate) => {
    if (answer === false) return;
    isTaken = !isLate;
    take(isLate);
  });
  return isTaken;
}
