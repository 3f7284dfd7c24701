import { type RefCallback, useEffect, useEffectEvent, useState } from 'react';

/**
 * Calls `onVisible` each time an element comes into view, also when it is there from the start. Gives the `ref` for
 * that element. Another `watchKey` asks again: the end of a list may still be in view after a page has come.
 */
export function useVisible(onVisible: () => void, watchKey?: unknown): RefCallback<Element> {
  const [element, setElement] = useState<Element | null>(null);
  const report = useEffectEvent(onVisible);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new observer reports what is in view already
  useEffect(() => {
    if (!element) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.at(-1)?.isIntersecting) report();
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [element, watchKey]);
  return setElement;
}
