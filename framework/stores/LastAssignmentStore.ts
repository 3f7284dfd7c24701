import { isOrderClosed } from '../common/constants';
import type { EntityMap } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { DetailDataStore } from './DetailDataStore';
import { type ActionHandlers, Store } from './Store';

const isAssignmentOf = ({ ServiceAssignment }: EntityMap, primaryKey: string | null): boolean =>
  StringUtils.equalsIgnoreCase(String(ServiceAssignment?.PrimaryKey), primaryKey);

/**
 * The assignment that was opened last in the agenda, with its order. A further operation starts from them, also once they
 * are left, until another one is chosen there.
 */
class LastAssignment extends Store {
  readonly #state = this.hold(() => ({ entities: {} as EntityMap }));

  getEntities(): EntityMap {
    return this.#state.entities;
  }

  /** The same for work that is added from the agenda: nothing where the office has closed the order. */
  getProposal(): EntityMap {
    const entities = this.getEntities();
    return isOrderClosed(entities.ServiceOrderHead?.Status) ? {} : entities;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_ALL_ENTITY_DONE: ({ entityData }) => {
      // The transaction manager shows changes to any assignment.
      const isOpen = isAssignmentOf(entityData, DetailDataStore.getData().primaryKey);
      if (isOpen && entityData.ServiceAssignment?.ServiceOrderHeadID)
        this.#state.set({ entities: entityData });
    },
    ASSIGNMENT_CHOSEN: ({ primaryKey }) => {
      if (!isAssignmentOf(this.getEntities(), primaryKey)) this.#state.set({ entities: {} });
    },
  };
}
export const LastAssignmentStore = new LastAssignment();
