import { useContext, useEffect, useLayoutEffect, useState } from 'react';
import { ValueRevision } from './ValueRevision';

export const TYPING_DELAY_MS = 300;
/** Typing without a pause is reported this often, so that an app that is ended loses little of it. */
const LONGEST_DELAY_MS = 1_000;

/** A field that its owner has refused reports each key, so that his message goes with the one that puts it right. */
export const delayUnder = (errorMessage: string | null | undefined): number =>
  errorMessage ? 0 : TYPING_DELAY_MS;

const waiting = new Set<() => void>();

/** What was typed into one field and not yet reported. */
class Typing<T> {
  report: (typed: T) => void = () => undefined;
  #typed: { readonly value: T } | undefined;
  #pause: ReturnType<typeof setTimeout> | undefined;
  #longest: ReturnType<typeof setTimeout> | undefined;

  change(value: T, delayMs: number): void {
    clearTimeout(this.#pause);
    this.#typed = { value };
    waiting.add(this.flush);
    if (delayMs) {
      this.#pause = setTimeout(this.flush, delayMs);
      this.#longest ??= setTimeout(this.flush, LONGEST_DELAY_MS);
    } else this.flush();
  }
  readonly flush = (): void => {
    const typed = this.#typed;
    this.drop();
    if (typed) this.report(typed.value);
  };
  readonly drop = (): void => {
    clearTimeout(this.#pause);
    clearTimeout(this.#longest);
    this.#longest = undefined;
    this.#typed = undefined;
    waiting.delete(this.flush);
  };
}

/** Reports at once what was typed last. Whatever saves calls this first. */
export function flushChanges(): void {
  for (const flush of [...waiting]) flush();
}

export interface DelayedChange<T> {
  /** What the field shows. */
  shown: T;
  change(typed: T): void;
  /** Hands on a waiting change at once; to be called when the field is left. */
  flush(): void;
}

/**
 * A typed text is reported when the typing pauses or goes on for long, when the field is left or removed, and by
 * `flushChanges`. A value from outside replaces it, unless it is only the echo of an earlier report.
 */
export function useDelayedChange<T>(
  value: T,
  onChange: ((value: T) => void) | undefined,
  delayMs = TYPING_DELAY_MS,
  /** What the owner is told of a typed text, where that is not the text itself. */
  toldOf: (typed: T) => T = (typed) => typed,
): DelayedChange<T> {
  const [typing] = useState(() => new Typing<T>());
  const revision = useContext(ValueRevision);
  const [field, setField] = useState({ value, revision, shown: value, reported: value, replacements: 0 });
  if (!Object.is(field.value, value) || field.revision !== revision) {
    const isEcho = Object.is(field.reported, value) && field.revision === revision;
    setField({
      value,
      revision,
      reported: value,
      shown: isEcho ? field.shown : value,
      replacements: field.replacements + (isEcho ? 0 : 1),
    });
  }

  // Both run as the field is drawn: a key can come before the later effects, and would be lost.
  useLayoutEffect(() => {
    typing.report = (typed) => {
      setField((now) => ({ ...now, reported: toldOf(typed) }));
      onChange?.(typed);
    };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each replacement drops what was typed before it
  useLayoutEffect(() => typing.drop(), [typing, field.replacements]);
  useEffect(() => typing.flush, [typing]);

  return {
    shown: field.shown,
    change(typed) {
      setField((now) => ({ ...now, shown: typed }));
      typing.change(typed, delayMs);
    },
    flush: typing.flush,
  };
}
