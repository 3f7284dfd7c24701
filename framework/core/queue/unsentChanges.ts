import type { SqlDatabase } from 'platform/sql/database';
import type { SqlRow } from 'platform/sql/engine';
import { DamagedDatabaseError } from 'platform/sql/errors';
import { database } from '../database/database';
import { environment } from '../environment';
import { logger } from '../log/logger';

/** A file of its own: what lies there outlives the core's database. It is there during a rebuild only. */
const ASIDE = 'unsent';
const TABLE = 'CREATE TABLE IF NOT EXISTS Unsent(eventId INTEGER PRIMARY KEY, row TEXT NOT NULL)';
/**
 * A number in the core database's header. 0 in a new one, and in one whose changes were set aside: there may be some
 * to take in. No setting, since those are carried over to the new database.
 */
const TAKEN_IN = 1;

/**
 * Carry everyone's unsent changes over a rebuild of the core's database:
 *
 *   await deleteDatabase(await unsentChanges.setAside());
 *   await openCoreDatabase();
 *   await unsentChanges.takeIn();
 *
 * An app that is closed at any point in between finds them at its next start.
 */
export const unsentChanges = {
  /** From here on no change is taken any more. `isDamaged`: some could not be read, so the file has to be kept. */
  async setAside(): Promise<{ isDamaged: boolean }> {
    try {
      const core = await environment.openDatabase('core');
      const { isWhole, rows } = await unsentRows(core);
      if (rows.length) {
        const aside = await environment.openDatabase(ASIDE);
        const lists = rows.map((row) => [row.eventId, JSON.stringify(row)]);
        await aside.batch([{ sql: TABLE }, { sql: 'INSERT OR REPLACE INTO Unsent VALUES(?, ?)', lists }]);
      }
      if (isWhole) return { isDamaged: false };
    } catch (error) {
      if (!(error instanceof DamagedDatabaseError)) throw error;
    }
    logger.error('ZELK | The core database is damaged: unsent changes may be missing');
    return { isDamaged: true };
  },

  async areTakenIn(): Promise<boolean> {
    const { rows } = await database().exec('PRAGMA application_id');
    return rows[0]?.application_id === TAKEN_IN;
  },

  /** Puts them back in their places. Nothing may be sent before. */
  async takeIn(): Promise<void> {
    if (await unsentChanges.areTakenIn()) return;
    await database().exec('DROP TRIGGER IF EXISTS temp.NoMoreChanges'); // the rebuild was given up
    const aside = await environment.openDatabase(ASIDE);
    const { rows: tables } = await aside.exec('SELECT name FROM sqlite_schema');
    const { rows } = tables.length
      ? await aside.exec('SELECT row FROM Unsent ORDER BY eventId')
      : { rows: [] };
    const { rows: columns } = await database().exec("SELECT name FROM pragma_table_info('QueueEvent')");
    const known = new Set(columns.map(({ name }) => name));
    const steps = rows.map(({ row }) => {
      const values = Object.entries(JSON.parse(String(row)) as SqlRow).filter(([name]) => known.has(name));
      const names = values.map(([name]) => name);
      // One that is there already comes from a start that was cut off here.
      const sql = `INSERT INTO QueueEvent(${names}) VALUES(${names.map(() => '?')}) ON CONFLICT(eventId) DO NOTHING`;
      return { sql, lists: [values.map(([, value]) => value)] };
    });
    await database().batch(steps);
    await aside.remove();
    await database().exec(`PRAGMA application_id = ${TAKEN_IN}`);
  },
};

async function unsentRows(core: SqlDatabase): Promise<{ isWhole: boolean; rows: readonly SqlRow[] }> {
  const { rows: tables } = await core.exec("SELECT name FROM sqlite_schema WHERE name = 'QueueEvent'");
  if (!tables.length) return { isWhole: true, rows: [] };
  try {
    await core.exec('PRAGMA application_id = 0');
    // A change that came now would be confirmed and then deleted.
    await core.exec(
      "CREATE TEMP TRIGGER IF NOT EXISTS NoMoreChanges BEFORE INSERT ON main.QueueEvent BEGIN SELECT RAISE(ABORT, 'The database is being rebuilt'); END",
    );
    return { isWhole: true, rows: (await core.exec('SELECT * FROM QueueEvent')).rows };
  } catch (error) {
    if (!(error instanceof DamagedDatabaseError)) throw error;
    return { isWhole: false, rows: await core.salvage('QueueEvent') };
  }
}
