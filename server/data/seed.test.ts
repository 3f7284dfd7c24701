/*
 * Checks that the demo data agrees with itself: its keys, the history of its jobs and the log of
 * requests to the office. Each test builds the whole seed anew for one fixed moment, noon UTC on 6
 * May 2030 (months count from 0), and compares tables with one another instead of with fixed
 * values.
 */
import { TransactionType } from 'tavrin-common/common/constants';
import { isAccepted } from 'tavrin-common/common/entities/standing';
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
  // `indexOf` finds the first place of a key, so just the repeats remain, named with their table.
  // Upper case makes keys that differ only in case count as the same.
  const repeated = tables.flatMap(([table, records]) =>
    records
      .map(({ PrimaryKey }) => `${table} ${String(PrimaryKey).toUpperCase()}`)
      .filter((key, place, keys) => keys.indexOf(key) < place),
  );
  expect(repeated).toEqual([]);
});

test('each job of the demo has had its status since its history says so', () => {
  const { ServiceAssignmentTime: times = [], ServiceAssignmentElement: elements = [] } = seed(
    Date.UTC(2030, 4, 6, 12),
    () => true,
  );
  // A later entry replaces an earlier one for the same element, so the history must run from old
  // to new: element 3 has five entries and ends with WorkStarted.
  const ends = new Map(times.map((time) => [time.ServiceAssignmentElementID, time]));
  // Without this an empty history would pass, as the loop would check nothing.
  expect(ends.size).toBeGreaterThan(0);
  for (const [PrimaryKey, { Status, UpdateDATE }] of ends)
    expect(elements).toContainEqual(
      expect.objectContaining({ PrimaryKey, Status, StatusChangeDATE: UpdateDATE }),
    );
});

test('the office was told of each status when the history of the job has it', () => {
  const { ORREXRequestTable: log = [], ServiceAssignmentTime: times } = seed(
    Date.UTC(2030, 4, 6, 12),
    () => true,
  );
  // Requests that don't report a status have null here and drop out.
  const statuses = log.filter(({ ElementStatus }) => ElementStatus);
  expect(statuses.length).toBeGreaterThan(0);
  for (const { Key, ElementStatus, CreateDATE } of statuses)
    expect(times).toContainEqual(
      expect.objectContaining({
        ServiceAssignmentElementID: Key,
        Status: ElementStatus,
        UpdateDATE: CreateDATE,
      }),
    );
});

test('the office has numbered all parts, costs and hours of the demo but those that it has refused to add', () => {
  const tables = seed(Date.UTC(2030, 4, 6, 12), () => true);
  const { AddMaterial, AddMiscCost, AddTimeTransaction } = TransactionType;
  const additions: readonly unknown[] = [AddMaterial, AddMiscCost, AddTimeTransaction].map(
    ({ Value }) => Value,
  );
  // The log may hold the type as a number, while the additions are compared as text, hence
  // `String`.
  const refused = (tables.ORREXRequestTable ?? []).flatMap(({ Key, TransactionType: type, RequestStatus }) =>
    additions.includes(String(type)) && RequestStatus === requestStatus.failed ? [Key] : [],
  );
  const unnumbered = (
    ['ServiceLine', 'ServiceMiscCostLine', 'ServiceAssignmentReportedTime'] as const
  ).flatMap((name) =>
    (tables[name] ?? []).flatMap((record) => (isAccepted(name, record) ? [] : [record.PrimaryKey])),
  );
  expect(unnumbered).toEqual(refused);
});
