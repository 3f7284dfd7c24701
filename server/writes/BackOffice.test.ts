import { beforeEach, describe, expect, it } from 'vitest';
import { assignment, element, line } from '../data/keys';
import { DemoTableIDs } from '../data/tables';
import { createServer, type DemoServer } from '../server';
import { ask } from '../testing/ask';

let server: DemoServer;
let approve: () => void;
beforeEach(() => {
  const someLater = new Promise<void>((resolve) => {
    approve = resolve;
  });
  server = createServer({ clock: { now: () => Date.UTC(2030, 4, 6, 12), wait: () => someLater } });
});

const post = (path: string, body?: unknown) => ask(server, `POST /REST${path}`, {}, body);
const stored = (table: string, key: string) => server.store.table(table).get(key);
interface Row {
  ORREXRequestTableID: string;
  RequestStatus: string;
  TransactionType: number;
  Assignment: string;
}
async function log(status = '0'): Promise<readonly Row[]> {
  const query = `PageNumber=1&PageSize=100&OrderNo=0004000102&SelectedTransactionStatus=${status}`;
  const answer = await ask(server, `GET /REST/Transaction/GetAssignmentTransactionList?${query}`);
  return (answer.body as { TransactionList: Row[] }).TransactionList;
}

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
  it('numbers a new line once, however often it is sent', async () => {
    for (let time = 1; time <= 2; time++)
      await post('/ServiceLine/SaveMultiple?Overwrite=true', [
        { TableID: DemoTableIDs.ServiceLine, Value: newLine },
      ]);
    await post('/ServiceLine/Update', { ...newLine, Remark: 'still without its number' });
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 1, LineStatus: 20 });
    expect((await log()).map(({ TransactionType }) => TransactionType).sort()).toEqual([1, 12, 2]);
  });

  it('refuses, hears the correction and then accepts', async () => {
    await post('/ServiceLine/Save', { ...newLine, Qty: 13 });
    const [failed] = await log('Failed');
    expect(failed).toMatchObject({ Assignment: '0004000102-10-1', TransactionType: 1 });
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 0 });
    await post(`/Transaction/Resend?TransactionID=${failed?.ORREXRequestTableID}`);
    expect(await log('4')).toHaveLength(1);
    const correction = { ServiceLine: { PrimaryKey: line(900), Qty: 12 } };
    await post(
      `/Transaction/AddMaterial/Correction?ORREXRequestTableID=${failed?.ORREXRequestTableID}`,
      correction,
    );
    expect(await log('4')).toHaveLength(0);
    expect(stored('ServiceLine', line(900))).toMatchObject({ ServiceLineNumber: 1, Qty: 12 });
  });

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
    expect(stored('ServiceAssignmentElement', element(2))).toMatchObject({ Status: 141 });
  });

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
