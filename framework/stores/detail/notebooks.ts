import type { EntityRecord } from '../../common/records/uploads';

/** The other application keeps a record's notes as a list, one for each chapter. */
type Note = EntityRecord & { Notebook: unknown; mode: 'save' | 'update' };

/** `key` is "AccountNotebook.Notebook" or, where there are chapters, "AccountNotebook.Notebook.<code of the chapter>". */
export function writeNote(notes: unknown, key: string, value: unknown): EntityRecord {
  const [table, , code] = key.split('.');
  const list: readonly Note[] = Array.isArray(notes) ? notes : [];
  const chapter = code ? { [`${table}CODE`]: code } : {};
  const at = code ? list.findIndex((note) => note[`${table}CODE`] === code) : list.length ? 0 : -1;
  const written =
    at < 0
      ? [...list, { Notebook: value, mode: 'save', ...chapter }]
      : list.map((note, index) => (index === at ? { ...note, Notebook: value, mode: 'update' } : note));
  return written as unknown as EntityRecord;
}
