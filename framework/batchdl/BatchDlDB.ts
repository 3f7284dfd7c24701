import type { SqlDatabase } from 'platform/sql/database';
import { logged } from '../common/device/logged';
import { batchFile, clearContents, clearTables, dropTables } from './batchDatabase';
import { ContentDLQueue } from './tables/ContentDLQueue';
import { ContentFilterDLQueue } from './tables/ContentFilterDLQueue';
import { DialogChildFilterMapping } from './tables/DialogChildFilterMapping';
import { DialogTableMapping } from './tables/DialogTableMapping';
import { EntityDLQueue } from './tables/EntityDLQueue';
import { EntityMapping } from './tables/EntityMapping';
import { FilterLayoutChildFilterLayoutMapping } from './tables/FilterLayoutChildFilterLayoutMapping';
import { FilterLayoutColumnMapping } from './tables/FilterLayoutColumnMapping';
import { FilterLayoutSubFilterMapping } from './tables/FilterLayoutSubFilterMapping';
import { FilterRowActionLinkMapping } from './tables/FilterRowActionLinkMapping';
import { FilterTypeMapping } from './tables/FilterTypeMapping';
import { ParamsMapping } from './tables/ParamsMapping';
import { ScreenDLQueue } from './tables/ScreenDLQueue';
import { ServAssignToDlList } from './tables/ServAssignToDlList';

const withDatabase = <T>(what: string, job: (database: SqlDatabase) => Promise<T>): Promise<T> =>
  logged(`batchDlDB - ${what}`, () => batchFile.use(job));

type Operation = (database: SqlDatabase, ...args: never[]) => Promise<unknown>;
type Offered<T> = {
  readonly [Name in keyof T]: T[Name] extends (database: SqlDatabase, ...args: infer Args) => infer Result
    ? (...args: Args) => Result
    : never;
};

/** The same operations without their first argument. */
function offer<T extends Record<string, Operation>>(operations: T): Offered<T> {
  const offered = Object.entries(operations).map(([name, run]) => [
    name,
    (...args: never[]) => withDatabase(name, (database) => run(database, ...args)),
  ]);
  return Object.fromEntries(offered) as Offered<T>;
}

const ignore = (): undefined => undefined;

/**
 * The work lists of the download for offline work, and what it has learned of lists and forms. All that is asked is
 * done in the order asked.
 */
export const BatchDlDB = {
  /** Opens the database. It never fails: the next operation tries again. */
  open: (): Promise<void> => withDatabase('open', async () => undefined).catch(ignore),

  /** Empties the tables for a new download, but keeps the chosen assignments. It never fails. */
  clearBatchDLDB: (): Promise<void> => withDatabase('clearBatchDLDB', clearTables).catch(ignore),

  ...offer({
    dropTables,
    clearContents,
    ...ScreenDLQueue,
    ...ServAssignToDlList,
    ...ContentDLQueue,
    ...ContentFilterDLQueue,
    ...EntityDLQueue,
    ...FilterLayoutChildFilterLayoutMapping,
    ...FilterLayoutSubFilterMapping,
    ...FilterRowActionLinkMapping,
    ...FilterTypeMapping,
    ...EntityMapping,
    ...DialogTableMapping,
    ...DialogChildFilterMapping,
    ...ParamsMapping,
    ...FilterLayoutColumnMapping,
  }),
};
