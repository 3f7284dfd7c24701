/*
 * Tests what the back office makes of the changes that a device sends: numbers, stock, approvals
 * and refusals. Requests go in through post, and the effects are read from the store or from the
 * list of transactions. A fresh server before each test has a clock that stands still and whose
 * waits end only when approve is called. A test can therefore look at the state before a delayed
 * step, release it and then look again.
 */
import { StatusType } from 'tavrin-common/common/constants/statuses';
import { beforeEach, describe, expect, it } from 'vitest';
import { asBuiltPart, assignment, element, equipment, line, other, product } from '../data/keys';
import { van1, van2 } from '../data/people';
import { DemoTableIDs } from '../data/tables';
import { createServer, type DemoServer } from '../server';
import { ask } from '../testing/ask';

let server: DemoServer;
let approve: () => void;
let now: number;
// The server reads the time through a function, so a test that raises now moves the server's clock
// as well.
beforeEach(() => {
  now = Date.UTC(2030, 4, 6, 12);
  // All waits share this one promise. Once approve has resolved it, later waits end at once too.
  const someLater = new Promise<void>((resolve) => {
    approve = resolve;
  });
  server = createServer({ clock: { now: () => now, wait: () => someLater } });
});

const post = (path: string, body?: unknown) => ask(server, `POST /REST${path}`, {}, body);
/**
 * Reads the store directly, so rights and the form of answers play no part.
 */
const stored = (table: string, key: string) => server.store.table(table).get(key);
interface Row {
  ORREXRequestTableID: string;
  RequestStatus: string;
  TransactionType: number;
  Assignment: string;
}
/**
 * Asks for the transactions of one order, the one that the job of newLine belongs to. The tests
 * rely on the newest coming first.
 */
async function log(status = '0'): Promise<readonly Row[]> {
  const query = `PageNumber=1&PageSize=100&OrderNo=0004000102&SelectedTransactionStatus=${status}`;
  const answer = await ask(server, `GET /REST/Transaction/GetAssignmentTransactionList?${query}`);
  return (answer.body as { TransactionList: Row[] }).TransactionList;
}

/**
 * Number and status are 0, as on a line that the back office has not handled yet.
 */
const newLine = {
  PrimaryKey: line(900),
  ServiceAssignmentID: assignment(2),
  ServiceLineNumber: 0,
  LineType: 10,
  LineStatus: 0,
  ProductNo: 'SEAL-12',
  Qty: 1,
};

describe('back office', () => {
  it.each([
    ['EquipmentMeter', 'Update/Assignment'],
    ['AsBuiltStructureMeters', 'Update'],
  ])('logs a reading of a %s under the job on which it was taken', async (table, path) => {
    // Any existing meter will do, since the job comes from the address and not from the record.
    const [meter] = server.store.table(table).all();
    const before = (await log()).length;
    await post(`/${table}/${path}?ServiceAssignmentID=${assignment(2)}`, {
      ...meter,
      LastMeterReadingValue: 9000,
    });
    const rows = await log();
    expect([rows.length, rows[0]?.Assignment]).toEqual([before + 1, '0004000102-10-1']);
  });

  // The line goes out twice as new and once as a change, still with number 0 each time. It must
  // keep number 1, and the log must hold one entry for the creation and one for the change.
  it('numbers a new line once, however often it is sent', async () => {
    for (let time = 1; time <= 2; time++)
      await post('/ServiceLine/SaveMultiple?Overwrite=true', [
        { TableID: DemoTableIDs.ServiceLine, Value: newLine },
      ]);
    await post('/ServiceLine/Update', { ...newLine, Remark: 'still without its number' });
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 1, LineStatus: 20 });
    expect((await log()).map(({ TransactionType }) => TransactionType).sort()).toEqual([1, 2]);
  });

  // The job gets its new status only after the wait, while the element keeps the status with which
  // it was sent.
  it('plans requested work a minute later, and leaves it to whoever asked for it', async () => {
    const own = {
      PrimaryKey: element(900),
      ServiceAssignmentID: assignment(900),
      Status: StatusType.Assigned,
    };
    await post('/ServiceAssignment/SaveMultiple/WorkRequest', [
      { TableID: DemoTableIDs.ServiceAssignment, Value: { PrimaryKey: assignment(900), InternalStatus: 3 } },
      { TableID: DemoTableIDs.ServiceAssignmentElement, Value: own },
    ]);
    approve();
    // Polls because the work after the wait runs on its own, later than the call of approve.
    await expect.poll(() => stored('ServiceAssignment', assignment(900))?.InternalStatus).toBe(20);
    expect(stored('ServiceAssignmentElement', element(900))?.Status).toBe(StatusType.Assigned);
  });

  // Assignment 900 is not in the store here. The transaction reports the error, and the line is
  // not kept.
  it('never hears of a line whose job has not come', async () => {
    const orphan = { ...newLine, PrimaryKey: line(902), ServiceAssignmentID: assignment(900) };
    const { transaction } = await post('/ServiceLine/Save', orphan);
    const { body } = await ask(server, `GET /REST/Transaction?TransactionID=${transaction}`);
    expect(body).toMatchObject({ Error: expect.stringContaining('belongs to the unknown') });
    expect(stored('ServiceLine', line(902))).toBeUndefined();
  });

  // A quantity of 13 is refused in these tests. The line is stored nevertheless, but without a
  // number, until a correction makes it acceptable.
  it('refuses, hears the correction and then accepts it as come just now', async () => {
    await post('/ServiceLine/Save', { ...newLine, Qty: 13 });
    const [failed] = await log('Failed');
    expect(failed).toMatchObject({ Assignment: '0004000102-10-1', TransactionType: 1 });
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 0 });
    // Nothing has changed in the line, so sending it again fails again and leaves one failed
    // entry.
    await post(`/Transaction/Resend?TransactionID=${failed?.ORREXRequestTableID}`);
    expect(await log('4')).toHaveLength(1);
    now += 60_000;
    // This line is accepted while the other is still refused, and so takes number 1. The corrected
    // line then gets 2.
    await post('/ServiceLine/Save', { ...newLine, PrimaryKey: line(901) });
    now += 60_000;
    const correction = { ServiceLine: { PrimaryKey: line(900), Qty: 12 } };
    await post(
      `/Transaction/AddMaterial/Correction?ORREXRequestTableID=${failed?.ORREXRequestTableID}`,
      correction,
    );
    expect(await log('4')).toHaveLength(0);
    // The correction goes on under the id of the refused request instead of opening a new one.
    expect((await log())[0]?.ORREXRequestTableID).toBe(failed?.ORREXRequestTableID);
    expect([(await log('Resent')).length, (await log('Corrected')).length]).toEqual([1, 1]);
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 2, Qty: 12 });
  });

  // Repeats must not count twice: 4 received and 5 reported make 9, where a second booking would
  // give 14.
  it('hears of removals once, and of what belongs to no assignment', async () => {
    const removal = `/ServiceLine/Update/Remove?ServiceLineID=${line(305)}`;
    for (let time = 1; time <= 2; time++) await post(removal);
    const received = { PrimaryKey: other(923), ReceivedQty: 4, ReportQuantity: 5, InternalStatus: 10 };
    for (let time = 1; time <= 2; time++) await post('/PurchaseOrderLine/Update', received);
    expect(stored('PurchaseOrderLine', other(923))).toMatchObject({ ReceivedQty: 9, RemainingQty: 1 });
    const answer = await ask(server, 'GET /REST/Transaction/GetAssignmentTransactionList');
    const { TransactionList } = answer.body as { TransactionList: Row[] };
    const latest = TransactionList.slice(0, 2).map(({ TransactionType }) => TransactionType);
    // Without a comparer, sort compares as text, which puts 22 before 6.
    expect(latest.sort()).toEqual([22, 6]);
  });

  // Two removals leave the part in place and one request in the log. Resending that request
  // deletes the part; cancelling it keeps the part, and only a new removal deletes it.
  it.each(['Resend', 'Cancel'])(
    'keeps a part that it refuses to delete, however often it hears of that, until it is asked again: %s',
    async (way) => {
      const key = line(303);
      const remove = () => post(`/ServiceLine/Update/Remove?ServiceLineID=${key}`);
      const requests = () => server.store.table('ORREXRequestTable').where({ Key: key });
      for (let time = 1; time <= 2; time++) await remove();
      expect([stored('ServiceLine', key)?.ProductNo, requests().length]).toEqual(['BEARING-9', 1]);
      await post(`/Transaction/${way}?TransactionID=${requests()[0]?.PrimaryKey}`);
      if (way === 'Cancel') {
        expect(stored('ServiceLine', key)).toBeDefined();
        await remove();
      }
      expect(stored('ServiceLine', key)).toBeUndefined();
    },
  );

  // Cancelling restores each field that still holds what the refused request put there. Quantity 5
  // was set afterwards and stays, while the used quantity, even as corrected to 8, and the remark
  // go back.
  it('takes a refused change back when that is given up, but nothing that the office has changed since', async () => {
    const PrimaryKey = line(305);
    // Saving makes a new record, so this one keeps the old values.
    const before = stored('ServiceLine', PrimaryKey);
    await post('/ServiceLine/Update', { PrimaryKey, Qty: 13, UsedQty: 7, Remark: 'All of them' });
    const [request] = server.store.table('ORREXRequestTable').where({ Key: PrimaryKey });
    const correction = { ServiceLine: { PrimaryKey, UsedQty: 8 } };
    await post(`/Transaction/Any/Correction?ORREXRequestTableID=${request?.PrimaryKey}`, correction);
    // Goes past the back office on purpose, as a change made by the office itself.
    server.store.table('ServiceLine').save({ PrimaryKey, Qty: 5 });
    await post(`/Transaction/Cancel?TransactionID=${request?.PrimaryKey}`);
    expect(stored('ServiceLine', PrimaryKey)).toEqual({ ...before, Qty: 5 });
  });

  it.each([
    ['PurchaseOrderLine', other(923)],
    ['DistributionOrderLine', other(932)],
  ])('forgets the refused receipt of a %s when its request is cancelled', async (table, key) => {
    // The spread turns a missing record into an empty one, so that taking the field out of it
    // cannot throw.
    const { ReceivedQty } = { ...stored(table, key) };
    await post(`/${table}/Update`, { PrimaryKey: key, ReportQuantity: 13, InternalStatus: 10 });
    expect(stored(table, key)).toMatchObject({ ReportQuantity: 13 });
    // Here the request is found by the key of the record, not by its own id.
    await post(`/Transaction/Cancel?PrimaryKey=${key}`);
    expect(stored(table, key)).toMatchObject({ ReceivedQty, ReportQuantity: null, InternalStatus: 0 });
  });

  // Product 1 starts with 4 in the van, and 3 received make 7. Using 2 leaves 5, the refused 13
  // changes nothing, and using 1 leaves 6, because a positive quantity replaces the one reported
  // before. Minus 1 gives one back, which makes 7 again.
  it('books received goods into the van, and used material out of it', async () => {
    const inVan = () =>
      server.store
        .table('ProductWarehouse')
        .where({ WarehouseID: van1 })
        .filter(({ ProductID }) => [product(1), product(2)].includes(String(ProductID)))
        .map(({ StockQuantity }) => StockQuantity);
    const use = (UsedQty: number) => post('/ServiceLine/Update', { PrimaryKey: line(301), UsedQty });
    await post('/PurchaseOrderLine/Update', {
      PrimaryKey: other(921),
      ReportQuantity: 3,
      InternalStatus: 10,
    });
    await post('/DistributionOrderLine/Update', { PrimaryKey: other(931), ReportQuantity: 5 });
    // The receipt came with status 10; once it is booked, the status is 0 again.
    expect([inVan(), stored('PurchaseOrderLine', other(921))?.InternalStatus]).toEqual([[7, 5], 0]);
    await use(2);
    await use(13); // refused
    await use(1);
    expect(inVan()).toEqual([6, 5]);
    await use(-1); // goes back
    expect(inVan()).toEqual([7, 5]);
  });

  // A row with a serial number stands for one single part, so the 2 received go into a row of
  // their own and the first stays at 1.
  it('puts received parts beside the one that has a number', async () => {
    const stocks = server.store.table('ProductWarehouse');
    stocks.save({ PrimaryKey: other(403), SerialNumber: 'BB-90011' });
    await post('/PurchaseOrderLine/Update', { PrimaryKey: other(922), ReportQuantity: 2 });
    const stock = stocks.where({ ProductID: product(3), WarehouseID: van1 });
    expect(stock.map(({ SerialNumber, StockQuantity }) => [SerialNumber ?? '', StockQuantity])).toEqual([
      ['BB-90011', 1],
      ['', 2],
    ]);
  });

  // The remark alone must not move any stock, so the two changes together put back exactly 1.
  it('puts what a closed line gives back into the van, and nothing more', async () => {
    const { ProductID, WarehouseID } = { ...stored('ServiceLine', line(304)) };
    const inVan = () =>
      Number(server.store.table('ProductWarehouse').where({ ProductID, WarehouseID })[0]?.StockQuantity);
    const before = inVan();
    for (const change of [{ Remark: 'Old oil taken along' }, { UsedQty: -1 }])
      await post('/ServiceLine/Update', { PrimaryKey: line(304), ...change });
    expect(inVan() - before).toBe(1);
  });

  it.each([
    ['used since the start', 301, [2, 13], 0],
    ['used before it, and given back in part', 304, [-1], 1.5],
    ['of which nothing was used', 301, [], 0],
  ])('puts a part back into the van when its line is deleted: one %s', async (_, n, uses, missing) => {
    const { ProductID, WarehouseID } = { ...stored('ServiceLine', line(n)) };
    const inVan = () =>
      Number(server.store.table('ProductWarehouse').where({ ProductID, WarehouseID })[0]?.StockQuantity);
    const before = inVan();
    for (const UsedQty of uses) await post('/ServiceLine/Update', { PrimaryKey: line(n), UsedQty });
    // Deletes twice, since a repeated removal must not put the part back a second time.
    for (let time = 1; time <= 2; time++) await post(`/ServiceLine/Update/Remove?ServiceLineID=${line(n)}`);
    expect([stored('ServiceLine', line(n)), inVan() - before]).toEqual([undefined, missing]);
  });

  // Type 11 marks a line that is bought. Its status is 60 while the order is open and the van
  // still holds 4; after the wait the 2 ordered make 6.
  it('orders a part that is bought, and puts it into the van a minute later', async () => {
    const inVan = () =>
      server.store.table('ProductWarehouse').where({ ProductID: product(1), WarehouseID: van1 })[0]
        ?.StockQuantity;
    const bought = { ...newLine, LineType: 11, ProductID: product(1), WarehouseID: van1, Qty: 2 };
    await post('/ServiceLine/Save', bought);
    expect([stored('ServiceLine', line(900)), inVan()]).toMatchObject([{ LineStatus: 60 }, 4]);
    approve();
    await expect.poll(inVan).toBe(6);
    expect(stored('ServiceLine', line(900))).toMatchObject({ LineStatus: 20, IssueMethod: 0 });
  });

  // The wait is not released here, so the purchase is still open when the line is removed.
  it('lets go of a part that is still being bought', async () => {
    await post('/ServiceLine/Save', { ...newLine, LineType: 11 });
    await post(`/ServiceLine/Update/Remove?ServiceLineID=${line(900)}`);
    expect(stored('ServiceLine', line(900))).toBeUndefined();
  });

  // What is bought and used must cancel out in each van: 4 + 2 - 2 stays 4 in the first, and 0 + 2
  // - 2 stays 0 in the second, which has none to lend.
  it.each([
    ['as it was ordered', [{ UsedQty: 2 }]],
    ['before anybody has told that it came', [{}, { UsedQty: 2 }]],
  ])('takes no other part for one that is bought and used %s', async (_, saves) => {
    const inVans = () =>
      [van1, van2].map(
        (WarehouseID) =>
          server.store.table('ProductWarehouse').where({ ProductID: product(1), WarehouseID })[0]
            ?.StockQuantity ?? 0,
      );
    for (const [n, WarehouseID] of [van1, van2].entries())
      for (const [time, save] of saves.entries()) {
        const bought = { ...newLine, LineType: 11, ProductID: product(1), WarehouseID, Qty: 2 };
        const PrimaryKey = line(900 + n);
        // The first save creates the line, and a second one reports the use while the purchase is
        // still waiting.
        if (time) await post('/ServiceLine/Update', { PrimaryKey, ...save });
        else await post('/ServiceLine/Save', { ...bought, PrimaryKey, ...save });
      }
    approve();
    // Polling would prove nothing, as these amounts can already be right before the goods arrive.
    // This lets the released work finish first.
    await new Promise(setImmediate);
    expect(inVans()).toEqual([4, 0]);
  });

  // The failure is matched by a part of the address and strikes in the back office, not in the
  // connection. The change is therefore stored, and the agenda shows the text beside it.
  it('says what a test wants to hear, and the agenda knows it', async () => {
    server.failures.order({
      on: 'UpdateMultiple/Status',
      failure: { kind: 'backOfficeFailed', text: 'Order is locked' },
    });
    await post('/ServiceAssignment/UpdateMultiple/Status', [
      { TableID: DemoTableIDs.ServiceAssignment, Value: { PrimaryKey: assignment(2) } },
      { TableID: DemoTableIDs.ServiceAssignmentElement, Value: { PrimaryKey: element(2), Status: '141' } },
    ]);
    const agenda = await ask(
      server,
      'GET /REST/Filter/GetFilterContent?FilterGroupID=F17E0000-0000-4000-8000-000000000001',
    );
    expect(agenda.text).toContain('Order is locked');
    // The status was sent as a text; the table turns it into a number.
    expect(stored('ServiceAssignmentElement', element(2))).toMatchObject({ Status: 141 });
  });

  it('tells of cancelled and of new work until the technician has taken note', async () => {
    // The query starts with the assignment, and further parameters can follow it. The calls below
    // take note of a whole job, of a new version and of a single element.
    const note = (query: string) => post(`/Transaction/Cancel?ServiceAssignmentID=${query}`);
    await note(assignment(11));
    await note(`${assignment(12)}&ServiceAssignmentElementID=${element(12)}&NewVersion=true`);
    await note(`${assignment(3)}&ServiceAssignmentElementID=${element(104)}`);
    const agenda = '/Filter/GetFilterContent?FilterGroupID=F17E0000-0000-4000-8000-000000000001';
    expect((await ask(server, `GET /REST${agenda}`)).text).not.toContain('0004000110');
    expect(stored('ServiceAssignmentElement', element(12))).toMatchObject({ NewVersion: 0, Status: 140 });
    const unreported = `/ServiceAssignmentElementValue/GetUnreported?ServiceAssignmentID=${assignment(3)}`;
    expect((await ask(server, `GET /REST${unreported}`)).body).toHaveLength(4);
  });

  // The report gets its suffix at once, but keeps status 20 until the wait is over.
  it('approves time some while later', async () => {
    const report = {
      PrimaryKey: line(901),
      ServiceAssignmentID: assignment(2),
      Status: 20,
      LaborRunTimeHrs: 1,
    };
    await post('/ServiceAssignmentReportedTime/Save', report);
    expect(stored('ServiceAssignmentReportedTime', line(901))).toMatchObject({ Status: 20, TimeSuffix: 1 });
    approve();
    await expect.poll(() => stored('ServiceAssignmentReportedTime', line(901))?.Status).toBe(90);
  });

  // Removal and installation are two records on two positions. Both positions are pending and
  // disabled until approval, which then empties the first and gives the second its serial number.
  it('takes a component out and puts one in', async () => {
    const change = { PrimaryKey: other(990), ServiceAssignmentID: assignment(9), Status: 80 };
    const position = (n: number) => stored('AsBuiltStructure', asBuiltPart(n));
    await post('/AsBuiltRemoveInstall/Save', { ...change, RemovalAsBuiltStructureID: asBuiltPart(1) });
    await post('/AsBuiltRemoveInstall/Save', {
      ...change,
      PrimaryKey: other(991),
      InstallAsBuiltStructureID: asBuiltPart(2),
    });
    expect(position(1)).toMatchObject({ HasPending: true, Enabled: false, TransactionCode: 2 });
    expect(position(2)).toMatchObject({ HasPending: true, Enabled: false, TransactionCode: 3 });
    approve();
    await expect.poll(() => position(1)).toMatchObject({ Enabled: true, ComponentSerialNumber: '' });
    expect(position(2)).toMatchObject({ HasPending: false, ComponentSerialNumber: 'TR-0102' });
    expect(stored('Equipment', equipment(20))).toMatchObject({ SerialNumber: 'HO-0501', Status: 80 });
  });

  // The records of the template go back unchanged, so the order number can only come from the
  // server.
  it('gives a new work order its numbers', async () => {
    const template = await ask(server, 'GET /REST/ServiceAssignment/CreateMultiple/WorkOrder');
    const records = template.body as { TableID: string; Value: Record<string, unknown> }[];
    await post('/ServiceAssignment/SaveMultiple/WorkOrder?Overwrite=true', records);
    const [order] = records.filter(({ TableID }) => TableID === DemoTableIDs.ServiceOrderHead);
    expect(stored('ServiceOrderHead', String(order?.Value.PrimaryKey))).toMatchObject({
      OrderNumber: '0004000113',
    });
  });
});
