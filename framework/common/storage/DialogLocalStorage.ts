import { LocalStore, storedById, storedJson } from './LocalStore';
import { ParamLocalStorage } from './ParamLocalStorage';

/** What the technician has done in an open detail form. */
export interface DialogState {
  readonly selectedTabIndex: number;
  readonly isEditMode: boolean;
  readonly isActiveTabFieldsAllReadOnly: boolean;
  readonly customerGuvIdentifier: string | null;
  readonly techGuvIdentifiter: string | null;
}

const PREFIX = 'KEY_DIALOG_STORAGE_';
const UNTOUCHED: DialogState = {
  selectedTabIndex: 0,
  isEditMode: false,
  isActiveTabFieldsAllReadOnly: true,
  customerGuvIdentifier: null,
  techGuvIdentifiter: null,
};
const states = storedById(PREFIX, (key) => storedJson<Partial<DialogState>>(key, {}));

/** A record that is opened within another has a state of its own, though it may have the same form. */
function ofRecord(dialogId: string): string {
  const level = ParamLocalStorage.countLevels();
  return level > 1 ? `${dialogId}_${level}` : dialogId;
}

/** Ids of the open forms with their records, the newest last. */
const stack = storedJson<readonly string[]>('KEY_DIALOG_ID_STACK', []);
const isSame = (a: string, b: string): boolean => a.toUpperCase() === b.toUpperCase();

export const DialogLocalStorage = {
  /** Gives the stored state of a form; null without an id. */
  getState: (dialogId: string | null | undefined): DialogState | null =>
    dialogId ? { ...structuredClone(UNTOUCHED), ...states(ofRecord(dialogId)).get() } : null,
  updateState(dialogId: string | null | undefined, changes: Partial<DialogState>): void {
    if (!dialogId) return;
    const state = states(ofRecord(dialogId));
    state.set({ ...state.get(), ...changes });
  },
  /** Clears the state of a form that was taken off the stack. */
  clearStorage: (id: string): void => states(id).clear(),
  clearAllStorage(): void {
    LocalStore.removeAll(PREFIX);
    stack.clear();
  },

  addDialogIdToStack: (dialogId: string): void => stack.set([...stack.get(), ofRecord(dialogId)]),
  isDialogIdInStack: (dialogId: string): boolean => stack.get().some((id) => isSame(id, ofRecord(dialogId))),
  countDialogsInStack: (): number => stack.get().length,
  popDialogIdStack(): string | undefined {
    const ids = stack.get();
    if (ids.length) stack.set(ids.slice(0, -1));
    return ids.at(-1);
  },
};
