// What a save has changed goes along with the later ones of its record, since it may not arrive. Once the server has taken
// it, they leave it out: repeated, a quantity would be reported twice, and an old text would replace the office's new one.

import { database } from '../database/database';
import { isRecord } from '../isRecord';
import { selectEvents } from './queueTables';
import { keyOf, rowsIn } from './sameRecord';
import type { StoredEvent } from './storedEvent';

/**
 * The address of a save that asks for nothing else. Once the server has the record, an update does the same. The creation of
 * new work stays one: by its address its outcome is known.
 */
const PLAIN_SAVE = /^(\/(?!ServiceAssignment\/)\w+)\/Save(Multiple)?(\?Overwrite=true(&\w+=false)*)?$/;

/** Whether a column of the row with that key is known to the server. */
type IsTaken = (key: string, column: string) => boolean;

/** Leaves out of the later events of this one's records what they repeat of it. The caller has the records' turn. */
export async function leaveOutTaken(taken: StoredEvent): Promise<void> {
  const keys = new Set(rowsIn(taken).map(keyOf));
  await database().transaction(async (tx) => {
    for (const { id, revision } of taken.carries) {
      const mentions = { sql: 'openPosts = 0 AND instr(carries, ?)', values: [JSON.stringify(id)] };
      for (const event of await selectEvents(taken.owner, mentions, tx)) {
        const repeats = event.carries.find((own) => own.id === id)?.repeats ?? {};
        const isTaken: IsTaken = (key, column) => keys.has(key) && Number(repeats[key]?.[column]) <= revision;
        const shorter = without(event, isTaken);
        if (!shorter) continue;
        const { type, url, ajaxOptions, postData } = shorter;
        const { data: _, ...options } = ajaxOptions; // the body stands in postData
        await tx.run(
          'UPDATE QueueEvent SET type = ?, url = ?, ajaxOptions = ?, postData = ? WHERE eventId = ?',
          [type, url, JSON.stringify(options), JSON.stringify(postData), Number(event.eventId)],
        );
      }
    }
  });
}

/** The event without those columns; undefined when it has none of them. */
function without(event: StoredEvent, isTaken: IsTaken): StoredEvent | undefined {
  const { type, url, ajaxOptions, postData: body } = event;
  const [, table, multiple = ''] = PLAIN_SAVE.exec(url) ?? [];
  // A creation by another address says more than its columns. Only rows that leave whole get them back.
  const isOrder = type === 'CREATE' && !table;
  const { whole = {} } = ajaxOptions.zelk ?? {};
  if (event.fault) return undefined;
  let isShorter = false;
  const rest = (row: unknown): unknown => {
    const key = keyOf(row);
    if (!key || !isRecord(row) || (isOrder && !whole[key])) return row;
    const left = Object.entries(row).filter(([column]) => !isTaken(key, column));
    isShorter ||= left.length < Object.keys(row).length;
    return Object.fromEntries(left);
  };
  const postData = Array.isArray(body)
    ? body.map((item) => ({ ...item, Value: rest(item?.Value) }))
    : rest(body);
  if (!isShorter) return undefined;
  const shorter = { ...event, postData };
  const saysNothing = rowsIn(shorter).every((row) => Object.keys(Object(row)).join() === 'PrimaryKey');
  const urlResource = table ? `${table}/Update${multiple}` : url;
  return {
    ...shorter,
    type: table ? 'UPDATE' : type,
    url: urlResource,
    ajaxOptions: {
      ...ajaxOptions,
      urlResource,
      zelk: { ...ajaxOptions.zelk, isTaken: saysNothing && !isOrder },
    },
  };
}
