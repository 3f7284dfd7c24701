import { useEffect, useEffectEvent, useState } from 'react';

export interface TypedSearch {
  /** What the field shows. */
  readonly shown: string;
  /** Shows a text and reports it after the pause. */
  type(text: string): void;
  /** Shows a text that the caller reports by itself; a report that was waiting is dropped. */
  put(text: string): void;
  /** Reports at once what is waiting. */
  flush(): void;
}

/** Owners may keep a search in capitals, or trimmed. */
const isSameSearch = (a: string, b: string): boolean => a.trim().toUpperCase() === b.trim().toUpperCase();

/**
 * The text of a search field between two reports. A text from the owner replaces it, unless that is only the echo of
 * the last report. Unlike an entry in a form, what is still waiting when the field goes is dropped: the search is over.
 */
export function useTypedSearch(
  text: string,
  onTextChange: ((text: string) => void) | undefined,
  delayMs: number,
): TypedSearch {
  const [field, setField] = useState({ text, shown: text, reported: text, isWaiting: false });
  if (field.text !== text) {
    const isEcho = isSameSearch(text, field.reported);
    setField(isEcho ? { ...field, text } : { text, shown: text, reported: text, isWaiting: false });
  }
  const { shown, isWaiting } = field;

  const put = (next: string): void =>
    setField((now) => ({ ...now, shown: next, reported: next, isWaiting: false }));
  function report(next: string): void {
    put(next);
    onTextChange?.(next);
  }
  function flush(): void {
    if (isWaiting) report(shown);
  }
  const onPause = useEffectEvent(flush);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each letter starts the pause anew
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => onPause(), delayMs);
    return () => clearTimeout(timer);
  }, [shown, isWaiting, delayMs]);

  return {
    shown,
    type: (next) => (delayMs ? setField((now) => ({ ...now, shown: next, isWaiting: true })) : report(next)),
    put,
    flush,
  };
}
