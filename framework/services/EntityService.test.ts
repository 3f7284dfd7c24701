import { expect, test } from 'vitest';
import { HOUR_MS, startWork } from './testing/work';

async function setUp() {
  const work = await startWork();
  const { EntityService } = await import('./EntityService');
  const first = (table: string, column = 'PrimaryKey') =>
    String(work.server.store.table(table).all()[0]?.[column]);
  return { ...work, EntityService, first };
}

test('lists of a record are asked for by its id, and the server knows them', async () => {
  const { EntityService: entities, first, requests, user } = await setUp();
  const { ServiceAssignmentService } = await import('./ServiceAssignmentService');
  const [account, order] = [
    first('Contact', 'AccountID'),
    first('ServiceOrderHeadAddress', 'ServiceOrderHeadID'),
  ];
  const some = expect.arrayContaining([expect.anything()]);
  const cases: [read: () => Promise<unknown>, address: string, answer: unknown][] = [
    [
      () => entities.fetchAccountContactList(account),
      `/Account/GetAccountContactList?AccountID=${account}`,
      { accountId: account, data: some },
    ],
    [() => entities.getAccountBusinessAreaList('a'), '/Account/GetAccountBusinessAreaList?AccountID=a', []],
    [() => entities.fetchAccountActivityList('a'), '/Account/GetActivityList?AccountID=a', []],
    [() => entities.fetchAccountAddressList('a'), '/AccountAddress/GetMain?AccountID=a', []],
    [
      () => entities.fetchAccountAddressList('a', true),
      '/relAccountAddressGeneralObject/GetAccountAddressListGeneralObject?GeneralObjectID=a',
      [],
    ],
    [() => entities.getNoteBook('Equipment', 'e'), '/Equipment/GetEquipmentNotebookList?EquipmentID=e', []],
    [
      () => entities.getEntitySubscription('a', user),
      `/EntitySubscription/GetFollowedEntity?EntityPrimaryKey=a&CRMUserID=${user}`,
      {},
    ],
    [
      () => ServiceAssignmentService.getServiceOrderHeadAddressList(order),
      `/ServiceOrderHead/GetServiceOrderHeadAddressList?ServiceOrderHeadID=${order}`,
      some,
    ],
  ];
  for (const [read, address, answer] of cases) {
    expect([await read(), requests.at(-1)?.line]).toEqual([answer, `GET ${address}`]);
  }
});

test('the token of a removal travels in a header, and is neither in its address nor stored with it', async () => {
  const { EntityService, device, first, requests, server, zelk } = await setUp();
  const id = first('ServiceLine');
  device.setConnection('none');
  await EntityService.removeById('ServiceLine', id.toLowerCase(), 'the-token');
  const stored = await zelk.queue.getEvents(id);
  expect(stored).toHaveLength(1);
  expect(JSON.stringify(stored)).not.toContain('the-token');

  device.setConnection('wifi');
  await device.advance(HOUR_MS);
  const withToken = requests.filter(({ copy }) => copy.headers.get('AccessToken') === 'the-token');
  expect(withToken.map(({ line }) => line)).toEqual([`DELETE /ServiceLine/RemoveByID?ServiceLineID=${id}`]);
  expect(server.store.table('ServiceLine').get(id)).toBeUndefined();
});

test('the removal of notes follows their saves, and takes the place of no other change of the assignment', async () => {
  const { EntityService, device, first, server } = await setUp();
  const { NotebookService } = await import('./NotebookService');
  const assignment = first('ServiceAssignment');
  const notes = { PrimaryKey: 'N1', ServiceAssignmentID: assignment, TextData: 'AA==' };
  device.setConnection('none');
  const change = { PrimaryKey: assignment, Description: 'Changed' };
  await EntityService.updateToQM('ServiceAssignment', change, { queueId: assignment });
  await NotebookService.save(notes);
  await NotebookService.remove('N1', assignment);
  device.setConnection('wifi');
  await device.advance(HOUR_MS);
  expect(server.store.table('ServiceRepairNotebook').get('N1')).toBeUndefined();
  expect(server.store.table('ServiceAssignment').get(assignment)).toMatchObject(change);
});
