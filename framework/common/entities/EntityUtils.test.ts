/*
 * Checks how changes kept on the device are laid over the server's rows, how templates become new
 * records, and how a form becomes an upload record. Rows and layout are matched by `ColumnOrder`,
 * so the helpers number both from 1 in the order of `columns`. The connection is set to wifi
 * before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { setEnvironment } from '../../core/environment';
import { TableIDs } from '../constants';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { EntityUploadRecord } from '../records/uploads';
import { EntityDefaultValues } from './EntityDefaultValues';
import { EntityUtils } from './EntityUtils';

const columns = {
  'ServiceAssignment.ServiceAssignmentID': 2,
  'ServiceAssignment.Status': 2,
  'ServiceAssignment.StartDATE': 4,
};
const layout = {
  ColumnList: Object.entries(columns).map(([ColumnName, FilterFieldType], i) => ({
    ColumnName,
    FilterFieldType,
    ColumnOrder: i + 1,
  })),
} as unknown as FilterLayoutResponse;
/**
 * `row('a1', 'a1', 20, null)` has the key a1, then the id, status and start date in the order of
 * the layout.
 */
const row = (PrimaryKey: string, ...values: unknown[]): FilterRow => ({
  PrimaryKey,
  Row: values.map((Value, i) => ({ ColumnOrder: i + 1, PrimaryKey: null, Value })),
});
/**
 * `more` is spread last, so it can replace the status "CACHED".
 */
const change = (entityId: string, updateDate: number, assignment: object, more: object = {}) =>
  ({
    entityId,
    updateDate,
    entityName: 'ServiceAssignment',
    entityMap: { ServiceAssignment: assignment },
    status: 'CACHED',
    ...more,
  }) as unknown as EntityUploadRecord;
const values = (rows: readonly FilterRow[]) =>
  rows.map(({ PrimaryKey, Row }) => [PrimaryKey, ...Row.map(({ Value }) => Value)]);

beforeEach(() => setEnvironment({ connectionType: () => 'wifi' }));

test('changes of this device lie over the rows of the server, the newest on top', () => {
  // The two rows with the key a4 must both survive: rows are not made unique by their key.
  const rows = [row('a1', 'a1', 20, null), row('a2', 'a2', 98, null), row('a4', 1), row('a4', 2)];
  const merged = EntityUtils.getMergedFilterRow(
    rows,
    layout,
    [
      change('A1_1700000000', 2, { Status: 40 }, { status: 'QM_SYNC_IN_PROGRESS' }),
      change('A1', 1, { Status: 30, StartDATE: Date.UTC(2026, 0, 2) }),
      change('A2', 1, { Status: 20 }),
      change('A3', 1, { PrimaryKey: 'a3' }, { status: 'NO_ENTITY_STATUS' }),
    ],
    0,
  );
  // Both changes of A1 reach the row a1, despite the case and the number after the underscore.
  // Status 40 wins over 30 by its later `updateDate`, though it is listed first; the start date
  // stands only in the older change and is kept, as text. A3 has no row and is appended.
  expect(values(merged)).toEqual([
    ['a1', 'a1', 40, expect.stringMatching(/^2026-01-02T00:00:00/)],
    ['a2', 'a2', 98, null], // cancelled by the server
    ['a4', 1],
    ['a4', 2],
    ['a3', 'a3', null, null],
  ]);
  // The column shows 40, while `ServiceAssignmentStatus` keeps the server's 20.
  expect(merged[0]).toMatchObject({ CacheStatus: 'QM_SYNC_IN_PROGRESS', ServiceAssignmentStatus: 20 });
  expect(merged[4]).toMatchObject({ HasNoFilterContent: true, CacheStatus: undefined });
  // The rows passed in are left unchanged.
  expect(values(rows)[0]).toEqual(['a1', 'a1', 20, null]);
});

test('what the server has taken is merged only into answers that are older', () => {
  const sent = [change('a1', 100, { Status: 30 }, { status: 'QM_SYNC_WITH_SUCCESS' })];
  const mergedInto = (askedAt: number) =>
    values(EntityUtils.getMergedFilterRow([row('a1', 'a1', 20, null)], layout, sent, askedAt));
  expect(mergedInto(99)).toEqual([['a1', 'a1', 30, null]]);
  // The change dates from 100, so an answer asked for at 100 already counts as new enough; only 99
  // is older.
  expect(mergedInto(100)).toEqual([['a1', 'a1', 20, null]]);
});

test('two records from one kept template have keys of their own, and their parts belong together', () => {
  const template = [
    { TableID: TableIDs.ServiceLine, Value: { PrimaryKey: 'old', Qty: null } },
    {
      TableID: TableIDs.ServiceLineAddress,
      Value: { PrimaryKey: 'old2', ServiceLineID: null, SourceID: 'old' },
    },
  ];
  // First "old" gets a new key, in `SourceID` too; then the empty `ServiceLineID` is filled with
  // the line's key. `Qty` is empty as well, but names no table's key and stays null.
  const make = () =>
    EntityDefaultValues.updateServiceLineValues(
      EntityDefaultValues.updateMultipleEntityDefaultValues(template),
    );
  const [line, address] = make();
  const key = line?.Value.PrimaryKey;
  expect(address?.Value).toMatchObject({ ServiceLineID: key, SourceID: key });
  expect(line?.Value.Qty).toBeNull();
  // The template itself still says "old" after the first call, and the second call draws another
  // key.
  expect(new Set(['old', key, make()[0]?.Value.PrimaryKey]).size).toBe(3);
});

test('the change of a form: new ones stay new, meter readings belong to their equipment', () => {
  const form = { mainTableAttributes: { name: 'T' }, currentEntities: { T: { PrimaryKey: 'k' } } };
  const params = { P0: '', P2: 'e1' };
  expect(
    EntityUtils.prepareEntityForCache({
      ...form,
      cacheStatus: 'CACHED_NEW',
      childFilterParamsObj: params,
      rowLink: 'EquipmentMeterReading',
    }),
  ).toMatchObject({ entityId: 'k', queueId: 'k', status: 'CACHED_NEW', childFilterParams: { P2: 'e1' } });
  // Without the override no status is made up: the property is absent, not undefined.
  expect(EntityUtils.prepareEntityForCacheNoStatusOverride(form)).not.toHaveProperty('status');
  expect(EntityUtils.prepareEntityForCache({ ...form, currentEntities: null })).toBeNull();
});
