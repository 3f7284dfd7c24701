import { storedById, storedJson } from './LocalStore';

type Entries = Readonly<Record<string, unknown>>;

const entries = storedById('KEY_FORM_ENTRIES_', (key) => storedJson<Entries>(key, {}));
const placeOf = (dialogId: string | null, recordKey: unknown) =>
  entries(dialogId && `${dialogId}_${recordKey ?? ''}`);

/**
 * What was typed into a form and not saved yet, by "Table.Column". Each record has entries of its own: they outlive the
 * app and the form's other state, until they are saved or given up, or another user signs in.
 */
export const FormEntriesLocalStorage = {
  read: (dialogId: string | null, recordKey: unknown): Entries => placeOf(dialogId, recordKey).get(),
  write: (dialogId: string | null, recordKey: unknown, changes: Entries): void =>
    placeOf(dialogId, recordKey).set(Object.keys(changes).length ? changes : null),
};
