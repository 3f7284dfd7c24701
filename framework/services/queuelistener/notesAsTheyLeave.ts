import { earlierNotesOf, joinNotes } from '../../common/entities/earlierNotes';
import { StringUtils } from '../../common/utils/StringUtils';
import { base64 } from '../../core/codec/base64';
import type { Departure, Fields, Row, Rule } from './departure';

/** What others have written in the job's notebook stays. */
function inNotebookOfJob({ change: notes, present = {} }: Row, { own }: Departure): Fields {
  const earlier = earlierNotesOf(own);
  const { PrimaryKey } = present;
  const isItsOwn = StringUtils.equalsIgnoreCase(String(PrimaryKey), String(notes.PrimaryKey));
  if (!PrimaryKey || (isItsOwn && !earlier)) return notes;
  if (notes.TextData === undefined) return { ...notes, PrimaryKey };
  const texts = [present.TextData, notes.TextData, earlier?.ofOffice, ...(earlier?.own ?? [])];
  const [now = '', wanted = '', ...before] = texts.map((data) => base64.read(String(data ?? '')));
  const joined = joinNotes(now, wanted, before);
  return { ...notes, PrimaryKey, TextData: joined === wanted ? notes.TextData : base64.encode(joined) };
}

/** Several people write on a job's notes. Those that leave are laid over the notes as the office has them by then. */
export const notesAsTheyStand: Rule = (departure) => ({
  rows: departure.rows.map((row) =>
    row.table === 'ServiceRepairNotebook' ? { ...row, change: inNotebookOfJob(row, departure) } : row,
  ),
});
