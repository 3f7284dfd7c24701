/**
 * Keeps what `make` gives for each record until it is asked with other arguments. A row that has not changed keeps its
 * record, so a long list pays only for the rows that are new.
 */
export function perRecord<R extends object, Rest extends readonly unknown[], T>(
  make: (record: R, ...rest: Rest) => T,
): (record: R, ...rest: Rest) => T {
  const known = new WeakMap<R, { rest: Rest; made: T }>();
  return (record, ...rest) => {
    const earlier = known.get(record);
    if (earlier?.rest.every((value, place) => value === rest[place])) return earlier.made;
    const made = make(record, ...rest);
    known.set(record, { rest, made });
    return made;
  };
}
