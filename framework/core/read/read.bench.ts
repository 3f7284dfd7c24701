/*
 * Measures what `read` costs on top of the bare SQL query for the same kept answers. A real SQL
 * worker holds the database, one transaction fills it before anything is timed, and both sides
 * then go through the same ids.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { test } from 'vitest';
import { compare } from '../../../tools/compare';
import { database, openCoreDatabase } from '../database/database';
import { setEnvironment } from '../environment';
import { settings } from '../settings';
import { noSecrets } from '../testing/noSecrets';
import { read } from './read';
import { keep } from './responseCache';

const ANSWERS = 1_000;
const JOB = {
  Description: 'Hydraulic pump leaks',
  Lines: Array.from({ length: 50 }, (_, n) => ({ n, Quantity: 1 })),
};

test('reading kept answers', async () => {
  const call = startSqlWorker();
  setEnvironment({
    secrets: noSecrets,
    openDatabase: (name) => SqlDatabase.open(call, `read-${name}`),
  });
  await openCoreDatabase();
  await settings.load();
  await database().transaction((tx) =>
    Promise.all(Array.from({ length: ANSWERS }, (_, id) => keep(`/Job/Get?JobID=${id}`, JOB, tx))),
  );

  const each = async (job: (id: number) => Promise<unknown>) => {
    // Each job is awaited before the next starts, so the figure is that of single reads and not of
    // overlapping ones.
    for (let id = 0; id < ANSWERS; id++) await job(id);
  };
  await compare('reading 1,000 kept answers, one after another', {
    limit: 1.5,
    bare: () =>
      each((id) =>
        database().exec('SELECT body, timestamp FROM KeptAnswer WHERE owner = ? AND key = ?', [
          '',
          `/Job/Get?JobID=${id}`,
        ]),
      ),
    // `data` has to lead to the key kept above, `/Job/Get?JobID=7` for id 7; without a match
    // `read` rejects.
    ours: () =>
      each((JobID) => read({ urlResource: '/Job/Get', data: { JobID }, zelk: { mode: 'ONLY_FROM_CACHE' } })),
  });
});
