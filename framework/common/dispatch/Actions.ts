import type * as sets from '../actionTypes';
import type { ActionData } from './ActionData';

/**
 * The actions of a dispatcher with their data: those declared in `Declared`, and the other `Names` of its sets. No
 * store hears the latter, so they may carry anything; declaring one's data holds all its senders to it.
 */
export type WithNames<Declared, Names extends string> = Declared &
  Record<Exclude<Names, keyof Declared | 'CHANGE_EVENT'>, unknown>;

type Sets = typeof sets;

/** Everything that `dispatch` accepts. */
export type Actions = WithNames<ActionData, { [S in keyof Sets]: keyof Sets[S] & string }[keyof Sets]>;
