/*
 * Tests the switches from the command line or a request through to what clients see of them. Each
 * test makes its own server, so switches do not carry over. Most expectations read the answers of
 * the server; those on refused changes also look into the store and the transactions.
 */
import { base64 } from 'tavrin-common/core/codec/base64';
import { describe, expect, it } from 'vitest';
import { assignment, filterGroup, line } from '../data/keys';
import { DemoTableIDs } from '../data/tables';
import { serverOfEnvironment } from '../main';
import { createServer, type DemoServer } from '../server';
import { ask } from '../testing/ask';

const read = async (server: DemoServer, path: string) => (await ask(server, `GET /REST${path}`)).body;
const listOfJob = (list: number) =>
  `/Filter/GetFilterContent?FilterGroupID=${filterGroup(list)}&DrillDownStringParam0=${assignment(3)}`;

// Covers the three variables at once, with one feature and one table that are not named and so
// must keep their usual state.
it('switches what the command line names, and nothing else', async () => {
  const server = serverOfEnvironment({
    DEMO_FEATURES: 'AllowZeroReporting -EnhancedItemSearch',
    DEMO_SETTINGS: 'syncPointsStatus=189,190 AllowParallelOperation=2',
    DEMO_RIGHTS: 'ServiceLine=read,create Account=',
  });
  expect(await read(server, '/Feature/GetFeatureList')).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ FeatureID: 'AllowZeroReporting', Enabled: true }),
      expect.objectContaining({ FeatureID: 'EnhancedItemSearch', Enabled: false }),
      expect.objectContaining({ FeatureID: 'MiscCostReporting', Enabled: true }),
    ]),
  );
  const { FileData } = (await read(server, '/Navigation/GetFieldServiceSetting/General')) as {
    FileData: string;
  };
  expect(base64.decode(FileData)).toContain('<syncPointsStatus>189,190</syncPointsStatus>');
  // The command line gives the text "2", yet the client reads a number.
  expect(await read(server, '/ReportingSettings/Get')).toEqual({ AllowParallelOperation: 2 });
  // The codes are sums of bits: read 1 and create 8 make 9, the empty list after "Account=" makes
  // 0, and the unnamed Contact keeps all seven, 127.
  expect(await read(server, '/CRMUser/EntityPermissionsForUser')).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ TableID: DemoTableIDs.ServiceLine, UserRights: 9 }),
      expect.objectContaining({ TableID: DemoTableIDs.Account, UserRights: 0 }),
      expect.objectContaining({ TableID: DemoTableIDs.Contact, UserRights: 127 }),
    ]),
  );
});

// Each case breaks another rule: an unknown feature, a text in place of a boolean, a name that
// objects merely inherit, an unknown right and an unknown group.
it.each([
  { features: { AllowZeroReportin: true } },
  { features: { AllowZeroReporting: 'false' } },
  { settings: { toString: '1' } },
  { rights: { ServiceLine: ['erase'] } },
  { feature: {} },
])('refuses the misspelt switches %j', async (switches) => {
  expect((await ask(createServer({ forTests: true }), 'POST /_test/switches', {}, switches)).status).toBe(
    400,
  );
});

describe('a right that was taken away', () => {
  it.each([
    ['POST /REST/ServiceLine/Update', { PrimaryKey: line(301), UsedQty: 1 }, 'write'],
    ['POST /REST/ServiceLine/Save', { PrimaryKey: line(999) }, 'create'],
    [`DELETE /REST/ServiceLine/Remove?ServiceLineID=${line(301)}`, undefined, 'delete'],
  ])('fails the transaction of %s', async (request, body, right) => {
    const server = createServer({ switches: { rights: { ServiceLine: ['read'] } } });
    // Saving replaces records instead of changing them, so this list stays a true picture of the
    // state before.
    const before = server.store.table('ServiceLine').all();
    const { transaction } = await ask(server, request, {}, body);
    // The refusal is found in the transaction, whose id came back in a header of the answer.
    expect(server.transactions.poll(String(transaction))?.Error).toContain(`may not ${right}`);
    expect(server.store.table('ServiceLine').all()).toEqual(before);
  });

  it('hides what may not be read', async () => {
    const server = createServer({ switches: { rights: { ServiceLine: [] } } });
    // A record that may not be read comes back as an empty one.
    expect(await read(server, `/ServiceLine/Get?ServiceLineID=${line(301)}`)).toEqual({});
    expect(await read(server, listOfJob(3))).toMatchObject({ FilterRow: [] });
  });
});

// The numbers are the filter group and the rows it has for job 3. Two of the lists appear when
// their feature is switched off, not on.
it.each([
  ['cost records', { UseTkw402MiForMiscCost: true }, 18, 2],
  ['labour lines', { EnhancedTimeReporting: false }, 19, 1],
  ['travel lines', { EnhancedTimeReporting: false }, 20, 1],
  ['safety tasks', { AllowRemarksAgainstSafetyCheckTasks: true }, 7, 0],
])('puts the list of %s into the form of a job with its feature', async (_, features, list, count) => {
  const server = createServer();
  const form = async () =>
    JSON.stringify(await read(server, `/Dialog/Get?TableID=${DemoTableIDs.ServiceAssignment}`));
  expect(await form()).not.toContain(filterGroup(list));
  // Switches the running server, so the same form is read before and after with no restart
  // between.
  server.switchTo({ features });
  expect(await form()).toContain(filterGroup(list));
  expect(await read(server, listOfJob(list))).toMatchObject({ FilterRow: { length: count } });
});
