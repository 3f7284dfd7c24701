// A damaged file is kept under another name. Its pending changes go into a new one, over a file in between: an app that
// is killed at any step of this finds them there when it starts again.
import type { SqlRow, SqlStep } from 'platform/sql/engine';
import { type Environment, environment } from '../../core/environment';
import { logger } from '../../core/log/logger';

const BETWEEN = 'rescuedChanges';
const TABLE =
  'CREATE TABLE IF NOT EXISTS change(owner TEXT, entity_id TEXT, row TEXT, PRIMARY KEY(owner, entity_id))';

/** Copies everyone's pending changes, as far as they can be read, and sets the file aside. */
export async function rescueChanges(name: string, openDatabase: Environment['openDatabase']): Promise<void> {
  const changes = await (await openDatabase(name)).salvage('entity_upload');
  const lists = changes.map((row) => [row.owner, row.entity_id, JSON.stringify(row)]);
  const between = await openDatabase(BETWEEN);
  // Copies that a kill has left behind after an earlier rescue are out of date.
  await between.batch([
    { sql: TABLE },
    { sql: 'DELETE FROM change' },
    { sql: 'INSERT OR REPLACE INTO change VALUES(?, ?, ?)', lists },
  ]);
  const kept = await environment.setDatabaseAside(name);
  logger.error(
    `The damaged cache is kept as "${kept}"; ${lists.length} pending changes could be read from it`,
  );
}

const JSON_COLUMNS = ['entity_map', 'known_since', 'sent_with', 'child_filter_params', 'link_entity_params'];

/** Whether a record is what was once written: of a page that is half lost, rows come back half blank. */
function isWhole(row: SqlRow): boolean {
  try {
    for (const name of JSON_COLUMNS) JSON.parse(String(row[name] ?? '{}')); // an older file lacks the newest one
    return !Object.values(row).includes(null);
  } catch {
    return false;
  }
}

/** Hands `store` the steps that put the rescued changes into a new file, and then deletes the file in between. */
export async function takeInRescued(
  openDatabase: Environment['openDatabase'],
  store: (steps: readonly SqlStep[]) => Promise<unknown>,
): Promise<void> {
  const between = await openDatabase(BETWEEN);
  await between.exec(TABLE);
  const { rows } = await between.exec('SELECT row FROM change');
  const changes = rows.map(({ row }) => {
    const { assignment_id: _, ...stored } = JSON.parse(String(row)) as SqlRow; // the table makes this column itself
    return stored;
  });
  await store(
    changes.filter(isWhole).map((stored) => {
      const names = Object.keys(stored);
      const sql = `INSERT INTO entity_upload(${names}) VALUES(${names.map(() => '?')})`;
      return { sql, lists: [Object.values(stored)] };
    }),
  );
  await between.remove();
}
