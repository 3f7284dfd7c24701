/** A store's state. Its fields are read directly and change only through these two operations. */
export type Held<S> = Readonly<S> & {
  set(changes: Partial<S>): void;
  /** Gives these fields their first values again; all fields when none is named. */
  reset(...fields: readonly (keyof S)[]): void;
};

/** Makes state that begins as `empty()` and calls `onChange` whenever a field gets another value. */
export function held<S extends object>(empty: () => S, onChange: () => void): Held<S> {
  const state = empty();
  const write = (from: Partial<S>, fields: readonly (keyof S)[]): void => {
    const changed = fields.filter((field) => !Object.is(state[field], from[field]));
    for (const field of changed) Object.assign(state, { [field]: from[field] });
    if (changed.length) onChange();
  };
  const fieldsOf = (record: Partial<S>) => Object.keys(record) as (keyof S)[];
  const all = fieldsOf(state);
  return Object.assign(state, {
    set: (changes: Partial<S>) => write(changes, fieldsOf(changes)),
    reset: (...fields: readonly (keyof S)[]) => write(empty(), fields.length ? fields : all),
  });
}
