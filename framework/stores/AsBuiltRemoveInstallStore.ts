import type { AsBuiltTransactionCodes } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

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

class AsBuiltRemoveInstall extends Store {
  #selection: AsBuiltSelection | null = null;
  #types: readonly AsBuiltTransactionTypes[] = [];

  getSelectedAsBuiltStructure(): AsBuiltSelection | null {
    return this.#selection;
  }
  getTransactionCode(): AsBuiltTransactionCodes | undefined {
    return this.#selection?.transactionCode;
  }
  getAsBuiltUpdTransTypeList(): readonly AsBuiltTransactionTypes[] {
    return this.#types;
  }
  clearAsBuiltStructure(): void {
    this.#selection = null;
  }
  clearAll(): void {
    this.#selection = null;
    this.#types = [];
  }

  protected override readonly handlers: ActionHandlers = {
    SET_AS_BUILT_REMOVE_INSTALL: (selection) => {
      this.#selection = selection;
      this.emitChange({ event: 'SET_AS_BUILT_REMOVE_INSTALL', data: selection });
    },
    FETCH_AS_BUILT_UPDTRANSTYPE_DONE: (types) => {
      this.#types = types;
      this.emitChange({ event: 'FETCH_AS_BUILT_UPDTRANSTYPE_DONE', data: types });
    },
    ...announce(
      this,
      'FETCH_AS_BUILT_UPDTRANSTYPE_FAILED',
      'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_DONE',
      'FETCH_AS_BUILT_ITEMS_FOR_INSTALL_FAILED',
    ),
  };
}
export const AsBuiltRemoveInstallStore = new AsBuiltRemoveInstall();
