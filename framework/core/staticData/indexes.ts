/*
 * Creates and drops indexes on the base-data tables in use, with one SQL statement for each index
 * and one batch for each call. Both exported functions check their list first and then hand
 * `change` a function that builds the statements.
 */
import type { SqlStep } from 'platform/sql/engine';
import { database } from '../database/database';
import { ZelkError } from '../errors';
import { logger } from '../log/logger';
import { IN_USE, quoted } from './names';

export interface IndexDescription {
  readonly name: string;
  readonly columns: readonly string[];
  readonly unique?: boolean;
  readonly caseInsensitive?: boolean;
  readonly reverseOrder?: boolean;
}

/** Creates indexes on a base-data table; one that is there already is left alone. */
export async function createIndexes(tableName: string, indexes: readonly IndexDescription[]): Promise<void> {
  if (!tableName) throw new ZelkError('must supply a table name');
  assertList(indexes);
  await change(`on ${tableName}`, () =>
    indexes.map(({ name, columns, unique, caseInsensitive, reverseOrder }) => {
      // Applies to each column of the index: with both flags, the column Text becomes `"Text"
      // COLLATE NOCASE DESC`.
      const order = `${caseInsensitive ? ' COLLATE NOCASE' : ''}${reverseOrder ? ' DESC' : ''}`;
      const places = columns.map((column) => quoted(column) + order);
      return {
        sql: `CREATE ${unique ? 'UNIQUE ' : ''}INDEX IF NOT EXISTS ${indexName(name)} ON ${quoted(tableName, IN_USE)}(${places.join()})`,
      };
    }),
  );
}

/**
 * Expects the names as given to `createIndexes`, without prefix. A name that no index has is
 * passed over.
 */
export async function dropIndexes(names: readonly string[]): Promise<void> {
  assertList(names);
  await change(names.join(), () => names.map((name) => ({ sql: `DROP INDEX IF EXISTS ${indexName(name)}` })));
}

async function change(what: string, steps: () => readonly SqlStep[]): Promise<void> {
  try {
    // The steps are built inside the `try`, so a name that `quoted` refuses is logged like an
    // error of the database.
    await database().batch(steps());
  } catch (error) {
    logger.error(`ZELK | Indexes ${what} could not be changed: ${String(error)}`);
    throw error;
  }
}

function assertList(list: unknown): void {
  if (!Array.isArray(list) || !list.length) {
    throw new ZelkError('basedata index: invalid index specification');
  }
}

/** Quotes an index's name with the prefix, so that no name can mean an index of another table of the core. */
const indexName = (name: string): string => `"${IN_USE}${name.replaceAll('"', '""')}"`;
