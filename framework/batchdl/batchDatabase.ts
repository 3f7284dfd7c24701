/*
 * Opens the download's own SQLite file and offers three ways of emptying it. On opening, prepare
 * first settles the vacuum mode, then creates the tables, gives free pages back and logs the size.
 * The table lists are nested: the content tables are part of the download tables, which are part
 * of the schema, so a table's place in them decides which calls empty it.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { DatabaseFile } from '../common/cache/DatabaseFile';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { type Environment, environment } from '../core/environment';
import { contentQueue } from './tables/ContentDLQueue';
import { contentFilterQueue } from './tables/ContentFilterDLQueue';
import { dialogChildFilters } from './tables/DialogChildFilterMapping';
import { dialogTables } from './tables/DialogTableMapping';
import { entityQueue } from './tables/EntityDLQueue';
import { listTables } from './tables/EntityMapping';
import { filterTree } from './tables/FilterLayoutChildFilterLayoutMapping';
import { filterContents, neededColumns } from './tables/FilterLayoutColumnMapping';
import { filterMetadata, subFilters } from './tables/FilterLayoutSubFilterMapping';
import { rowActions } from './tables/FilterRowActionLinkMapping';
import { filterTypes } from './tables/FilterTypeMapping';
import { paramsToPass } from './tables/ParamsMapping';
import { screenQueue } from './tables/ScreenDLQueue';
import { chosenAssignments } from './tables/ServAssignToDlList';

const NAME = 'batchdl';
const INCREMENTAL = 2;

/** The rows of lists, and the records that they lead to. */
const CONTENT_TABLES = [contentQueue, contentFilterQueue, entityQueue, filterContents, paramsToPass];
/** What one download learns and has to do; the next begins without it. */
const DOWNLOAD_TABLES = [
  ...CONTENT_TABLES,
  screenQueue,
  neededColumns,
  filterTree,
  filterMetadata,
  subFilters,
  rowActions,
  filterTypes,
  listTables,
  dialogTables,
  dialogChildFilters,
];
/**
 * The chosen assignments are created and dropped with the others but stand outside the download
 * tables, so neither clearing function touches them.
 */
const SCHEMA = [...DOWNLOAD_TABLES, chosenAssignments].flatMap(({ schema }) => schema);

async function prepare(openDatabase: Environment['openDatabase']): Promise<SqlDatabase> {
  const database = await openDatabase(NAME);
  const pragma = async (name: string): Promise<number> =>
    Number((await database.exec(`PRAGMA ${name}`)).rows[0]?.[name]);
  // The mode is stored in the file, so the costly rebuild runs only while the file has another
  // mode.
  if ((await pragma('auto_vacuum')) !== INCREMENTAL) {
    await database.exec('PRAGMA auto_vacuum = INCREMENTAL');
    await database.exec('VACUUM'); // only this makes the change count
  }
  await database.batch(SCHEMA.map((sql) => ({ sql })));
  // Clearing tables leaves free pages inside the file. In incremental mode SQLite shrinks the file
  // only when told to, and without a page count this frees them all.
  await database.exec('PRAGMA incremental_vacuum');
  // For example, 2560 pages of 4096 bytes are logged as 10485760 bytes, 10240 kb, 10 mb.
  const [pages, pageSize] = [await pragma('page_count'), await pragma('page_size')];
  const bytes = pages * pageSize;
  LoggerUtils.info(
    `DB size: ${pages} pages * ${pageSize} = ${bytes} bytes (${bytes / 1024} kb, ${bytes / 1024 ** 2} mb)`,
  );
  return database;
}

/** Everything in it can be downloaded again. */
export const batchFile = new DatabaseFile(prepare, async () => {
  const kept = await environment.setDatabaseAside(NAME);
  LoggerUtils.error(`[batchDatabase - setAside] The damaged download database is kept as "${kept}"`);
});

export async function clearTables(database: SqlDatabase): Promise<void> {
  await database.batch(DOWNLOAD_TABLES.map((table) => table.clearing()));
}
/** Empties the work lists, and keeps what is known of lists and forms. */
export async function clearContents(database: SqlDatabase): Promise<void> {
  await database.batch(CONTENT_TABLES.map((table) => table.clearing()));
}

export async function dropTables(database: SqlDatabase): Promise<void> {
  // SQLite refuses to drop its internal tables, such as sqlite_sequence. GLOB takes the underscore
  // literally, where LIKE would match any character.
  const { rows } = await database.exec(
    "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT GLOB 'sqlite_*'",
  );
  // The names come from the file itself, so tables that the present schema no longer lists go too.
  const drops = rows.map(({ name }) => `DROP TABLE "${name}"`);
  await database.batch([...drops, ...SCHEMA].map((sql) => ({ sql }))); // the app goes on with empty ones
}
