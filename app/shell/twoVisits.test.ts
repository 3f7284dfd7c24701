// An operation that one technician does in two visits: each is an element of its own, with a row of its own.
import { StatusType } from 'tavrin-common/common/constants';
import { assignment, element, line } from 'tavrin-server/data/keys';
import { agenda } from 'tavrin-server/data/lists/agenda';
import type { DemoServer } from 'tavrin-server/server';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import {
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  openTab,
  refresh,
  save,
  tapJob,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

/**
 * Loaded once for the module and handed to Day.begin by beginVisits, so what differs between tests
 * belongs in the day and not in the app.
 */
const app = await loadApp();

const SECOND = element(50);
interface Rows {
  FilterRow: { PrimaryKey: string; Row: { ColumnOrder: number; Value: unknown }[] }[];
}

/** Puts the second visit's row beside that of the first, wherever the agenda's list is asked for. */
async function withSecondVisit({ store }: DemoServer, answer: Response, isFirst: boolean): Promise<Response> {
  const body = (await answer.json()) as Rows;
  // The row is copied, so adding the ID below does not write to the store. The store keys its rows
  // by PrimaryKey, while the list asks by column name, which is why the ID is set by hand.
  const second: Record<string, unknown> = { ...store.table('ServiceAssignmentElement').get(SECOND) };
  second.ServiceAssignmentElementID = SECOND;
  const ofSecond = (cell: Rows['FilterRow'][number]['Row'][number]) => {
    // ColumnOrder counts from 1, hence the minus 1. A name such as
    // "ServiceAssignmentElement.Status" splits into table and column; an order without a column
    // gives an empty table, and the cell stays as it was.
    const [table, column = ''] = (agenda.columns[cell.ColumnOrder - 1]?.name ?? '').split('.');
    return table === 'ServiceAssignmentElement' ? { ...cell, Value: second[column] ?? null } : cell;
  };
  const FilterRow = body.FilterRow.flatMap((row) => {
    // Both visits keep the same PrimaryKey, that of the job. They differ only in the cells that
    // come from the element's table.
    if (row.PrimaryKey !== assignment(5)) return [row];
    const visits = [row, { ...row, Row: row.Row.map(ofSecond) }];
    return isFirst ? visits.reverse() : visits;
  });
  // The body of the answer was consumed by json() above, so a new response has to be built.
  return Response.json({ ...body, FilterRow });
}

/** Begins a day with both visits, the first in the given status. Gives what changes the job's status on its card. */
async function beginVisits(Status: number) {
  // An object and not a plain boolean: the network handler reads it at each agenda request, so a
  // test can turn the order round in the middle of a day.
  const list = { hasSecondFirst: false };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: {
      ...{ inspectionsSkillCodes: '', enableMandatoryMeterReport: 'false' },
      ...{ techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
      seviceerrorreport: 'false', // a report waits for a sync point
    },
    prepare(server) {
      const elements = server.store.table('ServiceAssignmentElement');
      elements.save({ ...elements.get(element(5)), PrimaryKey: SECOND, ElementNumber: 2, Status: 140 });
      elements.save({ PrimaryKey: element(5), Status });
      fileReport(server, 5); // the first visit needs nothing more to be completed
    },
    wakeUp(started) {
      const { server } = started;
      // The request is answered first and the job is put back to status 60 afterwards. Whatever a
      // sign-off did to the job's row is therefore undone before the app sees the answer, and the
      // job stays open for the second visit.
      started.network = started.usualNetwork = async (request, send) => {
        const answer = await send(request);
        // The office closes the operation with its last visit.
        server.store
          .table('ServiceAssignment')
          .save({ PrimaryKey: assignment(5), Status: 60, IsComplete: 0 });
        const isAgenda = request.url.includes('GetFilterContent') && request.url.includes(agenda.id);
        return isAgenda ? withSecondVisit(server, answer, list.hasSecondFirst) : answer;
      };
    },
  });
  const { page } = day;
  const card = () => cardOf(page, assignment(5));
  /** Gives what was asked. */
  const change = async (step: string): Promise<string[]> => {
    const asked = await choose(page, 5, step);
    await day.pass(10);
    return asked;
  };
  return { day, list, change, textOfCard: async () => page.text(await page.until('card', card)) };
}

/**
 * Starts with the work of the first visit done, signs it off, and checks both sides: the first
 * element has 190 at the office, while the card already shows the second visit as assigned.
 */
async function completeFirst() {
  const { day, change, textOfCard } = await beginVisits(StatusType.WorkCompleted);
  await change('Sign off the job');
  expect(day.server.store.table('ServiceAssignmentElement').get(element(5))?.Status).toBe(190);
  await day.pass(20);
  expect(await textOfCard()).toContain('Assigned');
  return { day, change, textOfCard };
}

test('the card stays with the visit that was begun, however the office lists them, and tells of the other', async () => {
  const { day, list, change, textOfCard } = await beginVisits(StatusType.Assigned);
  await change('Start travel');
  // Turned round only after travel has begun. A card that simply took the first row listed would
  // now show the second visit, and no longer "Travelling".
  list.hasSecondFirst = true;
  await refresh(day);
  expect(await textOfCard()).toMatch(/Travelling.*Another visit follows/);
});

test.each(['card', 'open job'])(
  'the second visit goes on from the %s once the first is completed',
  async (place) => {
    const { day, change, textOfCard } = await completeFirst();
    const { page } = day;
    if (place === 'card') {
      await change('Start travel');
      expect(await textOfCard()).toContain('Travelling');
    } else {
      await tapJob(page, 5);
      await page.idle();
      // Comparing the whole array also proves that the open job shows one status button and not
      // one for each visit.
      expect(page.all('button.status').map((button) => page.text(button))).toEqual(['Assigned']);
    }
  },
);

test('a part that is ordered for the next visit is asked for once that is to be signed off', async () => {
  const { day, change } = await beginVisits(StatusType.WorkCompleted);
  const { store } = day.server;
  const part = { ...store.table('ServiceLine').get(line(301)), PrimaryKey: line(501) };
  store.table('ServiceLine').save({ ...part, ServiceAssignmentID: assignment(5) });
  const elements = store.table('ServiceAssignmentElement');
  expect((await change('Sign off the job')).join()).not.toContain('SEAL-12');
  expect(elements.get(element(5))?.Status).toBe(StatusType.WorkApprovedByCustomer);

  // The second visit is brought to completed work at the office directly. The refresh must follow,
  // or the card would not know of it before the sign-off.
  elements.save({ PrimaryKey: SECOND, Status: StatusType.WorkCompleted });
  await refresh(day, 10);
  expect((await change('Sign off the job')).join()).toMatch(/not reported yet.*SEAL-12/);
  // The question about the part stops the sign-off, so the status has not moved.
  expect(elements.get(SECOND)?.Status).toBe(StatusType.WorkCompleted);
});

test('what is entered between two visits belongs to the first one, and leaves at once', async () => {
  const { day, change } = await completeFirst();
  const { page, server } = day;
  await openTab(page, 5, 'Material');
  await page.press('Add');
  await page.enter('Search', 'SEAL-12');
  for (const button of ['Go', 'Add: SEAL-12', 'My cart', 'Add to the job']) await page.press(button);
  await answerAll(page);
  await goHome(page);
  await day.pass(2);
  const lines = server.store.table('ServiceLine').where({ ServiceAssignmentID: assignment(5) });
  // Matching against an array also checks its length: exactly one line has arrived, and no copy
  // for the second visit.
  expect(lines).toMatchObject([{ ProductNo: 'SEAL-12' }]);

  const report = async (words: string) => {
    await openTab(page, 5, 'Service report');
    await page.press('Edit');
    await describeRepair(page, words);
    await save(page);
    await goHome(page);
    await day.pass(2);
    return server.store.table('ServiceAssignment').get(assignment(5))?.ServiceErrorSymptomText;
  };
  // "Sooty" is entered with no visit under way and reaches the office within the short pass.
  // "Clean" is entered after travel has begun and waits, so the office still has "Sooty" at the
  // second look.
  const between = await report('Sooty');
  await change('Start travel');
  expect([between, await report('Clean')]).toEqual(['Sooty', 'Sooty']);
});
