/*
 * Plays through the requests of a client's first start against one server: sign-in, settings,
 * templates, base data, then the lists and details of a technician's day. `read` fetches a path
 * and insists on status 200; `listOf` builds on it and joins a list's layout with its content, so
 * that tests can name columns. Expected values come partly from the key helpers of the demo data,
 * so a change to that data can change the results here.
 */
import { base64 } from 'tavrin-common/core/codec/base64';
import { beforeAll, describe, expect, it } from 'vitest';
import { assignment, element, equipment } from './data/keys';
import { mara } from './data/people';
import { DemoTableIDs } from './data/tables';
import { createServer, type DemoServer } from './server';
import { ask } from './testing/ask';

/**
 * `Date.UTC` counts months from zero, so 4 is May.
 */
const noon = Date.UTC(2030, 4, 6, 12);
/**
 * Time stands still: `now` gives the same moment at each call, and `wait` resolves at once, so a
 * delay that goes through this clock costs the tests no time.
 */
const clock = { now: () => noon, wait: async () => undefined };
/**
 * One server serves all the tests below, so whatever a request changes is still there for the next
 * test.
 */
let server: DemoServer;
beforeAll(() => {
  server = createServer({ clock });
});

async function read(path: string): Promise<unknown> {
  const answer = await ask(server, `GET /REST${path}`);
  // The path is compared along with the status so that a failed check names the request: `[path,
  // 404]` against `[path, 200]`.
  expect([path, answer.status]).toEqual([path, 200]);
  return answer.body;
}
interface Menu {
  '@attributes': { type: string };
  filter: { '@attributes': { id: string } };
}
interface Layout {
  ColumnList: { ColumnName: string }[];
}
/**
 * The cells of a row carry no column names; only their position ties them to the `ColumnList` of
 * the layout.
 */
interface Content {
  FilterRow: { PrimaryKey: string; Row: { Value: unknown }[] }[];
}

/**
 * Asks for the layout first, then for the rows, and pairs them by index: the third cell is stored
 * under the third `ColumnName`. A row with fewer cells gives `undefined` for the rest. The same id
 * serves as group and as filter, and `parameters` has to begin with `&` because it is appended to
 * the address.
 */
async function listOf(id: string, parameters = ''): Promise<Record<string, unknown>[]> {
  const { ColumnList } = (await read(`/Filter/FilterLayout?FilterGroupID=${id}`)) as Layout;
  const content = await read(`/Filter/GetFilterContent?FilterGroupID=${id}&FilterID=${id}${parameters}`);
  return (content as Content).FilterRow.map(({ Row }) =>
    Object.fromEntries(ColumnList.map(({ ColumnName }, index) => [ColumnName, Row[index]?.Value])),
  );
}

describe('the first run, in its order', () => {
  it('answers what the app asks before it shows anything', async () => {
    // `read` sends only GET requests, so the sign-in goes through `ask` directly; its status is
    // not compared here.
    await ask(server, 'POST /REST/CRMUser/CreateUserContextFromLoginName?LoginName=mlind');
    expect(await read('/Application/IsOnPrem')).toBe(false);
    const texts = (await read('/StringTable/GetList?LanguageID=1&Application=9')) as unknown[];
    expect(texts).toContainEqual({ KeyValue: 'Button_Ok', Description: 'OK' });
    const menu = (await read('/Navigation/StartMenu?FormFactor=2&Translate=true')) as Menu[];
    expect(menu.map((entry) => entry['@attributes'].type)).toContain('calendarfilter');
    for (const path of [
      '/Feature/GetFeatureList',
      '/CRMUser/EntityPermissionsForUser',
      '/Opportunity/GetNumberSettings',
    ])
      await read(path);
    const { FileData } = (await read('/Navigation/BaseDataSettings')) as { FileData: string };
    // `FileData` is base64 text, so the setting can only be found after decoding.
    expect(base64.decode(FileData)).toContain('<pollinginterval>20</pollinginterval>');
  });

  it('gives reference data and templates, one after another', async () => {
    // Each request waits for the one before. For these paths the status check in `read` is the
    // whole test; the eight line types expand to one path each.
    for (const path of [
      '/ServiceAssignment/GetStatusList',
      '/ServiceAssignment/StatusFlow',
      '/ServiceAssignment/RevertStatusFlow',
      '/CRMUser/TechniciansInOwnOrgAndChildUnit',
      '/ServiceAssignment/LatestOrderNumber',
      '/OfflineRequest/Settings',
      '/ServiceAssignment/CreateMultiple',
      '/ServiceAssignment/CreateMultiple/WorkOrder',
      '/ServiceAssignment/CreateMultiple/WorkRequest',
      '/ServiceLine/Create',
      ...[1, 10, 11, 12, 13, 2, 3, 4].map((type) => `/ServiceLine/CreateMultiple?LineType=${type}`),
      '/ServiceAssignmentDocument/Create',
      '/ServiceRepairNotebook/Create',
      '/Opportunity/Create',
      '/ServiceAssignmentReportedTime/Create',
      '/ServiceMiscCostLine/Create',
      '/DBRegistry/GetAll',
    ])
      await read(path);
    const [head, elements] = (await read('/ServiceAssignment/CreateMultiple/WorkOrder')) as {
      Value: Record<string, unknown>;
    }[];
    // The templates come as a linked pair: the second record already names the key of the first,
    // and both must stem from the same answer for the keys to agree.
    expect(elements?.Value.ServiceAssignmentID).toBe(head?.Value.PrimaryKey);
  });

  it('sends every table of the base data', async () => {
    const first = (await read('/OfflineRequest/AllBaseDataTable?ApplicationType=VOKL')) as {
      TableID: string;
    }[];
    const deferred = (await read('/OfflineRequest/DeferredTableID?ApplicationType=VOKL')) as Record<
      string,
      string
    >;
    expect(Object.keys(deferred)).toContain('Product');
    // The two answers differ in shape: the first is a list whose entries hold a `TableID`, the
    // second maps table names to ids. Hence the keys are searched for `Product` and the values are
    // requested.
    for (const id of [...first.map(({ TableID }) => TableID), ...Object.values(deferred)])
      await read(`/OfflineRequest/TableData?TableID=${id}`);
  });

  it('shows the technician a day with everything that the cards need', async () => {
    const rows = await listOf('F17E0000-0000-4000-8000-000000000001');
    // Order number and assignment number are joined into one text per row. `toEqual` compares the
    // order too, so `0004000102-20` has to come before `0004000102-10`.
    expect(
      rows.map(
        (row) => `${row['ServiceOrderHead.OrderNumber']}-${row['ServiceAssignment.ServiceAssignmentNumber']}`,
      ),
    ).toEqual([
      '0004000105-10',
      '0004000106-10',
      '0004000112-10',
      '0004000102-20',
      '0004000102-10',
      '0004000103-10',
      '0004000104-10',
      '0004000104-20',
      '0004000110-10',
      '0004000111-10',
      '0004000107-10',
      '0004000108-10',
      '0004000109-10',
      '0004000101-10',
      '0004000101-20',
    ]);
    // Index 5 is the sixth row above, `0004000103-10`, which belongs to `assignment(3)`. A change
    // to the sorting moves it and breaks this check as well.
    expect(rows[5]).toMatchObject({
      'Account.Name1': 'Northgate Dairy',
      'Contact.Phone': '+1 555 0111',
      'Product.ProductNo': 'PUMP-70',
      'ServiceAssignment.ServiceAssignmentID': assignment(3),
      'ServiceAssignmentElement.Status': 145,
      'ORREXResponseTable.ResponseErrorMessage': 'The van was being counted. Save this once more.',
    });
  });

  // The number completes the id of the list, so `02` asks for the one ending in `000000000002`;
  // the second value is the expected count of rows.
  it.each([
    ['02', 4],
    ['03', 4],
    ['04', 2],
    ['05', 2],
    ['06', 5],
    ['08', 5],
    ['09', 2],
    ['10', 1],
    ['11', 2],
  ])('list %s of the third assignment has %i rows', async (number, count) => {
    // The assignment's key is sent in lower case, so the list has to find its parent whatever the
    // case of the letters.
    const parent = `&DrillDownStringParam0=${assignment(3).toLowerCase()}&DrillDownStringParam2=${equipment(1)}`;
    expect(await listOf(`F17E0000-0000-4000-8000-0000000000${number}`, parent)).toHaveLength(count);
  });

  // Each entry is a path and the part of its answer that matters; the path is also the name of the
  // test.
  it.each([
    [
      `/CRMUserImage/GetCRMUserImage?CRMUserID=${mara.toLowerCase()}`,
      { PrimaryKey: mara, ImageData: expect.stringMatching(/^\/9j/) },
    ],
    [
      '/EquipmentServiceHistory/MainServiceErrorReport?ReferenceOrderNumber=0003900077&ReferenceOrderLine=10',
      { Technician: { Value: 'Jonas Berg' } },
    ],
    [
      '/Material/SearchByWarehouse?SearchText=nitrile+seal&WarehouseID=BA5E0000-0000-4000-8000-000000000001',
      { Total: 1, ItemList: [{ Product_ProductNo: 'SEAL-12', ProductWarehouse_StockQuantity: 4 }] },
    ],
    [
      `/AsBuiltStructure/Get?EquipmentID=${equipment(2)}`,
      [{ ComponentSerialNumber: 'HO-0501' }, { ComponentSerialNumber: '' }, { Enabled: false }],
    ],
    [
      `/ServiceAssignmentElementValue/GetSafetyTasks?ServiceAssignmentID=${assignment(2)}`,
      [{ ServiceCheckListResult: { ResultIdentity: 'VOLT' } }, { InspectionSkill: 'Electrical safety' }],
    ],
    [
      `/K8DeallocationHistory?CRMUserID=C0FFEE00-0000-4000-8000-000000001007&Page=0&ItemsPerPage=10`,
      [{ OrderNumber: '0004000090' }],
    ],
    [
      `/Transaction/ServiceAssignment/PendingLines?ServiceAssignmentID=${assignment(4)}`,
      [{ IssueMethod: 0 }],
    ],
    [
      `/SafetyCheck/GetNotebookLog?ServiceAssignmentID=${assignment(3)}&ServiceAssignmentTimeID=0DDB0000-0000-4000-8000-000000002003`,
      { Block: 'All of the safety check is in order.' },
    ],
  ])('%s', async (path, answer) => {
    // `toMatchObject` ignores further fields of an object but not further entries of a list: `[{
    // IssueMethod: 0 }]` demands exactly one line.
    expect(await read(path)).toMatchObject(answer);
  });

  it('lists goods of three kinds, each row with its table', async () => {
    const rows = await listOf('F17E0000-0000-4000-8000-000000000017');
    expect(rows.map((row) => `${row['OrderLine.OrderNumber']} ${row['OrderLine.ProductNo']}`)).toContain(
      'Transfer 8001 FILTER-3',
    );
    const { PurchaseOrderLine, DistributionOrderLine, PackageLine } = DemoTableIDs;
    // Sets leave order and repetition aside: each of the three tables must occur at least once,
    // and no other may.
    expect(new Set(rows.map(({ MainTableID }) => MainTableID))).toEqual(
      new Set([PurchaseOrderLine, DistributionOrderLine, PackageLine]),
    );
  });

  it('opens an assignment by its element', async () => {
    // The address names two records, the assignment as the main one and its element as the
    // sub-record; the expected field is looked for in the one answer to both.
    const parent = `MainTableID=${DemoTableIDs.ServiceAssignment}&MainTablePrimaryKey=${assignment(3)}`;
    const part = `SubTableID=${DemoTableIDs.ServiceAssignmentElement}&SubTablePrimaryKey=${element(103)}`;
    expect(await read(`/Dialog/GetSubtableContent?${parent}&${part}`)).toMatchObject({
      InspectionIdentity: 'Yearly check',
    });
  });
});
