import { storedById, storedJson } from './LocalStore';

type Entries = Readonly<Record<string, unknown>>;

const entries = storedById('KEY_FORM_ENTRIES_', (key) => storedJson<Entries>(key, {}));

/**
 * What was typed into a form and not saved yet, by "Table.Column". Each record has entries of its own: they outlive the
 * app and the form's other state, until they are saved or given up, or another user signs in.
 */
export const FormEntriesLocalStorage = {
  read: (id: string | null): Entries => entries(id).get(),
  write: (id: string | null, changes: Entries): void =>
    entries(id).set(Object.keys(changes).length ? changes : null),
};
