/*
 * Turns the outcomes of reading, removing and cancelling records, and of warranty fetches, into
 * events for listeners. Only a successful read is also kept: its record, entity name and filter
 * parameters replace those of the read before. The other actions pass through without touching
 * that state.
 */
import type { EntityRecord, ParamMap } from '../common/records/uploads';
import { type ActionHandlers, type Relayed, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_ENTITY_DONE: { entityName: string; entityData: EntityRecord; childFilterParams?: ParamMap | null };
    FETCH_ENTITY_FAILED: { error: unknown };
  }
}

interface Events
  extends Relayed<
    'ENTITY_REMOVED' | 'ENTITY_REMOVE_FAILED' | 'TRIGGER_FETCH_ITEM_WARRANTY' | 'FETCH_ITEM_WARRANTY_DONE'
  > {
  FETCH_ITEM_WARRANTY_FAILED: unknown;
  FETCH_ENTITY_DONE: undefined;
  FETCH_ENTITY_FAILED: undefined;
}

type Unheard =
  | 'ENTITY_REMOVED'
  | 'ENTITY_REMOVE_FAILED'
  | 'FETCH_ENTITY_DONE'
  | 'FETCH_ENTITY_FAILED'
  | 'FETCH_ITEM_WARRANTY_FAILED';

/** The last single record that was read, and what became of those that were to be removed. */
class Entities extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    entity: null as EntityRecord | null,
    entityName: null as string | null,
    childFilterParams: null as ParamMap | null,
  }));

  protected override readonly handlers: ActionHandlers = {
    ...this.relay('ENTITY_REMOVED', 'ENTITY_REMOVE_FAILED'),
    ...this.relay('TRIGGER_FETCH_ITEM_WARRANTY', 'FETCH_ITEM_WARRANTY_DONE'),
    // A record whose creation was cancelled is gone as well.
    CANCEL_TRANSACTION_DONE: (data) => {
      this.emit('ENTITY_REMOVED', data);
    },
    CANCEL_TRANSACTION_FAILED: (data) => {
      // A cancellation that failed is told as a failed removal, with the action's data unchanged.
      this.emit('ENTITY_REMOVE_FAILED', data);
    },
    FETCH_ENTITY_DONE: ({ entityName, entityData, childFilterParams }) => {
      // Set before the emit, so a listener can read the new record. Parameters left out become
      // null, so those of the previous record do not linger.
      this.#state.set({ entityName, entity: entityData, childFilterParams: childFilterParams ?? null });
      this.emit('FETCH_ENTITY_DONE');
    },
    FETCH_ENTITY_FAILED: () => {
      // The record read before stays in place, and the event carries no error.
      this.emit('FETCH_ENTITY_FAILED');
    },
    FETCH_ITEM_WARRANTY_FAILED: ({ error }) => {
      // Listeners get the error itself, not the action's object around it.
      this.emit('FETCH_ITEM_WARRANTY_FAILED', error);
    },
  };

  // This app uses nothing of what follows.
  getEntity(): EntityRecord | null {
    return this.#state.entity;
  }
  getEntityName(): string | null {
    return this.#state.entityName;
  }
  getEntityChildFilterParams(): ParamMap | null {
    return this.#state.childFilterParams;
  }
}
export const EntityStore = new Entities();
