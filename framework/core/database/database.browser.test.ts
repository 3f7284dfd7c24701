/*
 * Opens the core database through the browser's SQL worker and checks that the migration's switch
 * to incremental vacuuming, which needs a VACUUM on an empty file, took effect.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { expect, test } from 'vitest';
import { setEnvironment } from '../environment';
import { database, openCoreDatabase } from './database';

test('a file on the device can give back the space of deleted rows', async () => {
  const call = startSqlWorker();
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, name) });
  await openCoreDatabase();
  expect((await database().exec('PRAGMA auto_vacuum')).rows).toEqual([{ auto_vacuum: 2 }]); // incremental
});
