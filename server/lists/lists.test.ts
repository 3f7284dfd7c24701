/*
 * Sends list, search and status log requests to one demo server that the tests here share, and in
 * one test joins blank rows straight from its store. The requests take the same routes as a
 * client's, so parameters, filters and paging run together. What a test writes stays for the tests
 * after it: the last one adds an event and two status changes.
 */
import { StatusType } from 'tavrin-common/common/constants/statuses';
import type { FilterContentResponse } from 'tavrin-common/common/records/lists';
import { expect, it } from 'vitest';
import { assignment, filterGroup, other } from '../data/keys';
import { lists } from '../data/lists';
import { van1 } from '../data/people';
import { createServer } from '../server';
import { ask } from '../testing/ask';
import { JoinedRow } from './JoinedRow';
import { ROW_NUMBER } from './ListDefinition';

const server = createServer();
const read = async (path: string) => (await ask(server, `GET /REST${path}`)).body;
const page = async (list: number, query: string) =>
  (
    (await read(
      `/Filter/GetFilterContentByPage?FilterGroupID=${filterGroup(list)}&${query}`,
    )) as FilterContentResponse
  ).FilterRow;

it('every list has an id of its own, and columns that can be joined to its rows', () => {
  expect(new Set(lists.map(({ id }) => id)).size).toBe(lists.length);
  for (const { mainTable, columns } of lists) {
    // A blank record is enough, since the test asks whether the joins of each column can run, not
    // what they find.
    const row = new JoinedRow(server.store, mainTable, server.store.table(mainTable).blank('NEW'));
    // RowNumber is left out because value() would take it for the name of a table. The server
    // fills that column from the position of the row.
    for (const { name, from = name } of columns.filter((column) => column.name !== ROW_NUMBER))
      expect(() => row.value(from), from).not.toThrow();
  }
});

it('gives the first part of a list unless another is named, page by page', async () => {
  expect(await page(17, 'PageSize=100&PageNumber=1')).toHaveLength(6);
  const earlier = (number: number) =>
    page(17, `FilterID=${filterGroup(217)}&PageSize=100&PageNumber=${number}`);
  // Of 120 rows, page 1 has 100, page 2 the other 20, and page 3 lies past the end. A page that
  // began too late would leave fewer than 120 keys in the set.
  const rows = [...(await earlier(1)), ...(await earlier(2)), ...(await earlier(3))];
  expect(new Set(rows.map(({ PrimaryKey }) => PrimaryKey)).size).toBe(120);
});

// %25 is an encoded percent sign, which the server strips from the search. Page 2 of size 2 starts
// at index 2, so its rows are numbered 3 and 4, not 1 and 2.
it.each([
  ['counts its rows across pages', 'PageSize=2&PageNumber=2', ['3 BELT-40', '4 BELT-40']],
  ['keeps to a warehouse', `WarehouseID=${van1}&SearchKey=%25seal%25`, ['1 SEAL-12']],
  ['searches no keys', 'SearchKey=%258000%25', []],
])('the list to pick stock from %s', async (_, query, rows) => {
  expect((await page(24, query)).map(({ Row }) => `${Row[0]?.Value} ${Row[2]?.Value}`)).toEqual(rows);
});

it.each([
  ['ItemProduct?SearchWord=o-ring&SearchWord=44', ['ORING-44']],
  [`ItemWarehouse?WarehouseID=${van1}&SearchWord=bearing`, ['BEARING-9']],
  ['ItemProduct?SearchWord=washer&PageSize=18&PageNumber=2', ['WASHER-42', 'WASHER-44']],
])('searches the index %s', async (query, found) => {
  expect(await read(`/Search/Item/${query}`)).toMatchObject(
    found.map((Product_ProductNo) => ({ Product_ProductNo })),
  );
});

it('the status log has a safety check between the way there and the work that it allowed, also within a minute', async () => {
  const job = { ServiceAssignmentID: assignment(2) };
  const minute = Date.UTC(2026, 0, 5, 8);
  // The check comes 25 seconds after the minute that both status changes carry. Sorted by these
  // times alone it would stand last, after the work that it allowed.
  const check = { ...job, ReportingDATE: minute + 25_000 };
  await ask(server, `POST /REST/SafetyCheck/AddEventLog?ID=${other(1)}`, {}, check);
  for (const [key, Status] of [
    [2, StatusType.ArrivedOnSite],
    [3, StatusType.WorkStarted],
  ] as const)
    server.store
      .table('ServiceAssignmentTime')
      .save({ PrimaryKey: other(key), ...job, Status, UpdateDATE: minute });
  const rows = await page(8, `DrillDownStringParam0=${assignment(2)}`);
  expect(rows.map(({ PrimaryKey }) => PrimaryKey)).toEqual([other(2), other(1), other(3)]);
});
