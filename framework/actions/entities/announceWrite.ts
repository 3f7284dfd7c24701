import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { announce, type Outcome } from '../announce';

/** The two actions by which the form hears how a save has ended. */
const ACTIONS = {
  UPDATE: ['UPDATE_ENTITY_DONE', 'UPDATE_ENTITY_FAILED'],
  UPDATE_MULTIPLE: ['UPDATE_MULTIPLE_ENTITY_DONE', 'UPDATE_MULTIPLE_ENTITY_FAILED'],
  SAVE_MULTIPLE: ['SAVE_MULTIPLE_ENTITY_DONE', 'SAVE_MULTIPLE_ENTITY_FAILED'],
  REMOVE: ['ENTITY_REMOVED', 'ENTITY_REMOVE_FAILED'],
} as const;

/** Tells the form of a removal that the caller has done itself. */
export const removalOutcomes = {
  entityRemoveSuccess: (result?: unknown): void => dispatch('ENTITY_REMOVED', { result }),
  entityRemoveFailed: (error: unknown): void => dispatch('ENTITY_REMOVE_FAILED', { error }),
};

/** Does a write and announces its end with the actions of its kind. */
export function announceWrite<T>(
  kind: keyof typeof ACTIONS,
  what: string,
  write: () => Promise<T>,
): Promise<Outcome<T>> {
  const [done, failed] = ACTIONS[kind];
  return announce(
    what,
    write,
    (result) => dispatch(done, { result }),
    (error) => dispatch(failed, { error }),
  );
}
