import { keySet } from '../common/constants';
import type { EntityRecord, ParamMap } from '../common/records/uploads';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_ENTITY_DONE: { entityName: string; entityData: EntityRecord; childFilterParams?: ParamMap | null };
    FETCH_ENTITY_FAILED: { error: unknown };
  }
}

/** The last single record that was read, and what became of those that were to be removed. */
class Entities extends Store {
  readonly events = keySet(
    'ENTITY_REMOVED',
    'ENTITY_REMOVE_FAILED',
    'FETCH_ENTITY_DONE',
    'FETCH_ENTITY_FAILED',
    'TRIGGER_FETCH_ITEM_WARRANTY',
    'FETCH_ITEM_WARRANTY_DONE',
    'FETCH_ITEM_WARRANTY_FAILED',
  );
  #entity: EntityRecord | null = null;
  #entityName: string | null = null;
  #childFilterParams: ParamMap | null = null;

  getEntity(): EntityRecord | null {
    return this.#entity;
  }
  getEntityName(): string | null {
    return this.#entityName;
  }
  getEntityChildFilterParams(): ParamMap | null {
    return this.#childFilterParams;
  }

  protected override readonly handlers: ActionHandlers = {
    ...relay(this, 'ENTITY_REMOVED', 'ENTITY_REMOVE_FAILED'),
    ...relay(this, 'TRIGGER_FETCH_ITEM_WARRANTY', 'FETCH_ITEM_WARRANTY_DONE'),
    // A record whose creation was cancelled is gone as well.
    CANCEL_TRANSACTION_DONE: (data) => {
      this.emit(this.events.ENTITY_REMOVED, data);
    },
    CANCEL_TRANSACTION_FAILED: (data) => {
      this.emit(this.events.ENTITY_REMOVE_FAILED, data);
    },
    FETCH_ENTITY_DONE: ({ entityName, entityData, childFilterParams }) => {
      this.#entityName = entityName;
      this.#entity = entityData;
      this.#childFilterParams = childFilterParams ?? null;
      this.emit(this.events.FETCH_ENTITY_DONE);
    },
    FETCH_ENTITY_FAILED: () => {
      this.emit(this.events.FETCH_ENTITY_FAILED);
    },
    FETCH_ITEM_WARRANTY_FAILED: ({ error }) => {
      this.emit(this.events.FETCH_ITEM_WARRANTY_FAILED, error);
    },
  };
}
export const EntityStore = new Entities();
