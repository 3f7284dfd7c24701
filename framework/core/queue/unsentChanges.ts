import type { SqlDatabase } from 'platform/sql/database';
import type { SqlRow, SqlStep } from 'platform/sql/engine';
import { DamagedDatabaseError, SQLITE_CORRUPT, sqlError } from 'platform/sql/errors';
import { database } from '../database/database';
import { type CoreRow, rowsOf, selectRows } from '../database/rows';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { hooks } from './hooks';
import { eventOf, mayHaveArrived } from './storedEvent';

/** Name of a file of its own, in which the changes outlive the core's database. It is there during a rebuild only. */
const ASIDE = 'unsent';
/** The tables that are carried over, each with its key, the texts that no row lacks, and its table in that file. */
const TABLES = [
  {
    name: 'QueueEvent',
    key: 'eventId',
    texts: ['owner', 'queueId', 'dependedQueueId', 'type', 'url', 'createDate', 'ajaxOptions', 'delta'],
    aside: 'Unsent',
  },
  { name: 'QueueOutcome', key: 'id', texts: ['owner', 'kind', 'event'], aside: 'Unheard' },
] as const;
type Table = (typeof TABLES)[number];
/** Whether a row is what was once written: of a page that is half lost, rows come back half blank. */
const isWholeRow = ({ texts }: Table, row: SqlRow): boolean =>
  texts.every((name) => typeof row[name] === 'string');
const [EVENTS, OUTCOMES] = TABLES;
/**
 * A number in the core database's header. 0 in a new one, and in one whose changes were set aside: there may be some
 * to take in. No setting, since those are carried over to the new database.
 */
const TAKEN_IN = 1;

let lieAside = false;

/**
 * Carries everyone's unsent changes and unheard outcomes over a rebuild of the core's database:
 *
 *   await deleteDatabase(await unsentChanges.setAside());
 *   await openCoreDatabase();
 *   await unsentChanges.takeIn();
 *
 * An app that is closed at any point in between finds them at its next start.
 */
export const unsentChanges = {
  /**
   * Rejects when the tables of unsent changes are damaged. Found only later, that would fail every save and stop
   * every queue.
   */
  async check(): Promise<void> {
    const checks = TABLES.map(async ({ name }) => {
      const [found] = await selectRows<{ quick_check: string }>(`PRAGMA quick_check(${name})`);
      if (found?.quick_check !== 'ok')
        throw sqlError(`${name} is damaged: ${found?.quick_check}`, SQLITE_CORRUPT);
    });
    await Promise.all(checks);
  },

  /** Copies them out; no change is taken from here on. `isDamaged`: some could not be read, so the file has to be kept. */
  async setAside(): Promise<{ isDamaged: boolean }> {
    lieAside = true;
    try {
      const core = await environment.openDatabase('core');
      const [events, outcomes] = [await readAll(core, EVENTS), await readAll(core, OUTCOMES)];
      const isWhole = events.isWhole && outcomes.isWhole;
      await copyOut(EVENTS, isWhole ? events.rows : await withoutOvertakers(events.rows));
      await copyOut(OUTCOMES, outcomes.rows);
      if (isWhole) return { isDamaged: false };
    } catch (error) {
      if (!(error instanceof DamagedDatabaseError)) throw error;
    }
    logger.error('ZELK | The core database is damaged: unsent changes may be missing');
    await hooks.onLoss?.().catch((error: unknown) => logger.error(`ZELK | ${String(error)}`));
    return { isDamaged: true };
  },

  /** Whether the queues may lack older changes: they were set aside, or could not be taken in yet. */
  lieAside: (): boolean => lieAside,

  async areTakenIn(): Promise<boolean> {
    const [header] = await selectRows<{ application_id: number }>('PRAGMA application_id');
    return header?.application_id === TAKEN_IN;
  },

  /** Puts them back in their places. Nothing is sent until this has worked. */
  async takeIn(): Promise<void> {
    lieAside = true;
    if (!(await unsentChanges.areTakenIn())) {
      await database().exec('DROP TRIGGER IF EXISTS temp.NoMoreChanges'); // the rebuild was given up
      const isWhole = await copyIn().catch((error: unknown) => {
        if (!(error instanceof DamagedDatabaseError)) throw error;
        return false;
      });
      // Waiting for what is lost would stop all queues for good. Its records wait again, and are sent anew.
      if (isWhole) await (await environment.openDatabase(ASIDE)).remove();
      else
        logger.error(
          `ZELK | Damaged unsent changes are kept as "${await environment.setDatabaseAside(ASIDE)}"`,
        );
      await database().exec(`PRAGMA application_id = ${TAKEN_IN}`);
    }
    lieAside = false;
  },

  /**
   * The highest id among the rows that lie aside, so that new events stand behind them; 0 when there is none. Damaged rows
   * are never taken in.
   */
  async highestIdAside(): Promise<number> {
    if (!lieAside) return 0;
    const found = TABLES.map((table) =>
      rowsAside(table).catch((error: unknown) => {
        if (!(error instanceof DamagedDatabaseError)) throw error;
        return [];
      }),
    );
    return Math.max(...(await Promise.all(found)).map((rows) => rows.at(-1)?.id ?? 0));
  },
};

async function hasTable(db: SqlDatabase, name: string): Promise<boolean> {
  return (await db.exec('SELECT name FROM sqlite_schema WHERE name = ?', [name])).rows.length > 0;
}

/**
 * The events to keep when others are lost. One that is not under way might overtake a lost one: its parent, an earlier
 * status, the first request of its own save. So it is left behind if its records can wait again, with the lost ones'. It
 * stays where that is not known.
 */
async function withoutOvertakers(rows: readonly SqlRow[]): Promise<readonly SqlRow[]> {
  const canWaitAgain = await Promise.all(
    rowsOf<CoreRow<'QueueEvent'>>({ rows: [...rows] })
      .map((row) => eventOf(row))
      .map((event) => !mayHaveArrived(event) && hooks.isKeptInRecords?.(event).catch(() => false)),
  );
  return rows.filter((_, index) => !canWaitAgain[index]);
}

/** Copies rows of a table to the other file. */
async function copyOut(table: Table, rows: readonly SqlRow[]): Promise<void> {
  if (!rows.length) return;
  const aside = await environment.openDatabase(ASIDE);
  const lists = rows.map((row) => [row[table.key], JSON.stringify(row)]);
  await aside.batch([
    { sql: `CREATE TABLE IF NOT EXISTS ${table.aside}(${table.key} INTEGER PRIMARY KEY, row TEXT NOT NULL)` },
    { sql: `INSERT OR REPLACE INTO ${table.aside} VALUES(?, ?)`, lists },
  ]);
}

async function readAll(
  core: SqlDatabase,
  table: Table,
): Promise<{ isWhole: boolean; rows: readonly SqlRow[] }> {
  try {
    if (!(await hasTable(core, table.name))) return { isWhole: true, rows: [] };
    await core.exec('PRAGMA application_id = 0');
    // A change that came now would be confirmed and then deleted.
    await core.exec(
      "CREATE TEMP TRIGGER IF NOT EXISTS NoMoreChanges BEFORE INSERT ON main.QueueEvent BEGIN SELECT RAISE(ABORT, 'The database is being rebuilt'); END",
    );
    const { rows } = await core.exec(`SELECT * FROM ${table.name}`);
    const wholeRows = rows.filter((row) => isWholeRow(table, row));
    return { isWhole: wholeRows.length === rows.length, rows: wholeRows };
  } catch (error) {
    if (!(error instanceof DamagedDatabaseError)) throw error;
    const rows = await core.salvage(table.name);
    return { isWhole: false, rows: rows.filter((row) => isWholeRow(table, row)) };
  }
}

async function rowsAside({ key, aside: table }: Table): Promise<{ id: number; row: string }[]> {
  const aside = await environment.openDatabase(ASIDE);
  if (!(await hasTable(aside, table))) return [];
  return rowsOf(await aside.exec(`SELECT ${key} AS id, row FROM ${table} ORDER BY 1`));
}

/** Takes in each row that is whole. Gives whether all are. */
async function copyIn(): Promise<boolean> {
  const steps: SqlStep[] = [];
  let isWhole = true;
  for (const table of TABLES) {
    const columns = await selectRows<{ name: string }>('SELECT name FROM pragma_table_info(?)', [table.name]);
    const known = new Set(columns.map(({ name }) => name));
    for (const { row } of await rowsAside(table)) {
      const stored = JSON.parse(row) as SqlRow;
      if (!isWholeRow(table, stored)) {
        isWhole = false;
        continue;
      }
      const values = Object.entries(stored).filter(([name]) => known.has(name));
      const names = values.map(([name]) => name);
      // A row that is there already comes from a start that was cut off here.
      const sql = `INSERT INTO ${table.name}(${names}) VALUES(${names.map(() => '?')}) ON CONFLICT(${table.key}) DO NOTHING`;
      steps.push({ sql, lists: [values.map(([, value]) => value)] });
    }
  }
  await database().batch(steps);
  return isWhole;
}
