import type { ActionData } from '../common/dispatch/ActionData';
import type { Store } from './Store';

type ActionType = keyof ActionData;
/** What a store does about each action that it knows; the data has the type that the action's sender is held to. */
export type ActionHandlers = { readonly [T in ActionType]?: (data: ActionData[T]) => void };

const forEach = <T extends ActionType>(types: readonly T[], run: (type: T, data: unknown) => void) =>
  Object.fromEntries(types.map((type) => [type, (data: unknown) => run(type, data)])) as Record<
    T,
    (data: unknown) => void
  >;

/** Handlers of actions that only followers care about: each becomes a change with the action's data. */
export const announce = <T extends ActionType>(store: Store, ...types: readonly T[]) =>
  forEach(types, (event, data) => store.emitChange({ event, data }));

/** The same as an event of the action's own name. */
export const relay = <T extends ActionType>(store: Store, ...types: readonly T[]) =>
  forEach(types, (event, data) => store.emit(event, data));

/** For the screen: the message of an error, else the error itself as text. */
export function errorText(error: unknown, otherwise: string): string {
  if (typeof error === 'object' && error !== null) {
    const { message } = error as { message?: unknown };
    return message ? String(message) : JSON.stringify(error);
  }
  return error ? String(error) : otherwise;
}
