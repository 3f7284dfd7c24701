/*
 * Keeps the component chosen for a removal or an installation, together with the transaction types
 * that were fetched for it. A screen's choice and the results of fetches arrive as actions; the
 * handlers store what has to be read later and pass the action on as an event of the same name.
 * The selection can be dropped by itself, while the start of a prefetch clears everything.
 */
import type { AsBuiltTransactionCodes } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, type Relayed, Store } from './Store';

/** The component that is taken out or put in. */
export interface AsBuiltSelection {
  readonly transactionCode: AsBuiltTransactionCodes;
  readonly asBuiltStructure: EntityRecord;
  readonly serviceAssignment: EntityRecord;
  readonly registrationNumber?: string;
  readonly warehouseID?: string;
}
export interface AsBuiltTransactionTypes {
  readonly AsBuiltUpdTransType: readonly EntityRecord[];
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SET_AS_BUILT_REMOVE_INSTALL: AsBuiltSelection;
    FETCH_AS_BUILT_UPDTRANSTYPE_DONE: readonly AsBuiltTransactionTypes[];
    FETCH_AS_BUILT_UPDTRANSTYPE_FAILED: undefined;
    FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE: readonly EntityRecord[];
    FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED: undefined;
  }
}

/**
 * Relayed takes the event names from the actions, so an event added here needs an action of the
 * same name in ActionData.
 */
type Events = Relayed<
  | 'SET_AS_BUILT_REMOVE_INSTALL'
  | 'FETCH_AS_BUILT_UPDTRANSTYPE_DONE'
  | 'FETCH_AS_BUILT_UPDTRANSTYPE_FAILED'
  | 'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE'
  | 'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED'
>;

type Unheard =
  | 'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE'
  | 'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED'
  | 'FETCH_AS_BUILT_UPDTRANSTYPE_FAILED'
  | 'SET_AS_BUILT_REMOVE_INSTALL';

class AsBuiltRemoveInstall extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    selection: null as AsBuiltSelection | null,
    types: [] as readonly AsBuiltTransactionTypes[],
  }));

  getSelectedAsBuiltStructure(): AsBuiltSelection | null {
    return this.#state.selection;
  }
  /**
   * Empty before the first answer and again after clearAll(), so an empty list does not tell
   * whether the types were fetched.
   */
  getAsBuiltUpdTransTypeList(): readonly AsBuiltTransactionTypes[] {
    return this.#state.types;
  }
  /**
   * Leaves the transaction types in place, so that the next selection can use them without another
   * fetch.
   */
  clearAsBuiltStructure(): void {
    this.#state.set({ selection: null });
  }
  clearAll(): void {
    this.#state.reset();
  }

  /**
   * The handlers spread in through relay() belong to actions of which this store keeps nothing.
   * Items for an install reach the listeners alone, so one that comes too late cannot ask for them
   * here. A failed fetch leaves the types that were read before.
   */
  protected override readonly handlers: ActionHandlers = {
    PREFETCH_STARTED: () => this.clearAll(),
    SET_AS_BUILT_REMOVE_INSTALL: (selection) => {
      // Stored before the event is emitted, so that a listener calling
      // getSelectedAsBuiltStructure() finds the new selection and not the last one.
      this.#state.set({ selection });
      this.emit('SET_AS_BUILT_REMOVE_INSTALL', selection);
    },
    FETCH_AS_BUILT_UPDTRANSTYPE_DONE: (types) => {
      this.#state.set({ types });
      this.emit('FETCH_AS_BUILT_UPDTRANSTYPE_DONE', types);
    },
    ...this.relay(
      'FETCH_AS_BUILT_UPDTRANSTYPE_FAILED',
      'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE',
      'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED',
    ),
  };

  // This app uses nothing of what follows.
  getTransactionCode(): AsBuiltTransactionCodes | undefined {
    return this.#state.selection?.transactionCode;
  }
}
export const AsBuiltRemoveInstallStore = new AsBuiltRemoveInstall();
