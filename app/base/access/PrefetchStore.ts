import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';

export type Level =
  'OrganizationRights' | 'OrganizationUnitChildRights' | 'OroganizationUserRights' | 'UserRights';
/** What the server grants for a table; each number holds bits of `privilege`. */
export interface EntityPermission extends Partial<Record<Level, number>> {
  TableID?: string;
}

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    FETCH_ENTITY_PERMISSION_DONE: readonly EntityPermission[];
    FETCH_ENTITY_PERMISSION_FAILED: { error: unknown };
  }
}

/** The signed-in user's rights for each table, asked for at every start. */
class Prefetch extends Store {
  readonly #state = this.hold(() => ({ permissions: null as readonly EntityPermission[] | null }));

  /** The rights for each table. Null: not known, so nothing is granted. */
  get entityPermissions(): readonly EntityPermission[] | null {
    return this.#state.permissions;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_ENTITY_PERMISSION_DONE: (permissions) => this.#set(permissions),
    FETCH_ENTITY_PERMISSION_FAILED: () => this.#set(null),
  };

  #set(permissions: readonly EntityPermission[] | null): void {
    this.#state.set({ permissions });
    this.emitChange();
  }
}
export const PrefetchStore = new Prefetch();
