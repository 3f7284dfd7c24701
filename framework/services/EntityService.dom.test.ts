import { expect, test } from 'vitest';
import { startWork } from './testing/work';

test('records are kept with their sub-tables, as the form in the base data names them', async () => {
  const { device, server, requests } = await startWork();
  const { database } = await import('../core/database/database');
  const { TableIDs } = await import('../common/constants');
  const { EntityService } = await import('./EntityService');
  const [form] = server.store.table('Dialog').where({ MainTableID: TableIDs.ServiceLine });
  const [line] = server.store.table('ServiceLine').all();
  const id = String(line?.PrimaryKey);
  await database().batch([
    { sql: 'CREATE TABLE NewBasedata_Dialog(PrimaryKey, MainTableID, Version, XML)' },
    {
      sql: 'INSERT INTO NewBasedata_Dialog VALUES(?, ?, ?, ?)',
      lists: [[form?.PrimaryKey, form?.MainTableID, 1, form?.XML].map(String)],
    },
  ]);
  const [answers] = await EntityService.getListEntityDetails(TableIDs.ServiceLine, [id]);
  expect(requests.map(({ line }) => line.replace(/\?.*/, ''))).toEqual([
    'GET /Dialog/GetAllSubtableContent',
    'GET /ServiceLine/Get',
  ]);
  expect(answers?.length).toBeGreaterThan(2);
  expect(answers?.[0]).toMatchObject({ PrimaryKey: id });

  device.setConnection('none');
  expect(await EntityService.get('ServiceLine', id)).toMatchObject({ PrimaryKey: id });
  await device.advance(600_000);
  expect(
    await EntityService.getListEntityDetails(TableIDs.ServiceLine, [id]),
    'kept for longer is not read ahead',
  ).toEqual([]);
});
