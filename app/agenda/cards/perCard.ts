import type { AgendaCard } from './AgendaCard';

/**
 * Keeps what `make` gives for each card until it is asked with other arguments. A row that has not changed keeps its
 * card, so a long list pays only for the rows that are new.
 */
export function perCard<Rest extends readonly unknown[], T>(
  make: (card: AgendaCard, ...rest: Rest) => T,
): (card: AgendaCard, ...rest: Rest) => T {
  const known = new WeakMap<AgendaCard, { rest: Rest; made: T }>();
  return (card, ...rest) => {
    const earlier = known.get(card);
    if (earlier?.rest.every((value, place) => value === rest[place])) return earlier.made;
    const made = make(card, ...rest);
    known.set(card, { rest, made });
    return made;
  };
}
