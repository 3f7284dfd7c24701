import type { EntityMap } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { type ActionHandlers, Store } from './Store';

/**
 * The assignment that was opened last, with its order. A further operation starts from them, also once they are left, until
 * another one is chosen in the agenda.
 */
class LastAssignment extends Store {
  readonly #state = this.hold(() => ({ entities: {} as EntityMap }));

  getEntities(): EntityMap {
    return this.#state.entities;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_ALL_ENTITY_DONE: ({ entityData }) => {
      if (entityData.ServiceAssignment?.ServiceOrderHeadID) this.#state.set({ entities: entityData });
    },
    ASSIGNMENT_CHOSEN: ({ primaryKey }) => {
      const last = this.getEntities().ServiceAssignment?.PrimaryKey;
      if (!StringUtils.equalsIgnoreCase(String(last), primaryKey)) this.#state.set({ entities: {} });
    },
  };
}
export const LastAssignmentStore = new LastAssignment();
