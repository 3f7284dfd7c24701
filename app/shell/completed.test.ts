// An operation that somebody has completed while others still work on it, or the office is still booking.
import { TableIDs } from 'tavrin-common/common/constants';
import { assignment, element, line } from 'tavrin-server/data/keys';
import { jonas } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import { ask } from 'tavrin-server/testing/ask';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import { answerAll, choose, goHome, openTab, refresh, tapJob } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

test('a colleague who completes an operation ends nothing of whoever still works there', async () => {
  const settings = { autoreporttime: 'true', timereportstravellabor: 'true' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  const { page, server } = day;
  const elements = server.store.table('ServiceAssignmentElement');
  const ofColleague = { ElementNumber: 2, CRMUserID: jonas, Status: statusList.WorkApprovedByCustomer };
  // A copy under a new key gives job 2 a second technician. `ofColleague` comes last in the
  // spread, so number, person and status are the colleague's and the rest stays as in the first
  // element.
  elements.save({ ...elements.get(element(2)), PrimaryKey: server.newId(), ...ofColleague });
  await choose(page, 2, 'Start work');
  await day.pass(60);
  // What the colleague's app sends with his approval.
  await ask(server, `POST /REST/ServiceAssignment/Update/Complete?ServiceAssignmentID=${assignment(2)}`);
  // The completion has reached the server, but the app learns of it only by reading again.
  await refresh(day);
  await openTab(page, 2, 'Time');
  expect(page.text()).not.toContain('has closed');
  // Time can still be added to the operation, which a closed one would not allow.
  await page.press('Add');
  await goHome(page);
  // Starting job 4 asks about work that is still under way. So the technician's own work on job 2
  // goes on, although the server has the whole assignment at 90.
  expect((await choose(page, 4, 'Start work')).join()).toContain('still under way');
  expect(server.store.table('ServiceAssignment').get(assignment(2))?.Status).toBe(90);
});

test('what the office still books of completed work outlasts a tap on its card', async () => {
  const ofJob = { ServiceAssignmentID: assignment(5) };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: {
      ...{ techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
      seviceerrorreport: 'false',
    },
    prepare: (server) => fileReport(server, 5),
  });
  const { page, server } = day;
  const log = server.store.table('ORREXRequestTable');
  // Ties the entry to a part of job 5. It is saved with request status 1, and the test reads it
  // again by its key at the end to see that nothing has touched it.
  const ofPart = { TableID: TableIDs.ServiceLine, Key: line(501), TransactionType: 6, ElementID: element(5) };
  const { PrimaryKey } = log.save({ PrimaryKey: server.newId(), ...ofJob, ...ofPart, RequestStatus: 1 });
  await choose(page, 5, 'Sign off the job');
  await day.pass(3);
  // The sign-off has gone through by now, and the refresh brings the completed state to the device
  // before the card is tapped.
  await refresh(day);
  await tapJob(page, 5);
  await answerAll(page);
  await day.pass(2);
  // Compared as a pair, so a failure shows both at once: whether the app spoke of a closed
  // operation, and whether the entry still has its status.
  expect([page.text().includes('has closed'), log.get(PrimaryKey)?.RequestStatus]).toEqual([false, 1]);
  expect(server.store.table('ServiceAssignment').get(assignment(5))?.Status).toBe(90);
});

test('an inspection task that nobody has answered names nobody who has reported it', async () => {
  const { page } = await Day.begin(1, app, {
    screen: 'tablet',
    // The operation is approved although its tasks have no answers, so a name shown with a task
    // could not come from an answer to it. `void` drops what `save` returns.
    prepare: ({ store }) =>
      void store
        .table('ServiceAssignmentElement')
        .save({ PrimaryKey: element(3), Status: statusList.WorkApprovedByCustomer }),
  });
  await openTab(page, 3, 'Inspection');
  await answerAll(page); // the office has called off another one
  await page.tap('task', () =>
    page.all('button').find((task) => page.text(task).includes('Pressure at the inlet')),
  );
  // Waits for the field itself first; without it the missing name would prove nothing.
  await page.see('Reported by');
  expect(page.text()).not.toContain('Mara Lind');
});
