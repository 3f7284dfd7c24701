/*
 * Runs the resource services against a demo server in process, on a device whose clock and
 * connection the tests control. The tests look at both ends: the values the services give back,
 * and the request lines, headers and number of requests that reach the server. Each test calls
 * `startWork` first, which leaves the app started and the demo technician signed in, and imports
 * the services after that. Writes that go through the queue show up among the requests once
 * `device.advance` has moved the clock.
 */
import { expect, test } from 'vitest';
import type { EntityRecord } from '../common/records/uploads';
import { startWork } from './testing/work';

async function load() {
  const modules = await Promise.all([
    import('./ApplicationService'),
    import('./AsBuiltService'),
    import('./CodeGroupService'),
    import('./CrmUserService'),
    import('./EquipmentServiceHistoryService'),
    import('./LanguageService'),
    import('./MaterialSearchService'),
    import('./NavigationService'),
    import('./NotebookService'),
    import('./PlantSiteService'),
    import('./PrintDocumentService'),
    import('./ReportingSettingsService'),
    import('./SearchService'),
  ]);
  // Names are bound by position: the first eight modules here, the last five through `rest`. A
  // module added to the list above also needs a name and a spread, or its exports are silently
  // missing from the result.
  const [application, asBuilt, codes, users, history, language, material, navigation, ...rest] = modules;
  const [notebook, plantSite, print, reporting, search] = rest;
  return {
    ...application,
    ...asBuilt,
    ...codes,
    ...users,
    ...history,
    ...language,
    ...material,
    ...navigation,
    ...notebook,
    ...plantSite,
    ...print,
    ...reporting,
    ...search,
  };
}

test('the server knows every resource that is read', async () => {
  const { server, user } = await startWork();
  const s = await load();
  // Gives the first row of a table. The fallback record keeps property reads from throwing when
  // the table is missing or empty, but a column read from it is undefined, which `String` turns
  // into the text 'undefined'.
  const first = (table: string) => server.store.find(table)?.all()[0] ?? { PrimaryKey: '' };
  // Prefers equipment that the first structure row belongs to, because the 'structure' read below
  // must give at least one entry. The first row of Equipment serves only when that ID is null or
  // undefined.
  const machine = String(first('AsBuiltStructure').MainEquipmentID ?? first('Equipment').PrimaryKey);
  const basic = `Basic ${btoa('mlind:demo')}`;
  // Demands at least one entry that is neither null nor undefined, so an empty list fails. Reads
  // that may rightly be empty are compared with `expect.any(Array)` instead.
  const some = expect.arrayContaining([expect.anything()]);
  const file = { FileData: expect.stringMatching(/./) };

  // Building this array already starts the reads, so they run at the same time and must not depend
  // on each other's order. The loop below only collects their answers.
  const reads: [what: string, read: Promise<unknown>, answer: unknown][] = [
    ['edition', s.ApplicationService.getIsOnPremParameter(basic), false],
    ['application type', s.ApplicationService.getApplicationType(), { type: 4 }],
    ['features', s.ApplicationService.getFeatureList(), some],
    ['codes', s.CodeGroupService.getCodeGroup(String(first('Code').Codegroupname)), some],
    ['user', s.CrmUserService.getCrmUser(user), expect.objectContaining({ LoginName: 'mlind' })],
    ['user id', s.CrmUserService.getCrmUserId('MLind'), user],
    [
      'user context',
      s.CrmUserService.getCrmUserContext('mlind', basic, 'https://server.test/REST'),
      expect.objectContaining({ User: user }),
    ],
    ['rights', s.CrmUserService.getEntityPermissionForUser(user), some],
    ['users', s.CrmUserService.getCrmUserList(), some],
    ['picture', s.CrmUserService.getCrmUserImage(user), { PrimaryKey: user, ImageData: expect.any(String) }],
    ['language', s.LanguageService.getUserLanguage(), { Name: 'English' }],
    ['menu', s.NavigationService.getStartMenu('2'), some],
    ['settings', s.NavigationService.getGuvAndFsSettings(), [file, file]],
    ['base-data settings', s.NavigationService.getBaseDataSettings(), file],
    ['history', s.EquipmentServiceHistoryService.listByEquipmentID(machine), expect.any(Array)],
    ['error report', s.EquipmentServiceHistoryService.fetchServiceErrorReport('1', 1), expect.anything()],
    ['structure', s.AsBuiltService.getAsBuiltData(machine), some],
    ['meters', s.AsBuiltService.getAsBuiltStructureMeters(machine), expect.any(Array)],
    ['types', s.AsBuiltService.getAsBuiltUpdTransType(), [{ AsBuiltUpdTransType: some }]],
    ['warehouse', s.AsBuiltService.getGetDefaultWarehouse(machine), expect.anything()],
    ['pending', s.AsBuiltService.getHasPendingTransactions(machine), expect.any(Boolean)],
    [
      'item master',
      s.MaterialSearchService.searchItemMaster('', 1, 2),
      { Total: expect.any(Number), ItemList: [expect.anything(), expect.anything()] },
    ],
    ['places', s.PlantSiteService.getPlantSiteData(String(first('ModelSite').ModelSite)), some],
    ['reporting', s.ReportingSettingsService.getReportingSettings('F&C'), { AllowParallelOperation: 0 }],
    ['search types', s.SearchService.getTypeCount('ItemProduct'), expect.any(Number)],
  ];
  // The name stands on both sides of the comparison so that a mismatch shows which read it belongs
  // to.
  for (const [what, read, answer] of reads) expect([what, await read]).toEqual([what, answer]);
});

test('values are encoded, wherever they stand in an address', async () => {
  const { requests, device } = await startWork();
  const s = await load();
  // The page counts from zero here and from one in the address: 1 becomes PageNumber=2. Each
  // search word gets its own SearchWord parameter, and the space in '2 0' is written as a plus
  // sign, whereas the print address below uses %20.
  await s.SearchService.searchOnline(
    'Product',
    'ItemProduct',
    ['a&b=c', 'é'],
    { 'Product.Status': '2 0' },
    1,
    5,
  );
  await s.PrintDocumentService.printDocument('ID', 'ErrorReport', {
    contact: 'Smith & Co',
    email: 'a+b@c.d',
  });
  // Without contact data the address carries the assignment alone; UsePrint, Contact and Email are
  // left out rather than sent empty.
  await s.PrintDocumentService.printDocument('ID', 'Invoice');
  await device.advance(1_000);
  expect(
    requests.map(({ line }) => line).filter((line) => !/\/(Transaction|CreateUserContext)/.test(line)),
  ).toEqual([
    'GET /Search/Product/ItemProduct?Product.Status=2+0&SearchWord=a%26b%3Dc&SearchWord=%C3%A9&PageSize=5&PageNumber=2',
    'POST /Print/ErrorReport?ServiceAssignmentID=ID&UsePrint=false&Contact=Smith%20%26%20Co&Email=a%2Bb%40c.d',
    'POST /Print/Invoice?ServiceAssignmentID=ID',
  ]);
});

test('notes are saved in the queue of their assignment, with or without who has signed', async () => {
  const { requests, device, server } = await startWork();
  const { NotebookService } = await load();
  const { features } = await import('../common/facts/features');
  const ServiceAssignmentID = server.store.table('ServiceAssignment').all()[0]?.PrimaryKey;
  const notes: EntityRecord = { ...(await NotebookService.create()), ServiceAssignmentID, TextData: 'AA==' };
  // Without options a save overwrites. The second save turns that off, and its address then has no
  // Overwrite parameter at all instead of Overwrite=false.
  await NotebookService.save(notes);
  features.list = [{ FeatureID: 'AllowAppendSignOffEventsInRepairNotes', Enabled: true }];
  await NotebookService.save(notes, { overwrites: false, appendsSignOff: true });
  await device.advance(120_000);
  const saves = requests.map(({ line }) => line).filter((line) => line.includes('Notebook/Save'));
  expect(saves).toEqual([
    'POST /ServiceRepairNotebook/Save?Overwrite=true',
    'POST /ServiceRepairNotebook/Save?AppendSignOff=true',
  ]);
  expect(await NotebookService.get(String(notes.PrimaryKey))).toMatchObject({ ServiceAssignmentID });
});

test('after the download of the application’s own data new records can be made offline', async () => {
  const { device, server, UserLocalStorage, requests } = await startWork();
  const { VoklOnlyBaseDataService } = await import('./VoklOnlyBaseDataService');
  const { MultipleEntityService } = await import('./MultipleEntityService');
  const result = (await VoklOnlyBaseDataService.downloadVoklOnlyBaseData()).answers;
  // The set folds equal header pairs together, so one entry means that every request so far, those
  // of the app's start included, asked for JSON and declared JSON.
  expect(
    new Set(requests.map(({ copy }) => `${copy.headers.get('Accept')} ${copy.headers.get('Content-Type')}`)),
  ).toEqual(new Set(['application/json application/json']));
  expect(result).toMatchObject({
    statusList: { Rejected: 110 },
    latestOrderNumber: { LatestOrderNumber: expect.anything() },
  });
  // From here there is no network, so both creations have to manage with what the download has
  // left on the device.
  device.setConnection('none');
  await expect(MultipleEntityService.create('ServiceLine', { LineType: 13 })).resolves.toBeDefined();
  await expect(MultipleEntityService.create('ServiceAssignment', {}, ['WorkOrder'])).resolves.toBeDefined();

  device.setConnection('wifi');
  const refused = { kind: 'error', status: 403, text: 'Not for you' } as const;
  server.failures.order({ on: 'TechniciansInOwnOrg', failure: refused });
  // A 403 for a single resource is no failure of the download: its name is merely absent from the
  // answers, while the other names of the first download are all there again.
  const { answers, failure } = await VoklOnlyBaseDataService.downloadVoklOnlyBaseData();
  expect([Object.keys(result).filter((name) => !(name in answers)), failure]).toEqual([
    ['techniciansInOwnOrgAndChildUnit'],
    undefined,
  ]);
  // An answer of the wrong shape is treated differently from a refusal: the download reports a
  // failure, yet still hands out the status list of the first download.
  server.failures.order({ on: 'StatusFlow', failure: { kind: 'otherAnswer', body: {} } });
  expect(await VoklOnlyBaseDataService.downloadVoklOnlyBaseData()).toMatchObject({
    answers: { statusList: result.statusList },
    failure: expect.any(Error),
  });
  expect(UserLocalStorage.authToken.get()).toBeTruthy();
});

test('the application’s own data is asked for side by side, and a refused user ends that without settling anything', async () => {
  const { device, server, requests } = await startWork();
  const { VoklOnlyBaseDataService } = await import('./VoklOnlyBaseDataService');
  let [open, most] = [0, 0];
  const { fetch } = device;
  device.fetch = async (request) => {
    // Counts the request before comparing, so the peak includes it. `finally` lowers the count for
    // failed requests too; otherwise `most` would grow with each failure.
    most = Math.max(most, ++open);
    return fetch(request).finally(() => open--);
  };
  await VoklOnlyBaseDataService.downloadVoklOnlyBaseData();
  expect(most).toBe(5);

  const asked = requests.length;
  server.failures.order({ times: 'always', failure: { kind: 'error', status: 403, text: 'You have left' } });
  const settled = new Set<string>();
  await expect(VoklOnlyBaseDataService.downloadVoklOnlyBaseData(settled)).rejects.toThrow('You have left');
  expect([...settled]).toEqual([]);
  // Five requests were already under way when the first refusal arrived, and none may follow them.
  // The slice skips the requests of the successful download before.
  expect(requests.slice(asked).filter(({ line }) => !line.includes('CreateUserContext'))).toHaveLength(5);
});
