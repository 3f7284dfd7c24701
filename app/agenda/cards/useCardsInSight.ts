import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { CardGroup } from './groupCards';

/** Tells which cards of the list can be seen, each time that changes. `showsAll`: not only the first ones are drawn. */
export function useCardsInSight(
  list: RefObject<HTMLElement | null>,
  groups: readonly CardGroup[],
  showsAll: boolean,
  onChange: (primaryKeys: ReadonlySet<string>) => void,
): void {
  const report = useEffectEvent(onChange);
  // biome-ignore lint/correctness/useExhaustiveDependencies: with another drawing there are other cards to watch
  useEffect(() => {
    const inSight = new Set<string>();
    const observer = new IntersectionObserver((entries) => {
      for (const { target, isIntersecting } of entries) {
        const key = (target as HTMLElement).dataset.key ?? '';
        if (isIntersecting) inSight.add(key);
        else inSight.delete(key);
      }
      report(inSight);
    });
    for (const card of list.current?.querySelectorAll('[data-key]') ?? []) observer.observe(card);
    return () => observer.disconnect();
  }, [list, groups, showsAll]);
}
