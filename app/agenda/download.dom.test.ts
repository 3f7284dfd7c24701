/*
 * Runs the batch download against a demo server and checks what a job can show without a
 * connection, which jobs get marked, and how failed requests tell on both. All tests but the last
 * start from withRowsOnly, which hands them functions to download jobs and to open one. To break
 * or replace answers they set app.network.instead: the function there sees a request's path first,
 * and undefined from it lets the request through. Marks and kept answers last from one download to
 * the next within a test.
 */
import { StatusType, TableIDs } from 'tavrin-common/common/constants';
import type { FilterContentResponse } from 'tavrin-common/common/records/lists';
import { assignment, filterGroup } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { AGENDA, cardOf, onAgenda } from './testing/onAgenda';

const failure = async () => new Response('{}', { status: 500 });

/** The agenda has only its rows: the settings leave all else to the download. */
async function withRowsOnly() {
  const app = await onAgenda({
    features: { EnableControlsForCalendarFiltersInRetrievingAdditionalData: true },
    settings: { stopfetchingdataafterfilterresult: 'TRUE', enableservicehistoryretrieval: 'TRUE' },
  });
  const { BatchDlManager } = await import('tavrin-common/batchdl/BatchDlManager');
  const { DownloadedSALocalStorage } = await import('tavrin-common/common/storage/DownloadedSALocalStorage');
  const { getChildFilterParameters } = await import('tavrin-common/common/lists/childParameters');
  const { getValueFromFilterRow } = await import('tavrin-common/common/lists/rowValues');
  const { EntityAPI } = await import('tavrin-common/api/EntityAPI');
  const { DialogService } = await import('tavrin-common/services/DialogService');
  const { EquipmentServiceHistoryService } = await import(
    'tavrin-common/services/EquipmentServiceHistoryService'
  );
  const { readChildList } = await import('tavrin-common/actions/lists/childList');
  const { readForm } = await import('tavrin-common/batchdl/screens/readForm');
  const { CalendarFilterStore } = await import('../base/state/CalendarFilterStore');
  const { cardRecord } = await import('./cards/cardRecords');
  const { downloadEntry } = await import('./downloadRange');
  await app.load();
  const layout = CalendarFilterStore.getLayout();
  // Looks the job up among the loaded rows, so it works only after app.load. The keys come from
  // downloadEntry, so a key that it leaves out is missing from the download too.
  function rowOf(job: number) {
    const row = CalendarFilterStore.getSelectedFilterRow(assignment(job));
    if (!layout || !row) throw new Error(`Job ${job} is not on the agenda`);
    return { layout, row, keys: downloadEntry(cardRecord(layout, row)) };
  }

  // Reads a record as its form would: the dialog tells the table and its subtables, and the
  // element's id is passed along only for the panel's own forms.
  async function record(table: string, key: string, elementId?: string) {
    const { mainTable, subtables } = await DialogService.getDialogTables(table);
    return (await EntityAPI.fetchAllEntityAsPromise(mainTable, subtables, key, elementId)).Entity;
  }
  /**
   * Reads what the screens read of a job: the panel's four forms, the lists that they show and offer to choose from, the
   * forms of its lines, and the earlier work on its machine.
   */
  async function open(job: number) {
    const { layout, row, keys } = rowOf(job);
    const elementId = getValueFromFilterRow(
      layout,
      row,
      'ServiceAssignmentElement.ServiceAssignmentElementID',
    );
    // Keyed by table, list or line id, so that one comparison covers a whole job.
    const seen: Record<string, unknown> = {};
    const forms = [
      [TableIDs.ServiceAssignment, keys.RowPrimaryKey],
      [TableIDs.Account, keys.AccountId],
      [TableIDs.Contact, keys.ContactId],
      [TableIDs.Equipment, keys.EquipmentId],
    ] as const;
    for (const [table, key] of forms) {
      seen[table] = await record(table, key ?? '', String(elementId));
      const params = getChildFilterParameters(layout, row) ?? {};
      const { childLists = [], browseLists = [] } = (await readForm(table)) ?? {};
      for (const id of browseLists) seen[id] = (await readChildList(id, params, { isBrowsed: true })).Content;
      for (const id of childLists) {
        const { Layout, Content } = await readChildList(id, params);
        seen[id] = Content;
        // For other lists the rows are enough; each service line is opened as a record as well.
        if (Layout.MainTableID !== TableIDs.ServiceLine) continue;
        for (const { PrimaryKey } of Content?.FilterRow ?? [])
          seen[PrimaryKey] = await record(TableIDs.ServiceLine, PrimaryKey);
      }
    }
    seen.history = await EquipmentServiceHistoryService.listByEquipmentID(keys.EquipmentId ?? '');
    return seen;
  }
  // Gives both kinds of download from one call; only hasLeftPanel differs. The rows are looked up
  // when a download starts, not when this is set up.
  const downloadWith =
    (hasLeftPanel: boolean) =>
    (...jobs: number[]) =>
      app.during(
        BatchDlManager.startProcess({
          recordsToDL: jobs.map((job) => rowOf(job).keys),
          filterGroupID: AGENDA,
          mainTableID: TableIDs.ServiceAssignment,
          hasLeftPanel,
        }),
        50,
      );
  return {
    ...app,
    download: downloadWith(true),
    /** What the other application downloads: the list with all below its rows. */
    downloadList: downloadWith(false),
    open: (job: number) => app.during(open(job), 50),
    marks: DownloadedSALocalStorage,
  };
}

test('downloaded jobs open offline as they do online, with their safety tasks; another one does not', async () => {
  const app = await withRowsOnly();
  const { getSafetyInspectionTaskFromServer } = await import('tavrin-common/api/safety/readTasks');
  const jobs = [2, 3, 9];
  expect(await app.download(...jobs)).toBe(true);
  expect(app.marks.get()).toEqual(jobs.map(assignment));

  async function openAll() {
    const seen: unknown[] = [];
    for (const job of jobs) seen.push(await app.open(job));
    return seen;
  }
  // Offline comes first: had the jobs been opened online before, answers kept from that could hide
  // what the download missed.
  app.device.setConnection('none');
  const offline = await openAll();
  // Place 1 is job 3. Its list must have a row, or the comparison below could pass on two empty
  // lists.
  expect(offline[1]).toHaveProperty([filterGroup(3), 'FilterRow', 0]);
  expect(await app.during(getSafetyInspectionTaskFromServer(assignment(2)))).not.toEqual([]);
  // Job 4 was not downloaded, so its failure shows that the reads above were not served by a
  // connection.
  await expect(app.open(4)).rejects.toThrow();
  app.device.setConnection('wifi');
  expect(offline).toEqual(await openAll());
});

test('a status change of a downloaded job asks the same questions offline as online', async () => {
  const app = await withRowsOnly();
  const { checkStatusChange } = await import('../status/checks/StatusCheckChain');
  const jobs = [2, 3, 9];
  expect(await app.download(...jobs)).toBe(true);
  const { WorkCompleted, WorkApprovedByCustomer, Rejected, ToBeReasigned } = StatusType;

  /** What each change is answered, first as it is, then once the questions about costs and time are through. */
  async function answers() {
    const given: unknown[] = [];
    // Three jobs, four statuses and two passes give 24 answers, compared in this order.
    for (const job of jobs)
      for (const status of [WorkCompleted, WorkApprovedByCustomer, Rejected, ToBeReasigned])
        for (const isHandedIn of [false, true]) {
          const request = {
            ...app.requestFor(job, 'WorkCompleted', { isRevert: true }),
            status: String(status),
          };
          const { refusal, isTimeMissing } = await app.during(checkStatusChange(request, isHandedIn), 50);
          given.push([job, status, refusal?.type, refusal?.text, isTimeMissing]);
        }
    return given;
  }
  app.device.setConnection('none');
  const offline = await answers();
  app.device.setConnection('wifi');
  expect(offline).toEqual(await answers());
});

test('a job that lacks anything is not marked, and the next try asks only for the rest', async () => {
  const app = await withRowsOnly();
  // Each is the start of a path and stands for one kind of request that the job needs.
  // /Account/Get? ends in the question mark so that no longer name is hit.
  for (const broken of [
    `/Filter/FilterGroupMetaData?FilterGroupID=${filterGroup(3)}`,
    `/Filter/GetFilterContent?FilterGroupID=${AGENDA}`,
    `/Filter/GetFilterContent?FilterGroupID=${filterGroup(4)}`,
    '/ServiceLine/Get?',
    '/Dialog/GetSubtableContent',
    '/Account/Get?',
    '/ServiceAssignmentElementValue/GetSafetyTasks',
    '/ServiceAssignmentReportedTime/GetList',
  ]) {
    const answered = new Set<string>();
    // Fails the chosen request at every try, and notes each other path that is let through.
    app.network.instead = (path, ask) => {
      if (path.startsWith(broken)) return failure();
      answered.add(path);
      return ask();
    };
    expect(await app.download(3), broken).toBe(false);
    expect(app.marks.get(), broken).toEqual([]);

    app.network.instead = undefined;
    // Empties the list in place, which leaves just the second try's requests in it.
    app.network.asked.length = 0;
    expect(await app.download(3), broken).toBe(true);
    expect(app.marks.get(), broken).toEqual([assignment(3)]);
    // The agenda's own list may be asked for again: jobs can have come to it since, as in the next
    // test.
    const isChosenList = (path: string) =>
      /^\/Filter\/(GetFilterContent|FilterLayout)/.test(path) && path.includes(AGENDA);
    expect(app.network.asked.filter((path) => answered.has(path) && !isChosenList(path))).toEqual([]);
    // Lets the next round start unmarked, or its check for no marks would find this one's.
    app.marks.clear();
  }
  app.device.setConnection('none');
  expect(await app.download(3)).toBe(false);
  expect(app.marks.get()).toEqual([]);
});

test('a job that has come since a download failed is there with all its lists', async () => {
  const app = await withRowsOnly();
  const isList = (path: string) => path.startsWith('/Filter/GetFilterContent') && path.includes(AGENDA);
  // The first try gets a list without job 3 and fails over the accounts. A second try that went by
  // that list would miss the job.
  app.network.instead = async (path, ask) => {
    if (path.startsWith('/Account/Get?')) return failure();
    const answer = await ask();
    if (!isList(path)) return answer;
    const content: FilterContentResponse = await answer.json();
    return Response.json({
      ...content,
      FilterRow: content.FilterRow.filter(({ PrimaryKey }) => PrimaryKey.toUpperCase() !== assignment(3)),
    });
  };
  // Job 3 can be asked for all the same: its row was loaded before the list was cut.
  expect(await app.download(2, 3)).toBe(false);
  app.network.instead = undefined;
  expect(await app.download(2, 3)).toBe(true);
  app.device.setConnection('none');
  expect((await app.open(3))[filterGroup(3)]).toHaveProperty('FilterRow.0');
});

test('each job counts for itself, and a list that is refused for good is missed by none', async () => {
  const app = await withRowsOnly();
  // A 403 or 404 at every try counts as a refusal and leaves the job complete, while the 500 for
  // group 4 in an earlier test does not.
  const refusals: Readonly<Record<string, () => Response>> = {
    [filterGroup(4)]: () => Response.json({ message: 'Not for you' }, { status: 403 }),
    [filterGroup(6)]: () => new Response('<html>Not for you</html>', { status: 404 }),
  };
  app.network.instead = async (path, ask) => {
    const list = /^\/Filter\/GetFilterContent\?FilterGroupID=([^&]+)/.exec(path)?.[1] ?? '';
    if (refusals[list]) return refusals[list]();
    // Fails just the requests that name job 2, so job 3 ends marked though the download as a whole
    // reports false.
    return path.includes(`ServiceAssignmentID=${assignment(2)}`) ? failure() : ask();
  };
  expect(await app.download(2, 3)).toBe(false);
  expect(app.marks.get()).toEqual([assignment(3)]);
});

test('a download ends well though every twentieth answer is lost', async () => {
  const app = await withRowsOnly();
  let asked = 0;
  // Requests 20, 40 and so on are lost in the way fetch reports a broken connection; for the
  // others the remainder isn't 0, and undefined lets them through.
  app.network.instead = () => (++asked % 20 ? undefined : Promise.reject(new TypeError('Failed to fetch')));
  expect(await app.download(2, 3)).toBe(true);
});

test('a download brings all lists though a network answers with "Not found" pages at first', async () => {
  const app = await withRowsOnly();
  const asked = new Set<string>();
  // The size is read before add changes it: the first path makes 0 against 1 and gets the page,
  // its repeat finds the size unchanged and is answered.
  app.network.instead = async (path, ask) =>
    asked.size === asked.add(path).size ? ask() : new Response('<html>Not found</html>', { status: 404 });
  expect(await app.download(3)).toBe(true);
  app.device.setConnection('none');
  expect((await app.open(3))[filterGroup(3)]).toHaveProperty('FilterRow.0');
});

test('a download soon gives up where a network answers in place of the server', async () => {
  const app = await withRowsOnly();
  // With no status given the response is a 200, so just its type and body tell that it isn't the
  // server's.
  const page = { headers: { 'Content-Type': 'text/html' } };
  app.network.instead = () => Promise.resolve(new Response('<html>Sign in</html>', page));
  const start = app.device.now;
  expect(await app.download(2, 3, 9)).toBe(false);
  expect(app.device.now - start).toBeLessThan(30_000);
  expect(app.marks.get()).toEqual([]);
});

test('pages are read while they come full, however few of their rows are chosen', async () => {
  const app = await withRowsOnly();
  const { FilterListService } = await import('tavrin-common/services/FilterListService');
  // Read before the answers are replaced, as it serves as the second page.
  const own = await app.during(
    FilterListService.getFilterContent({ filterGroupId: AGENDA, filterId: AGENDA }),
  );
  const pages: number[] = [];
  app.network.instead = (path, ask) => {
    if (!path.includes(`FilterGroupID=${AGENDA}`)) return undefined;
    if (path.startsWith('/Filter/FilterGroupMetaData'))
      return ask().then(async (answer) => Response.json({ ...(await answer.json()), UsePaging: 1 }));
    if (!path.startsWith('/Filter/GetFilterContentByPage')) return undefined;
    // Thirty other rows fill the first page, one of them empty; the demo's own are the second.
    const page = Number(new URLSearchParams(path).get('PageNumber'));
    pages.push(page);
    // Entry 0 is null and the others have the keys of jobs 501 to 529, none of them chosen. A
    // reader that stopped for want of chosen rows would never get to job 3.
    const others = Array.from({ length: 30 }, (_, n) =>
      n ? { PrimaryKey: assignment(500 + n), Row: [] } : null,
    );
    const content = { MainTableID: TableIDs.ServiceAssignment, FilterRow: others };
    return Promise.resolve(Response.json(page === 1 ? content : own));
  };
  expect(await app.downloadList(3)).toBe(true);
  expect(pages).toEqual([1, 2]);
});

test('the list downloads its cards when asked, says how it ended, and marks them', async () => {
  const app = await onAgenda();
  const { AssignmentSelectionActionCreator } = await import(
    'tavrin-common/actions/AssignmentSelectionActionCreator'
  );
  const { AssignmentSelectionStore } = await import('tavrin-common/stores/AssignmentSelectionStore');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  const { listen } = await import('tavrin-common/ui/kit/follow');
  const ends: boolean[] = [];
  listen(AssignmentSelectionStore, {
    DOWNLOAD_SELECTED_ASSIGNMENTS_DONE: ({ isComplete }) => ends.push(isComplete),
  });
  app.show(false);
  // Waits for the card to stand unmarked, so the mark below can only come from the download.
  await app.until(() => expect(cardOf(3).querySelector('.offline-mark')).toBeNull());
  AssignmentSelectionActionCreator.startDownloading(AGENDA);
  await app.until(() => expect(cardOf(3).querySelector('.offline-mark')).not.toBeNull());
  expect(ends).toEqual([true]);

  // The next user hears nothing of the last one's download.
  app.server.failures.order({ on: '/REST/', times: 'always', failure: { kind: 'slow', delayMs: 1_000 } });
  AssignmentSelectionActionCreator.startDownloading(AGENDA);
  // Half a second is less than the 1,000 ms by which answers are now delayed, so the user changes
  // while the download is under way.
  await app.device.advance(500);
  dispatch('USER_CHANGED');
  // Five minutes give the old download ample time to end. Neither true nor false may be added to
  // ends.
  for (let minute = 0; minute < 5; minute++) await app.device.advance(60_000);
  expect(ends).toEqual([true]);
});
