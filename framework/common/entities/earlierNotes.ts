// Several people write on a job's repair notes. Beside a change of them stand the texts from which it was made, so that it takes
// nobody's words back as it leaves.
import type { EntityUploadRecord } from '../records/uploads';

/** What a job's notes were before the technician's change. The texts are encoded as in their column. */
export interface EarlierNotes {
  /** The notes as the office had them when he began. */
  readonly ofOffice: string;
  /** What he has saved since, and worded anew before it was known to have arrived. */
  readonly own: readonly string[];
}

export const earlierNotesOf = (record: Pick<EntityUploadRecord, 'linkEntityParams'> | null) =>
  record?.linkEntityParams.earlierNotes as EarlierNotes | undefined;

const linesOf = (text: string): string[] => (text ? text.split(/\r?\n/) : []);

/**
 * Lays the technician's notes over those that are there now: his words in place of his earlier ones, new lines below, and all
 * that others have written, changed or removed meanwhile as they have left it. `before` has the texts from which he made them,
 * the office's first.
 */
export function joinNotes(present: string, notes: string, before: readonly string[]): string {
  if (before.includes(present)) return notes;
  const wanted = linesOf(notes);
  const old = new Set(before.flatMap(linesOf));
  const joined = linesOf(present).filter((line) => wanted.includes(line) || !old.has(line));
  const ofOffice = linesOf(before[0] ?? '');
  let end = 0;
  let added: string[] = [];
  for (const [at, line] of wanted.entries()) {
    const known = ofOffice.indexOf(line);
    // All empty lines are alike. One that he has added is there already if what he wrote below it follows.
    const isNewGap = known < 0 && !line.trim();
    const from = end;
    const place = joined.findIndex(
      (there, index) =>
        index >= from && there === line && (!isNewGap || joined[index + 1] === wanted[at + 1]),
    );
    if (known >= 0) ofOffice.splice(known, 1);
    if (place >= 0) {
      joined.splice(place, 0, ...added);
      end = place + added.length + 1;
      added = [];
    } else if (known < 0) added.push(line);
  }
  return [...joined, ...added].join('\n');
}
