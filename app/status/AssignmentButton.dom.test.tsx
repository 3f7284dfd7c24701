/*
 * Follows a job's status from the technician's choice, through the questions it raises, to what is
 * kept for sending or has reached the server. Each test opens its own app with inTheField, and
 * nearly all build a model over a fixed job and call its choose method. That promise settles only
 * after the dialogs are answered, so a test holds it, presses the buttons and awaits it last;
 * awaiting it earlier would hang. Outcomes are read with keptStatuses, which takes them from
 * app.waiting as strings, or from app.arrived, where they are numbers.
 */
import { fireEvent, render, screen, within } from '@testing-library/react';
import { layoutOf, rowOf } from 'tavrin-common/ui/lists/testing/rows';
import { assignment, code, element, equipment, other } from 'tavrin-server/data/keys';
import { jonas } from 'tavrin-server/data/people';
import { expect, test, vi } from 'vitest';
import type { AssignmentForStatus } from './gates/StatusChoice';
import { inTheField, job, pick, press, read } from './testing/inTheField';

/**
 * With the date picker hidden, a choice goes through without the extra OK that the first test has
 * to press.
 */
const UNASKED = { hidedatepickeronstatuschange: 'true', inspectionsSkillCodes: '' };
const statuses = (times: readonly Record<string, unknown>[]) => times.map(({ Status }) => Status);
/**
 * Takes the last OK because a page may show several at once. With none at all, getAllByRole
 * throws, so a missing button cannot pass for an enabled one.
 */
const okButton = () => screen.getAllByRole<HTMLButtonElement>('button', { name: 'OK' }).at(-1);
/**
 * A change event sets the whole value at once, so it replaces the earlier text and does not add to
 * it.
 */
const type = (box: HTMLElement, value: string) => fireEvent.change(box, { target: { value } });

type App = Awaited<ReturnType<typeof inTheField>>;
/**
 * The model gets the same job at every call, so its status stays as given even after a choice has
 * been made.
 */
const modelOf = (app: App, given: AssignmentForStatus) => new app.StatusChangeModel(() => given);
/**
 * Waiting changes without an element status add nothing to the list, so only status changes are
 * compared, in their order.
 */
const keptStatuses = async (app: App, number: number) =>
  (await app.waiting(number)).flatMap(({ entityMap }) => entityMap.ServiceAssignmentElement?.Status ?? []);

test('the menu offers what may follow, without a tap reaching the card, and the button shows the change at once', async () => {
  const app = await inTheField();
  // React passes a click up the component tree, even out of a portal, so taps in the menu's dialog
  // could reach this handler, too.
  const onCard = vi.fn();
  const card = (given: AssignmentForStatus) => (
    // biome-ignore lint/a11y/useKeyWithClickEvents: stands for a card
    <li onClick={onCard}>
      <app.AssignmentButton assignment={given} />
    </li>
  );
  const { rerender, container } = render(card(job(2, 'Dispatched')));
  await press('Assigned');
  const entries = within(screen.getByRole('dialog')).getAllByRole('button');
  expect(entries.map(({ textContent }) => textContent)).toEqual([
    'Start travel',
    'Arrive on site',
    'Start work',
    'Defer',
    'Decline',
    'Give to a colleague',
  ]);
  await press('Start travel');
  await press('OK');
  await read('Travelling');
  expect([await keptStatuses(app, 2), onCard.mock.calls]).toEqual([['141'], []]);

  // The owner has the last word, also when it comes back to the status of before.
  for (const [status, shown, hasMenu] of [
    ['TravelStopped', 'Travel paused', true],
    ['Dispatched', 'Assigned', true],
    ['WorkApprovedByCustomer', 'Completed', false],
    ['CancelledNotification', 'Cancelled', false],
    ['NO_STATUS', '', false],
  ] as const) {
    // Rerendering keeps the same button, which still shows its own "Travelling" from the choice
    // above. Each new status from outside must replace that, even "Dispatched", which the button
    // had at the start.
    rerender(card(job(2, status)));
    expect([container.textContent, Boolean(screen.queryByRole('button'))]).toEqual([shown, hasMenu]);
  }
});

test('two quick choices make one change, on whichever button of the job', async () => {
  const app = await inTheField({ settings: UNASKED });
  // Two models for one job stand for two buttons, so a guard held inside a single model would not
  // be enough.
  const [one, other] = [modelOf(app, job(2, 'Assigned')), modelOf(app, job(2, 'Assigned'))];
  // All three calls begin before any has finished. The first one wins with 141, and the arrival
  // chosen on the other button is dropped.
  await Promise.all([
    one.choose('TravelStarted'),
    one.choose('TravelStarted'),
    other.choose('ArrivedOnSite'),
  ]);
  // The model's job still says "Assigned", yet the repeated choice must not add a second 141 after
  // the first has been kept.
  await one.choose('TravelStarted');
  expect(await keptStatuses(app, 2)).toEqual(['141']);
});

test('an approval needs the signatures of the technician and the customer', async () => {
  const app = await inTheField();
  for (const [technician, message] of [
    [null, "Your signature is still needed, and so is the customer's."],
    [other(1), "The customer's signature is still needed."],
  ] as const) {
    // With null both signatures are missing; with other(1) the technician's is there and only the
    // customer's is asked for.
    const unsigned = job(4, 'WorkCompleted', { listedSignatures: { technician } });
    const end = modelOf(app, unsigned).choose('WorkApprovedByCustomer');
    await read(message);
    await press('Close');
    await end;
  }
});

test('work starts only at the equipment with the right tag', async () => {
  const app = await inTheField({ settings: { ...UNASKED, scanassettagmandatory: 'true' } });
  // This equipment has no tag to compare with, so the start ends with a message and no field to
  // type in.
  const untagged = modelOf(app, job(8, 'Assigned', { equipmentId: equipment(4) })).choose('WorkStarted');
  await read(
    'Work on this equipment starts with its asset tag, but it has none. Ask the office to enter one.',
  );
  await press('Close');
  await untagged;

  const end = modelOf(app, job(2, 'Assigned')).choose('WorkStarted');
  const box = await screen.findByLabelText(/^Scan or type the asset tag/);
  type(box, 'TAG-0008');
  await press('Confirm');
  // getByText throws when nothing matches, so this line is a check: the wrong tag brings a
  // question and leaves the dialog open for another try.
  screen.getByText(/Are you at the right one/);
  type(box, 'm-70-1188 '); // as a phone's keyboard suggests it
  await press('Confirm');
  await end;
  // Only the start with the matching tag arrives, as 145; the job at the untagged equipment sends
  // nothing.
  expect([statuses(await app.arrived(2)), await app.arrived(8)]).toEqual([[145], []]);
});

// Either setting alone is enough to make a closed check block the start. Only with both off does
// the work start without it, and 145 arrives.
test.each([
  ['true', 'false', []],
  ['false', 'true', []],
  ['false', 'false', [145]],
])(
  'a safety check that is closed (mandatory: %s, again after a failure: %s)',
  async (mandatory, again, arrives) => {
    // Only the date setting of UNASKED is repeated. Its inspectionsSkillCodes stays unset in this
    // test, where the safety check has to appear.
    const app = await inTheField({
      settings: {
        hidedatepickeronstatuschange: 'true',
        reportingsafetyinspectionmandatory: mandatory,
        reportsafetyinspectionagaintaskfailed: again,
      },
    });
    const end = modelOf(app, job(2, 'ArrivedOnSite')).choose('WorkStarted');
    await read(/^Voltage at the isolator/);
    await press('Cancel');
    await end;
    expect(statuses(await app.arrived(2))).toEqual(arrives);
  },
);

test('while nobody knows the settings, no status changes unless the technician wants that', async () => {
  const app = await inTheField({ settings: UNASKED });
  const { NavigationActionCreator } = await import('tavrin-common/actions/NavigationActionCreator');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  const failure = { kind: 'error', status: 500, text: 'Broken' } as const;
  // Ordered without "times", unlike the failure in the next test, so the later fetch of the
  // settings gets through.
  app.server.failures.order({ on: 'GetFieldServiceSetting', failure });
  dispatch('PREFETCH_STARTED');
  await app.during(NavigationActionCreator.fetchFieldServiceSettings('WAIT_FOR_NETWORK'));
  // "No" has to come first: both rounds share one app, and a 141 kept by "Yes" would still be
  // there in the other round.
  for (const [answer, kept] of [
    ['No', []],
    ['Yes', ['141']],
  ] as const) {
    const end = modelOf(app, job(2, 'Assigned')).choose('TravelStarted');
    await read(/Without them there is no safety check/);
    await press(answer);
    await end;
    expect(await keptStatuses(app, 2)).toEqual(kept);
  }
  // Once the settings are read, the arrival goes through with no question to answer, and 144
  // follows the 141 from before.
  await app.during(NavigationActionCreator.fetchFieldServiceSettings('WAIT_FOR_NETWORK'));
  await modelOf(app, job(2, 'TravelStarted')).choose('ArrivedOnSite');
  expect(await keptStatuses(app, 2)).toEqual(['141', '144']);
});

test('a safety check that cannot be read stops the start, unless the technician goes on knowingly without a network', async () => {
  const app = await inTheField({
    settings: { hidedatepickeronstatuschange: 'true', reportingsafetyinspectionmandatory: 'true' },
  });
  const failure = { kind: 'error', status: 500, text: 'Oops' } as const;
  // The failure lasts for the whole test, so the two attempts differ only in the connection.
  app.server.failures.order({ on: '/GetSafetyTasks', times: 'always', failure });
  const start = () => modelOf(app, job(2, 'ArrivedOnSite')).choose('WorkStarted');
  const online = start();
  await read(/could not be read/);
  await press('Close');
  await online;
  // With a network the message can only be closed. Without one it becomes a question, and "Yes"
  // lets the work start.
  app.device.setConnection('none');
  const offline = start();
  await read(/Start the work without it/);
  await press('Yes');
  await offline;
  app.device.setConnection('wifi');
  // A single 145 shows that the attempt made online left nothing behind to be sent later.
  expect(statuses(await app.arrived(2))).toEqual([145]);
});

test('a hand-back is confirmed with another technician and a reason, and sent at once', async () => {
  const app = await inTheField();
  const end = modelOf(app, job(8, 'Assigned')).choose('ToBeReassigned');
  await pick('Reason', 'Other skill needed');
  const reason = screen.getByLabelText<HTMLTextAreaElement>('Text for the office');
  // The picked reason is put before the text, but on its own it does not enable OK.
  expect([reason.value, okButton()?.disabled]).toEqual(['Other skill needed: ', true]);
  fireEvent.click(screen.getByRole('combobox', { name: 'Technician' }));
  // The technician who hands the job back is not among those offered.
  expect(screen.queryByRole('option', { name: 'Mara Lind' })).toBeNull();
  fireEvent.click(screen.getByRole('option', { name: 'Jonas Berg' }));
  type(reason, 'Other skill needed: Welding');
  // A new reason replaces the old one at the front and keeps what was typed behind it.
  await pick('Reason', 'Part missing');
  expect(reason.value).toBe('Part missing: Welding');
  // "Part missing: " has 14 characters, so this text is exactly 60 long. "Other skill needed: "
  // has 20, which would make 66, so the reason is left out and the 46 typed characters stay.
  type(reason, `Part missing: ${'x'.repeat(46)}`);
  await pick('Reason', 'Other skill needed');
  expect(reason.value).toBe('x'.repeat(46)); // with the longer reason, some of it would be cut off
  // A colon left over from the reason counts as no text, just like an empty field.
  for (const nothing of ['', ': ']) {
    type(reason, nothing);
    expect(okButton()?.disabled).toBe(true);
  }
  // One character more than the 60 that are stored: the field keeps all 61, and the server gets
  // the first 60. The reason itself still arrives as a code, that of the last pick.
  type(reason, 'x'.repeat(61));
  await pick('Reason', 'Part missing'); // what was typed stays
  await pick('Reason', 'Other skill needed');
  await press('OK');
  await end;
  expect(statuses(await app.arrived(8))).toEqual([119]);
  expect(app.onServer('ServiceAssignmentElement', element(8))?.CRMUserID).toBe(jonas);
  expect(app.onServer('ServiceAssignment', assignment(8))).toMatchObject({
    TransactionReasonCODE: code(103),
    TransactionReasonText: 'x'.repeat(60),
  });
});

// In the first row, 0 means that no valid finish is chosen, and the job ends on the 16th. In the
// second, the finish is set to the 17th and stays there.
test.each([
  ['its length stays', 0, 16],
  ['unless its finish is chosen, too', 17, 17],
])('a deferral may move the plan, but not to an earlier start; %s', async (_, chosen, finish) => {
  const app = await inTheField();
  const plan = { plannedStartDate: '2026-01-14T08:00:00', plannedFinishDate: '2026-01-14T09:30:00' };
  const end = modelOf(app, job(8, 'Assigned', plan)).choose('Deferred');
  await pick('Reason', 'Part missing');
  // Each field opens a dialog of its own name, and searching inside it keeps its OK apart from
  // that of the deferral. The days used, 12 to 18, occur once in a month's view, so getByText
  // finds exactly one.
  async function choose(name: string, day: number): Promise<void> {
    fireEvent.click(screen.getByRole('combobox', { name }));
    fireEvent.click(within(screen.getByRole('dialog', { name })).getByText(String(day)));
    fireEvent.click(within(screen.getByRole('dialog', { name })).getByText('OK'));
  }
  await choose('New start', 13);
  screen.getByText(/^Choose a start that is not before the planned one: January 14, 2026/);
  expect(okButton()?.disabled).toBe(true);
  await choose('New start', 16);
  // A finish on the 12th lies before the start on the 16th. The fault is marked at the finish, not
  // at the start, and OK stays disabled.
  await choose('New finish', 12);
  const marked = (name: string) => screen.getByRole('combobox', { name }).getAttribute('aria-invalid');
  expect([marked('New start'), marked('New finish'), okButton()?.disabled]).toEqual([null, 'true', true]);
  if (chosen) await choose('New finish', chosen);
  await choose('New start', 18); // takes the finish along
  // The way over the 18th and back must not change the length. Without a chosen finish the job
  // runs from 08:00 to 09:30 on the 16th, the planned hour and a half; with one, it still ends on
  // the 17th at 09:30.
  await choose('New start', 16);
  await press('OK');
  await end;
  await app.arrived(8);
  // Here the reason is enough without typed text, and it is stored without the colon.
  expect(app.onServer('ServiceAssignment', assignment(8))).toMatchObject({
    AssignmentPlannedStartDATE: Date.UTC(2026, 0, 16, 8),
    AssignmentPlannedFinishDATE: Date.UTC(2026, 0, finish, 9, 30),
    TransactionReasonText: 'Part missing',
  });
});

test.each([
  ['Yes', 0],
  ['No', 1],
])('going back to the arrival while labour time runs: %s keeps %i reports', async (answer, reports) => {
  const app = await inTheField({ settings: { ...UNASKED, autoreporttime: 'true', syncPointsStatus: '' } });
  const model = modelOf(app, job(2, 'Assigned'));
  // With autoreporttime on, this start also begins a labour time report, which the step back to
  // the arrival then finds still running.
  await model.choose('WorkStarted');
  const end = model.choose('ArrivedOnSite');
  await read(/still running: .*, Mara Lind/);
  await press(answer);
  await end;
  // Both answers keep the two status changes; the answer decides only whether the time report
  // stays.
  expect(await keptStatuses(app, 2)).toEqual(['145', '144']);
  expect(await app.LocalCache.getServiceAssignmentReportedTime(assignment(2))).toHaveLength(reports);
});

/** A tablet whose agenda holds the jobs 2 and 8, with the travel to job 8 started. */
async function withTravelStarted(AllowParallelOperation: string, features = {}) {
  const app = await inTheField({
    features,
    settings: { ...UNASKED, AllowParallelOperation, syncPointsStatus: '' },
  });
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  const { Dispatcher } = await import('../base/dispatch/Dispatcher');
  const { CalendarFilterStore } = await import('../base/state/CalendarFilterStore');
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  // Fills the agenda with both jobs. The description of job 8, "Door sticks", is what the refusal
  // below uses to name the job under way.
  Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_FOR_ITEM_UPDATE_UPDATE', {
    layout: layoutOf(['ServiceAssignment.Description']),
    filter: {
      MainTableID: 'TABLE',
      FilterRow: [rowOf(assignment(2), ['Pump leaks']), rowOf(assignment(8), ['Door sticks'])],
    },
    maxChangeStatusList: [],
  });
  await modelOf(app, job(8, 'Assigned')).choose('TravelStarted');
  // The travel must be listed as a change before a test goes on; otherwise a second start could
  // run before the first one is known.
  await vi.waitFor(() => expect(CalendarFilterStore.getMaxChangeStatusList()).toHaveLength(1));
  return app;
}

test('where only one job may run, a second start is refused', async () => {
  const app = await withTravelStarted('0');
  const end = modelOf(app, job(2, 'Assigned')).choose('WorkStarted');
  await read(
    'Another job that you began on this device is still under way: Door sticks. First choose "Pause travel" there.',
  );
  await press('Close');
  await end;
  expect(await keptStatuses(app, 2)).toEqual([]);
});

test('while nobody knows whether several jobs may run, the technician is asked to stop the other one', async () => {
  const app = await withTravelStarted('1');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  const { ReportingSettingsLocalStorage } = await import(
    'tavrin-common/common/storage/ReportingSettingsLocalStorage'
  );
  // Done only after the travel has started, so that start still ran with known settings. From here
  // on the "1" no longer decides, and the technician is asked.
  ReportingSettingsLocalStorage.settings.clear();
  dispatch('DAY_FACT_NOT_READ', { fact: 'reporting' });
  const end = modelOf(app, job(2, 'Assigned')).choose('WorkStarted');
  await read(/Pause it and start this one/);
  await press('No');
  await end;
  expect(await keptStatuses(app, 2)).toEqual([]);
});

test('that setting counts only with its feature', async () => {
  // The "0" that leads to a refusal above has no effect with the feature off: job 2 starts, and
  // job 8 gets no stop.
  const app = await withTravelStarted('0', { ControlToStartOrReportTimeForMultipleOperations: false });
  await modelOf(app, job(2, 'Assigned')).choose('WorkStarted');
  expect([await keptStatuses(app, 8), await keptStatuses(app, 2)]).toEqual([['141'], ['145']]);
});

test('with the other setting, a second start stops the first one, if the technician agrees', async () => {
  const app = await withTravelStarted('2');
  const model = modelOf(app, job(2, 'Assigned'));
  // "No" must leave both jobs as they are and the model ready for another try. "Yes" then adds 142
  // to job 8 and 145 to job 2, once each.
  for (const answer of ['No', 'Yes']) {
    const end = model.choose('WorkStarted');
    await press(answer);
    await end;
  }
  expect([await keptStatuses(app, 8), await keptStatuses(app, 2)]).toEqual([['141', '142'], ['145']]);
});

test('a time report gets the status that it needs, and is not saved when that start is cancelled', async () => {
  const app = await withTravelStarted('2');
  // No dialog is answered here, so with true as second argument the other job is stopped without a
  // question. Job 3 has the needed status already and gets no change.
  expect(await modelOf(app, job(3, 'WorkStarted')).startForTimeReport('WorkStarted', true)).toBe(true);
  expect([await keptStatuses(app, 8), await keptStatuses(app, 3)]).toEqual([['141', '142'], []]);

  const model = modelOf(app, job(2, 'Assigned'));
  // Set while the app is running, so the model has to read this setting at the time of the start.
  localStorage.setItem('application_settings', '{"scanassettagmandatory":"true"}');
  const cancelled = model.startForTimeReport('WorkStarted', false);
  await press('Cancel');
  expect(await cancelled).toBe(false);
  // Travel needs no asset tag, so it succeeds with the same model. The single 141 shows that the
  // cancelled start kept no 145.
  expect(await model.startForTimeReport('TravelStarted', false)).toBe(true);
  expect(await keptStatuses(app, 2)).toEqual(['141']);
});
