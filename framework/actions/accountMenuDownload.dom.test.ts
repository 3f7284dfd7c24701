import { account, filterGroup } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { TableIDs } from '../common/constants';
import { base64 } from '../core/codec/base64';
import { newDevice } from './testing/newDevice';

test("an account menu's list is downloaded for the account, with the records of its rows", async () => {
  const { device, server, during, start } = await newDevice();
  const { signIn, loadBaseData } = await start();
  await signIn();
  await loadBaseData();
  const { BaseDataDbService } = await import('../services/basedata/BaseDataDbService');
  const { EntityService } = await import('../services/EntityService');
  const { AccountMenuQueueManager } = await import('../batchdl/menus/AccountMenuQueueManager');
  const list = `<filter id="${filterGroup(14).toLowerCase()}" maintableid="${TableIDs.Contact}"/>`;
  const menu = `<accountmenu><items><item type="filter" name="Contacts">${list}</item><item type="link"/></items></accountmenu>`;
  vi.spyOn(BaseDataDbService, 'fetchNavigationTableFromDb').mockResolvedValue(base64.encode(menu));
  // The demo's lists know their account by a parameter.
  device.fetch = (request) =>
    server.fetch(new Request(request.url.replace('&AccountID=', '&DrillDownStringParam1='), request));

  expect(await during(AccountMenuQueueManager.startProcessSequence([account(1)]), 50)).toBe(true);
  device.setConnection('none');
  const contacts = server.store.table('Contact').where({ AccountID: account(1) });
  expect(contacts).not.toEqual([]);
  for (const { PrimaryKey } of contacts)
    expect(await during(EntityService.get('Contact', PrimaryKey))).toMatchObject({ PrimaryKey });
});
