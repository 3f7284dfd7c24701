// What a save has changed goes along with the later ones of its record, since it may not arrive. Once the server has taken
// it, they leave it out: repeated, a quantity would be reported twice, and an old text would replace the office's new one.

import { database } from '../database/database';
import { isRecord } from '../isRecord';
import type { Carried } from '../types';
import { selectEvents } from './queueTables';
import { keyOf, rowsIn } from './sameRecord';
import type { StoredEvent } from './storedEvent';

/**
 * The address of a save that asks for nothing else. Once the server has the record, an update does the same. The creation of
 * new work stays one: by its address its outcome is known.
 */
const PLAIN_SAVE = /^(\/(?!ServiceAssignment\/)\w+)\/Save(Multiple)?(\?Overwrite=true(&\w+=false)*)?$/;

/** What the server has taken of an event, by the keys of its rows. */
type Taken = ReadonlyMap<string | undefined, { columns: readonly string[]; isAll: boolean }>;

/** Leaves out of the later events of this one's records what they repeat of it. The caller has the records' turn. */
export async function leaveOutTaken(taken: StoredEvent): Promise<void> {
  const keys = rowsIn(taken).map(keyOf);
  await database().transaction(async (tx) => {
    for (const { id, revision } of taken.carries) {
      const mentions = { sql: 'openPosts = 0 AND instr(carries, ?)', values: [JSON.stringify(id)] };
      for (const event of await selectEvents(taken.owner, mentions, tx)) {
        const repeated = repeatedBy(event, id, keys, revision);
        if (event.fault || !rowsIn(event).some((row) => repeated.has(keyOf(row)))) continue;
        const { type, url, ajaxOptions, postData } = without(repeated, event);
        const { data: _, ...options } = ajaxOptions; // the body stands in postData
        await tx.run(
          'UPDATE QueueEvent SET type = ?, url = ?, ajaxOptions = ?, postData = ? WHERE eventId = ?',
          [type, url, JSON.stringify(options), JSON.stringify(postData), Number(event.eventId)],
        );
      }
    }
  });
}

/** What an event repeats of those rows, as a save of its record has changed them up to that revision. */
function repeatedBy(
  { carries }: StoredEvent,
  recordId: string,
  keys: readonly unknown[],
  revision: number,
): Taken {
  const repeats: Carried['repeats'] = carries.find(({ id }) => id === recordId)?.repeats ?? {};
  return new Map(
    Object.entries(repeats)
      .filter(([key]) => keys.includes(key))
      .map(([key, row]) => {
        const columns = Object.keys(row.columns).filter((column) => Number(row.columns[column]) <= revision);
        return [key, { columns, isAll: row.isAll && columns.length === Object.keys(row.columns).length }];
      }),
  );
}

function without(
  taken: Taken,
  event: StoredEvent,
): Pick<StoredEvent, 'type' | 'url' | 'ajaxOptions' | 'postData'> {
  const { type, url, ajaxOptions, postData } = event;
  const [, table, multiple = ''] = PLAIN_SAVE.exec(url) ?? [];
  if (type === 'CREATE' && !table) return event; // it says more than its columns
  const rest = (row: unknown): unknown =>
    isRecord(row)
      ? Object.fromEntries(
          Object.entries(row).filter(([column]) => !taken.get(keyOf(row))?.columns.includes(column)),
        )
      : row;
  const left = Array.isArray(postData)
    ? postData.map((item) => ({ ...item, Value: rest(item?.Value) }))
    : rest(postData);
  if (!table) return { type, url, ajaxOptions, postData: left };
  const urlResource = `${table}/Update${multiple}`;
  const isTaken = rowsIn(event).every((row) => taken.get(keyOf(row))?.isAll);
  return {
    type: 'UPDATE',
    url: urlResource,
    postData: left,
    ajaxOptions: { ...ajaxOptions, urlResource, zelk: { ...ajaxOptions.zelk, isTaken } },
  };
}
