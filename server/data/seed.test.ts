import { expect, test } from 'vitest';
import { requestStatus } from '../writes/BackOffice';
import { seed } from './seed';

test('the back office is through with all that the demo begins with, or has refused it', () => {
  const { ORREXRequestTable: log = [] } = seed(Date.UTC(2030, 4, 6, 12), () => true);
  const ended: unknown[] = [requestStatus.completed, requestStatus.failed];
  expect(log.filter(({ RequestStatus }) => !ended.includes(RequestStatus))).toEqual([]);
});

test('no record of the demo takes the place of another with the same key', () => {
  const tables = Object.entries(seed(Date.UTC(2030, 4, 6, 12), () => true));
  const repeated = tables.flatMap(([table, records]) =>
    records
      .map(({ PrimaryKey }) => `${table} ${String(PrimaryKey).toUpperCase()}`)
      .filter((key, place, keys) => keys.indexOf(key) < place),
  );
  expect(repeated).toEqual([]);
});
