import { expect, test } from 'vitest';
import { startWork } from './testing/work';

const DAY_MS = 86_400_000;

async function setUp() {
  const work = await startWork();
  const { agenda } = await import('tavrin-server/data/lists/agenda');
  const { FilterListService } = await import('./FilterListService');
  const count = (path: string) => work.requests.filter(({ line }) => line.includes(path)).length;
  return { ...work, FilterListService, list: agenda.id, count };
}

test('a layout is asked for once, whatever the letter case of the id', async () => {
  const { FilterListService, list, count } = await setUp();
  const [layout, metadata] = await FilterListService.getFilterLayoutAndMetaData(list);
  expect(await FilterListService.getFilterLayout(list.toLowerCase())).toEqual(layout);
  expect(count('/Filter/FilterLayout')).toBe(1);
  expect(metadata.FilterGroupID).toBe(list);
});

test('without a network a list has the rows of an earlier day, each part its own', async () => {
  const { device, FilterListService, list, requests } = await setUp();
  const today = () => ({ P8: new Date(device.now).toISOString() });
  const read = () => FilterListService.getFilterLayoutAndContent(list, today());
  const part = (filterId: string) =>
    FilterListService.getFilterContent({ filterGroupId: list, filterId }, today());
  const { Content } = await read();
  expect(Content?.FilterRow.length).toBeGreaterThan(0);
  await part('one');

  device.setConnection('none');
  await device.advance(DAY_MS);
  const sent = requests.length;
  expect((await read()).Content).toEqual(Content);
  await expect(part('one')).resolves.toBeDefined();
  await expect(part('two')).rejects.toThrow();
  expect(requests).toHaveLength(sent);
});

test('rows that an earlier version has kept, without the names of their columns, are read by the kept layout', async () => {
  const { device, FilterListService, list } = await setUp();
  const { database } = await import('../core/database/database');
  const read = () => FilterListService.getContentAsShown(list, null);
  const { FilterRow } = await read();
  await database().exec("UPDATE KeptAnswer SET body = json_remove(body, '$.Columns')");
  device.setConnection('none');
  expect((await read()).FilterRow).toEqual(FilterRow);
});

test('offline, a list to choose from shows what it has for any record, but never the rows of another one', async () => {
  const { device, server, FilterListService, list: filterGroupId } = await setUp();
  const own = (P0: string) => ({ P0, P8: new Date(device.now).toISOString() });
  const read = (P0: string) =>
    FilterListService.getContentAsShown(filterGroupId, own(P0), { isBrowsed: true });
  const readAhead = async (key: string, params: object) => {
    const body = { FilterRow: key ? [{ PrimaryKey: key, Row: [] }] : [] };
    server.failures.order({ on: 'GetFilterContent', failure: { kind: 'otherAnswer', body } });
    await FilterListService.getContentAsShown(filterGroupId, params);
  };
  await readAhead('of A', own('A'));
  await readAhead('', { P8: own('').P8 });
  device.setConnection('none');
  await expect(read('B')).rejects.toThrow();
  device.setConnection('wifi');
  await readAhead('of any', { P8: own('').P8 });
  device.setConnection('none');
  expect(await read('A')).toHaveProperty('FilterRow.0.PrimaryKey', 'of A');
  expect(await read('B')).toHaveProperty('FilterRow.0.PrimaryKey', 'of any');
});

test('a list without its rows says why, a list without its layout is a failure', async () => {
  const { server, FilterListService, list } = await setUp();
  const failure = { kind: 'error', status: 500, text: 'Out of order' } as const;
  server.failures.order({ on: 'GetFilterContent', failure });
  const { Layout, ...rest } = await FilterListService.getFilterLayoutAndContent(list, null);
  expect(rest).toEqual({ Content: null, error: expect.stringContaining('Out of order') });
  await expect(FilterListService.getFilterLayoutAndContent('unknown', null)).rejects.toThrow('404');
});

test('parameters have the names of the server; what is null or unknown is left out', async () => {
  const { drillDownFields } = await import('./filterlists/contentRequest');
  expect(drillDownFields({ PD: 'd', P8: 'day', P2: null, PZ: 1 } as object)).toEqual({
    DrillDownCalendarParam8: 'day',
    DrillDownStringParamD: 'd',
  });
});

test('notes of an attribute are fetched first, then read by its key, and their lines joined', async () => {
  const { server, device, requests, FilterListService } = await setUp();
  const { DetailStore } = await import('../stores/DetailStore');
  const { dispatch } = await import('../common/dispatch/CommonDispatcher');
  const columns = ['ID', 'Text', 'User', 'EquipmentAttributeNotes'];
  const lines = [
    ['first', 5],
    ['second', '5'],
    ['third', 6],
    ['fourth', 5],
  ];
  const answers: Record<string, unknown> = {
    FilterLayout: {
      ColumnList: columns.map((ColumnName, index) => ({ ColumnName, ColumnOrder: index + 1 })),
    },
    GetFilterContent: {
      MainTableID: 'NOTE',
      FilterRow: lines.map(([text, note]) => ({ Row: [{}, { Value: text }, {}, { Value: note }] })),
    },
  };
  for (const [on, body] of Object.entries(answers)) {
    server.failures.order({ on, times: 'always', failure: { kind: 'otherAnswer', body } });
  }
  dispatch('FETCH_ALL_ENTITY_DONE', {
    entityData: { EquipmentAttribute: { PrimaryKey: 'attribute' } },
    cacheStatus: null,
    childFilterParams: null,
  });
  await device.advance();
  expect(DetailStore.getEntities()).toHaveProperty('EquipmentAttribute');

  const { Content } = await FilterListService.getFilterLayoutAndContent('notes', { P2: 'equipment' });
  expect(Content?.FilterRow.map(({ Row }) => Row[1]?.Value)).toEqual(['first\nsecond', 'third', 'fourth']);
  expect(requests.map(({ line }) => line.replace(/\?.*?(&DrillDown.*)?$/, '$1'))).toEqual([
    'GET /Filter/FilterLayout',
    'POST /EquipmentAttribute/SyncNote',
    'GET /Filter/GetFilterContent&DrillDownStringParam2=attribute',
    'GET /Filter/FilterLayout',
  ]);
});

test('each kind of request for rows has its own parameters, in its own order', async () => {
  const { FilterListService: lists, requests, server } = await setUp();
  server.failures.order({
    on: '/Filter',
    times: 'always',
    failure: { kind: 'otherAnswer', body: { ColumnList: [], FilterRow: [] } },
  });
  const filter = {
    filterGroupId: 'g',
    filterId: 'f',
    entityId: 'e',
    today: 'day',
    codeId: 'c',
    dateRangeCodeV2: 'r',
  };
  const params = { P0: 'a' };
  const [content, p0] = ['GET /Filter/GetFilterContent', 'DrillDownStringParam0=a'];
  const cases: [() => Promise<unknown>, string | RegExp][] = [
    [
      () => lists.getFilterContentRefresh(filter, params),
      `${content}?FilterGroupID=G&FilterID=F&AccountID=&Today=day&EntityID=&PageSize=&PageNumber=&CodeID=c&DateRangeCode=r&${p0}`,
    ],
    [
      () => lists.getFilterContentAsPromise(filter, params, true, { SearchKey: 'k', PageSize: 5 }),
      `${content}?FilterGroupID=G&FilterID=F&AccountID=&EntityID=&PageSize=5&PageNumber=&Today=day&SearchKey=k&${p0}`,
    ],
    [
      () =>
        lists.getFilterContentForOffline({ ...filter, isPaging: true, pageSize: 9, filterParams: params }),
      `${content}ByPage?FilterGroupID=g&FilterID=F&AccountID=&EntityID=e&PageSize=9&PageNumber=&${p0}`,
    ],
    [() => lists.getFilterContentWithParams('g', params), `${content}?FilterGroupID=g&${p0}`],
    [
      () => lists.getFilterLayoutAndContentWithParams('g', params),
      /\?FilterGroupID=g&\w+0=a(&DrillDown\w+=){13}$/,
    ],
    [
      () => lists.getFilterQueryUsed(filter, 'T'),
      'GET /FilterTest/Query?FilterGroupID=G&FilterID=F&Today=day&EntityID=&MainTableID=T',
    ],
  ];
  for (const [read, line] of cases) {
    requests.length = 0;
    await read();
    const sent = requests.find((request) => !request.line.includes('Layout'))?.line;
    expect(sent).toEqual(typeof line === 'string' ? line : expect.stringMatching(line));
  }
});

test('rows to choose from fail with one text, whatever the cause', async () => {
  const { FilterListService } = await setUp();
  const read = FilterListService.getFilterContentAsPromise({ filterGroupId: 'unknown' });
  await expect(read).rejects.toMatchObject({ message: 'error retrieving list', status: 404 });
});

test('a refused synchronisation of notes is tried once and signs nobody out', async () => {
  const { FilterListService, server, requests, actions } = await setUp();
  server.failures.order({ on: 'SyncNote', times: 'always', failure: { kind: 'refused' } });
  await FilterListService.getEquipmentNotes('E');
  expect(requests.map(({ copy }) => Object.fromEntries(copy.headers))).toEqual([
    {
      accept: 'application/json',
      authorization: expect.any(String),
      'content-type': 'application/json; charset=utf-8',
    },
  ]);
  expect(actions).not.toContain('SIGN_OUT_REQUIRED');
});
