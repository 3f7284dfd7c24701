import type { Page } from 'playwright';
import { assignment, line } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { expectAccessible } from './testing/accessible';
import { officeView } from './testing/atTheOffice';
import { goTo, more, press, title } from './testing/hands';
import { expectHome } from './testing/signIn';
import { firstSignIn, type Story } from './testing/story';
import { leaveUnsent } from './testing/unsentChanges';

const LINE_DELETED = 94;
const CANCELLED = 6;

/** A line of job 3 that the technician has deleted. The warehouse has lines 2 and 3 on a pick list. */
const deletionOf = (number: number) => ({
  entityId: line(300 + number),
  entityName: 'ServiceLine',
  childFilterParams: { P0: assignment(3) },
  entityMap: {
    ServiceOrderHead: { OrderNumber: '0004000103' },
    ServiceAssignment: { ServiceAssignmentNumber: 10 },
    ServiceLine: {
      PrimaryKey: line(300 + number),
      ServiceAssignmentID: assignment(3),
      ServiceLineNumber: number,
      LineType: 10,
      LineStatus: LINE_DELETED,
    },
  },
});

const rows = (page: Page, text = '') => page.locator('tbody tr').filter({ hasText: text });
/** Expects these rows, in any order: the demo's requests are dated from the time of day. */
async function expectRows(page: Page, ...expected: string[]): Promise<void> {
  const read = () =>
    rows(page).evaluateAll((all) =>
      all
        .map((row) =>
          ['.order', '.type', '.sync'].map((cell) => row.querySelector(cell)?.textContent).join(', '),
        )
        .sort(),
    );
  await expect.poll(read).toEqual(expected.toSorted());
}
async function filterBy(page: Page, order: string, status: string): Promise<void> {
  await page.getByRole('button', { name: 'Filter' }).click(); // it also counts the filters
  await page.getByLabel('Order number').fill(order);
  await page.getByLabel('Status').click();
  await page.getByRole('option', { name: status, exact: true }).click();
  await expectAccessible(page);
  await press(page, 'Apply');
}
async function expectError(page: Page, row: string, text: string): Promise<void> {
  await rows(page, row).first().getByRole('button', { name: 'Show the error' }).click();
  await page.getByRole('alertdialog').getByText(text).waitFor();
  await expectAccessible(page);
  await page.keyboard.press('Escape');
}
/** Taps the first row with that text that can be opened, and answers both questions. */
async function decide(page: Page, row: string, action: string): Promise<void> {
  await rows(page, row).locator('.row-link').first().click();
  await press(page, action);
  await press(page, 'Confirm');
}

/** The agenda accepts the job that was only allocated. This waits until the device knows that the office has that. */
async function expectJobAccepted({ page, servers }: Story): Promise<void> {
  await expect.poll(async () => (await officeView(servers, 1)).statuses).toEqual([140]);
  await goTo(page, 'Sent to the office');
  await more(page, 'Not sent yet');
  await page.getByText('No changes are waiting on this device.').waitFor();
  await goTo(page, 'My Agenda');
  await expectHome(page);
}

const DEMO_REQUESTS = [
  '0004000105-10, Add time report, Refused',
  '0004000103-10, Change material, Refused',
  '0004000104-10, Add cost, Booked',
  '0004000103-10, Start work, Booked',
  '0004000103-10, Arrive on site, Booked',
  // The agenda, which opens first, has accepted the job that was only allocated.
  '0004000102-20, Accept (automatic for new jobs), Booked',
] as const;
const unsent = (number: number, status = 'To be sent with "Finish work" at the latest') =>
  `0004000103-10 (${number}), Delete material, ${status}`;
const WITHOUT_NETWORK = 'To be sent once you are online, with "Finish work" at the latest';
const deletion = (status: string) => `0004000103-10, Delete material, ${status}`;

test.each([
  ['phone', 'classic'],
  ['tablet', 'modern'],
] as const)('on a %s in the %s look: what is unsent, on its way, done and refused', async (screen, look) => {
  const story = await firstSignIn({
    screen,
    look,
    features: { AllowTechEditCacheInTransactionManager: true },
  });
  const { device, servers } = story;
  let { page } = story;
  await expectJobAccepted(story);
  await leaveUnsent(page, [1, 2, 3].map(deletionOf), () => expectHome(page));

  // After a restart without a network the changes are still there, and one of them is given up.
  await device.switchOff();
  page = await device.openApp();
  await expectHome(page);
  await device.setOffline(true);
  await page.reload();
  await expectHome(page);
  await goTo(page, 'Sent to the office');
  await expectRows(page, ...[1, 2, 3].map((number) => unsent(number, WITHOUT_NETWORK)));
  expect(await title(page)).toBe('Not sent yet');
  await expectAccessible(page);
  await rows(page, '(1)').locator('.row-link').click();
  await page.getByRole('button', { name: 'Give it up', exact: true }).dblclick();
  await page.getByText('Give this change up?').waitFor();
  await press(page, 'Confirm');
  await expectRows(page, unsent(2, WITHOUT_NETWORK), unsent(3, WITHOUT_NETWORK));

  // The network is back: the server's log, its refusals, and the filter.
  await device.setOffline(false);
  await filterBy(page, '', 'Refused');
  await expectRows(page, DEMO_REQUESTS[0], DEMO_REQUESTS[1]);
  await page.getByText('Not sent yet: 2').waitFor();
  await expectError(page, 'Change material', 'The van was being counted. Save this once more.');
  await filterBy(page, ' 0004000105-10 ', 'All');
  await expectRows(page, DEMO_REQUESTS[0]);
  await filterBy(page, '0004000105', 'Booked');
  await page.getByText('No matches found').waitFor();
  await press(page, 'Clear');
  await expectRows(page, ...DEMO_REQUESTS);
  await expectAccessible(page);

  // The upload: the server does not take one of the two, until it is sent again.
  await servers.fail({
    on: line(303),
    times: 'always',
    failure: { kind: 'error', status: 400, text: 'Locked' },
  });
  await more(page, 'Not sent yet');
  await expectRows(page, unsent(2), unsent(3));
  await more(page, 'Send all');
  await expectRows(page, unsent(3, 'Needs your decision'));
  await expectError(page, 'Needs your decision', 'Locked');
  await servers.recover();
  await more(page, 'Send failed changes again');
  await page.getByText('No changes are waiting on this device.').waitFor();

  // The back office has refused both. One is resent, the other cancelled.
  await more(page, 'Sent to the office');
  await expectRows(page, ...DEMO_REQUESTS, deletion('Refused'), deletion('Refused'));
  await expectError(page, 'Delete material', 'The warehouse was picking');
  await decide(page, 'Delete material', 'Send again');
  const resent = [deletion('Sent again'), deletion('Booked')];
  await expectRows(page, ...DEMO_REQUESTS, ...resent, deletion('Refused'));
  await decide(page, 'Delete material', 'Give it up');
  await expectRows(page, ...DEMO_REQUESTS, ...resent, deletion('Given up or replaced'));
  const cancelled = async () =>
    (await servers.records('ORREXRequestTable')).filter(({ RequestStatus }) => RequestStatus === CANCELLED);
  await expect.poll(cancelled).toHaveLength(1);
  // The deletion that was given up has never reached the server.
  expect((await servers.records('ServiceLine')).map(({ PrimaryKey }) => PrimaryKey)).toContain(line(301));
});
