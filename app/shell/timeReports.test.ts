// What the app makes of a time report besides what was typed, by its own buttons.
import { assignment, code, element, elementValue, timeReport } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import type { DemoServer } from 'tavrin-server/server';
import type { Fields } from 'tavrin-server/store/Table';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import {
  answerAll,
  cardOf,
  choose,
  goHome,
  goTo,
  openTab,
  refresh,
  reportHours,
  save,
  tapStatus,
  typeHours,
} from './testing/day/hands';
import { allowAnyTime } from './testing/day/hours';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

/**
 * Loaded once and handed to each `Day.begin` below. The tests are registered after this await, so
 * a failure to load fails the whole file and not a single test.
 */
const app = await loadApp();

test('travel that becomes labour needs hours of labour, and no longer counts as travel', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 3, 'Time');
  await page.press('Travel, hours');
  // The existing report is changed, not a new one added. Its hours stand in the travel column, so
  // the labour column is still empty when Save is pressed first.
  await page.pick('Type', 'Labor, hours');
  await page.press('Save');
  // The whole list is compared, so the missing labour time has to be the one thing that the app
  // says.
  expect(await answerAll(page)).toEqual([expect.stringContaining('star: Labor time')]);
  // The digits after the point are minutes: 2.30 is 2 h 30 min, which the office gets as 2 + 30/60
  // = 2.5 hours.
  await page.enter('Labor time', '2.30');
  await save(page);
  await day.pass(2);
  // It is read under the key of the former travel report, so the same record must have changed its
  // type. The null matters as much as the 2.5: travel hours left behind would count twice.
  expect(server.store.table('ServiceAssignmentReportedTime').get(timeReport(1))).toMatchObject({
    TimeReportLineType: 31,
    LaborRunTimeHrs: 2.5,
    TravelTimeHrs: null,
  });
});

test('a type of time that cannot be reported now says so as it is chosen', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  const refusal = 'only while you travel';
  await openTab(page, 3, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Travel, start and finish');
  await page.see(refusal);
  await page.pick('Type', 'Travel, hours');
  // The refusal was seen just before, so its disappearance is due to the second choice. A type
  // that can be reported has to clear the message without a save.
  await page.until('no refusal', () => !page.text().includes(refusal));
});

test('hours that wait for their step say why they cannot be changed', async () => {
  const { page } = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { timereportstravellabor: 'false' },
  });
  await openTab(page, 2, 'Time');
  await reportHours(page, '2');
  await page.press('Labor, hours');
  await page.see('Not sent yet. To change it now, delete it');
});

test('own hours in the time log are not called unreadable while the server is still asked about them', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await openTab(page, 2, 'Time');
  // This means 11 minutes, not 0.11 of an hour, which is why the row is looked up by "11 min"
  // below.
  await reportHours(page, '0.11');
  await day.pass(2);
  await goHome(page);
  await goTo(page, 'Time Log');
  // From here on each request waits two seconds of the device's time before it goes out. This is
  // set after the list has been opened, so that the delay falls on the opening of the single
  // report.
  day.network = (request, send) => device.wait(2_000).then(() => send(request));
  await page.tap('hours', () => page.all('button').find((row) => page.text(row).includes('11 min')));
  await page.see('Labor time');
  // The wait for "Labor time" comes first. Without it, a page that shows nothing yet would pass
  // this check as well.
  expect(page.text()).not.toContain('Not everything here could be read');
});

test('hours that the office has approved stay as they are in the time log', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await goTo(page, 'Time Log');
  await page.tap('hours', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('Approved')),
  );
  await page.see('Handed in. If something is wrong, ask the office to correct it.');
  expect(page.named('button', 'Edit')).toBeUndefined();
});

test('whoever keeps the time as a draft for which a sign-off waits reads that the job stays open', async () => {
  const { page } = await Day.begin(1, app, {
    screen: 'tablet',
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true, HandlingFutureTimeInterval: true },
    settings: {
      timereportingpriortooperationcompletion: '2',
      techniciansignaturemandatory: 'false',
      customersignaturemandatory: 'false',
    },
    prepare: (server) => fileReport(server, 5),
  });
  await tapStatus(page, 5, 'Sign off the job');
  // The order counts: "Enter time" belongs to what follows once the first question has been
  // answered with OK.
  for (const button of ['OK', 'Enter time']) await page.press(button);
  await page.pick('Type', 'Labor, start and finish');
  await pickHour(page, 'Finish', '09');
  await pickHour(page, 'Start', '07');
  await page.press('Save');
  // The report is not saved yet at this point. The question has to come first, because a draft
  // leaves the sign-off waiting and the job open.
  await page.see('Keep it as a draft, and send it yourself later? The job stays open');
});

test('the job beside new hours says whose they are, and has no buttons that do nothing', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await openTab(page, 3, 'Time');
  // Counts the buttons that are direct children of a card and have no title.
  const leading = () => page.all('.entity-card > button:not([title])').length;
  // The four found here prove that the selector matches something. Otherwise the 0 expected
  // further down would also hold for a selector that matches nothing.
  expect(leading()).toBe(4);
  await page.press('Add');
  await page.see('Labor time');
  expect([leading(), page.text()]).toEqual([0, expect.stringContaining('Northgate Dairy')]);
});

test('work that is taken up again in the minute in which it was stopped is proposed from then on', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { usehourfortimereporting: 'false' } });
  const { page } = day;
  // No time is passed between the three steps, so travel, arrival and work all begin around 8:00,
  // when the day starts.
  for (const status of ['Start travel', 'Arrive on site', 'Start work']) await choose(page, 2, status);
  await day.pass(30);
  // Both steps are made without time passing in between, so the pause has no length: the work
  // stops and starts again at 8:30. After 20 more minutes the proposal must run from 8:30 to 8:50,
  // and not from the first start at 8:00.
  for (const status of ['Pause work', 'Start work']) await choose(page, 2, status);
  await day.pass(20);
  await openTab(page, 2, 'Time');
  await page.press('Add');
  await page.see('8:30 AM');
  // `\D+` lets no digit pass, so the two times have to be the first ones after "Start", with
  // nothing but the name of the month and labels between them.
  expect(page.text()).toMatch(/Start\D+5, 2026 8:30 AM\D+5, 2026 8:50 AM/);
});

test('work that takes the place of other work ends that when it begins, and not before its start is certain', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', AllowParallelOperation: '2' },
  });
  const { page } = day;
  await choose(page, 2, 'Start travel');
  // It is 11:00 now, which leaves room to date the start of the other job back to 10 further down.
  await day.pass(180);
  await tapStatus(page, 1, 'Start travel');
  await page.press('Yes');
  // Yes agrees that the other work ends, and Cancel then leaves the question for the time of the
  // start. With no start settled, nothing may have changed for the first job.
  await page.press('Cancel');
  // Lets whatever is still under way finish, so that a change which comes late is not missed by
  // the check.
  await page.idle();
  expect(page.text(cardOf(page, assignment(2)))).toContain('Travelling');

  await tapStatus(page, 1, 'Start travel');
  await page.press('Yes');
  // The start is put at 10 although it is past 11. The travel of the other job has to end at that
  // chosen time, and not at the moment of the tap.
  await page.pick('Hour', '10');
  await answerAll(page);
  await openTab(page, 2, 'Time');
  // The text stops after "10:0" on purpose: the last digit of the minute is left open, so 10:00 to
  // 10:09 all match.
  await page.see('8:00 AM | January 5, 2026 10:0');
});

const HOUR_MS = 3_600_000;
/**
 * 8:00 on January 5, 2026, since `Date.UTC` counts months from 0. The page shows the same clock
 * time: a report from MORNING + 30 minutes reads "8:30 AM".
 */
const MORNING = Date.UTC(2026, 0, 5, 8);
/**
 * Gives the reports of everybody on the job, not just the technician's own. `toMatchObject` on
 * this list also checks its length, so a surplus report fails the test.
 */
const reportsOf = ({ store }: DemoServer, job: number) =>
  store.table('ServiceAssignmentReportedTime').where({ ServiceAssignmentID: assignment(job) });
/** Lets the office have a report by start and stop, from the colleague unless somebody else is named. */
const report = (server: DemoServer, job: number, from: number, to: number | null, more: Fields = {}) =>
  server.store.table('ServiceAssignmentReportedTime').save({
    PrimaryKey: server.newId(),
    ServiceAssignmentID: assignment(job),
    TechnicianCRMUserID: jonas,
    TimeReportLineType: 32,
    Status: 10,
    ActualStartDATE: from,
    ActualFinishDATE: to,
    ...more,
  });

/**
 * Without a minute, the one that the picker shows stays as it is. Opened at 9:02 with the hour 08
 * picked, it gives 8:02, so a test that needs full hours has to pass "00" or begin on the hour.
 */
async function pickHour(page: Page, field: string, hour: string, minute?: string): Promise<void> {
  await page.tap(field, () => page.named('[role=combobox]', field));
  if (minute) await page.pick('Minute', minute);
  await page.pick('Hour', hour);
  await page.press('OK');
}
/** Types time by start and stop, each given by its hour. */
async function typeSpan(
  { page }: Day,
  job: number,
  hours: readonly [string, string],
  kind = 'Labor',
): Promise<void> {
  // Leaves the form open and unsaved. The caller decides how to go on: with `save`, or with Save
  // and its own handling of the questions that follow.
  await openTab(page, job, 'Time');
  await page.press('Add');
  await page.pick('Type', `${kind}, start and finish`);
  await pickHour(page, 'Start', hours[0]);
  await pickHour(page, 'Finish', hours[1]);
}

test('a finish before the start is marked until one of the two is changed', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { AllowParallelOperation: '1' } });
  const { page } = day;
  // Moves the clock to 11:00, so that the hours typed below are past, and on the hour because the
  // picker keeps its minute.
  await day.pass(180);
  const marks = () => page.all('[aria-invalid=true]').length;
  await typeSpan(day, 1, ['10', '09']);
  await page.press('Save');
  await answerAll(page);
  // A change to another field must not clear the mark, as the times are still the wrong way round:
  // 10:00 to 9:00.
  await page.pick('Charged to the customer as', 'Night rate');
  expect(marks()).toBe(1);
  await pickHour(page, 'Start', '08');
  // 8:00 to 9:00 is in order, and the mark has to go at once, without another attempt to save.
  expect(marks()).toBe(0);
});

test('labour that is typed for work which starts with it is reported once', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', AllowParallelOperation: '2' },
  });
  const { page } = day;
  await day.pass(180);
  await typeSpan(day, 1, ['08', '09']);
  await page.press('Save');
  // Saving labour also starts the work here, so the app asks when that was before it goes on.
  await page.until('time of the start', () => page.named('[role=combobox]', 'Hour'));
  // The same hour as in the typed report. The time that would be recorded by itself from this
  // start covers the typed 8:00 to 9:00, and this is where a second report could arise.
  await page.pick('Hour', '08');
  expect(await answerAll(page)).toContainEqual(expect.stringContaining('overlaps another time report'));
  // The list is compared as a whole: one row, with the typed times. The warning about the overlap
  // alone would not show that the second report was left out.
  expect(page.all('[data-row]').map((row) => page.text(row))).toEqual([
    expect.stringContaining('January 5, 2026 8:00 AM | January 5, 2026 9:00 AM'),
  ]);
});

test('time that is reported already is named with its job and its times', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { AllowParallelOperation: '1' },
    prepare: (server) => {
      allowAnyTime(server);
      // Half an hour of the technician's own, 8:30 to 9:00 on job 2. The 8:00 to 9:00 typed below
      // overlaps it from either job.
      report(server, 2, MORNING + 30 * 60_000, MORNING + HOUR_MS, { TechnicianCRMUserID: mara });
    },
  });
  await day.pass(180);
  // From job 1 the message has to add the number of the other job. From job 2 itself that would
  // say nothing new, so the sentence ends after the times.
  for (const [job, place] of [
    [1, ', 0004000102 | 10.'],
    [2, '.'],
  ] as const) {
    await typeSpan(day, job, ['08', '09']);
    await day.page.press('Save');
    expect(await answerAll(day.page)).toContainEqual(
      expect.stringContaining(`Reported already: January 5, 2026 8:30 AM to 9:00 AM${place}`),
    );
    // Start and finish are both marked, because a change to either could end the overlap.
    expect(day.page.all('[aria-invalid=true]').length).toBe(2);
    // Drops the refused entry. If it stayed, the second round would not begin from the same state
    // as the first.
    await day.page.press('Cancel');
    await answerAll(day.page);
    await goHome(day.page);
  }
});

test('hours of steps that were pressed late are handed in as they were corrected, and no others', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', enableMandatoryMeterReport: 'false' },
    prepare(server) {
      server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), Status: 140 });
      server.store
        .table('ServiceAssignmentElementValue')
        .save({ PrimaryKey: elementValue(305), ReportedValue: '5' });
      fileReport(server, 5);
    },
  });
  const { page, device } = day;
  await day.pass(240);
  // These 40 seconds and the 30 further down make 70, so a new minute begins on the way. The steps
  // are thus not all confirmed within one minute.
  await device.advance(40_000);
  await choose(page, 5, 'Start travel');
  await choose(page, 5, 'Arrive on site');
  await tapStatus(page, 5, 'Start work');
  await device.advance(30_000); // the picker still shows the minute of the arrival
  await answerAll(page);
  await openTab(page, 5, 'Time');
  // The two spans meet at 9:00 without a gap. The rows exist already, recorded by the steps above,
  // so they are opened and corrected and not added.
  for (const [kind, start, finish] of [
    ['Travel', '08', '09'],
    ['Labor', '09', '11'],
  ] as const) {
    await page.press(`${kind}, start and finish`);
    // The minute is set as well, because the steps were pressed at some minute after 12 and the
    // picker would keep that one.
    await pickHour(page, 'Start', start, '00');
    await pickHour(page, 'Finish', finish, '00');
    await save(page);
  }
  await goHome(page);
  await day.pass(5);
  // `choose` returns what the app said on the way. The corrected times touch at 9:00, and touching
  // must not count as overlapping.
  expect((await choose(page, 5, 'Finish work')).join()).not.toContain('overlaps');
  await day.pass(5);
  // Exactly two reports: 8:00 to 9:00, then 9:00 to 11:00. Had the uncorrected times around noon
  // been sent too, the length of the list would differ.
  expect(reportsOf(day.server, 5)).toMatchObject([
    { TimeReportLineType: 42, ActualStartDATE: MORNING, ActualFinishDATE: MORNING + HOUR_MS },
    { TimeReportLineType: 32, ActualStartDATE: MORNING + HOUR_MS, ActualFinishDATE: MORNING + 3 * HOUR_MS },
  ]);
});

test('travel that is typed while the work runs ends that when it begins', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', AllowParallelOperation: '2' },
  });
  const { page } = day;
  await day.pass(120);
  // The work begins at 10:00, two hours into the day, and runs for 30 minutes before the travel is
  // typed.
  await choose(page, 1, 'Start work');
  await day.pass(30);
  await typeSpan(day, 1, ['08', '09'], 'Travel');
  await save(page);
  const labor = await page.until('labour', () =>
    page.all('[data-row]').find((row) => page.text(row).includes('Labor, start and finish')),
  );
  // The labour ends at 10:30, the moment of the entry. The typed hours of the travel lie before
  // the labour began, so ending it there would put its finish before its start.
  expect(page.text(labor)).toMatch(/10:00 AM \| January 5, 2026 10:30 AM/);
});

test.each(['true', 'false'])(
  'a reset takes back what the technician may still change, and nothing of a colleague (automatic time: %s)',
  async (autoreporttime) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      settings: { autoreporttime },
      prepare(server) {
        // Three reports stand before the reset: one of the colleague, 5:00 to 6:00, and two of the
        // technician's own. Of those, the one with status 20 counts as handed in, and the other,
        // 4:00 to 5:00, may still be taken back.
        report(server, 2, MORNING - 3 * HOUR_MS, MORNING - 2 * HOUR_MS);
        report(server, 2, MORNING - 2 * HOUR_MS, MORNING, { TechnicianCRMUserID: mara, Status: 20 });
        report(server, 2, MORNING - 4 * HOUR_MS, MORNING - 3 * HOUR_MS, { TechnicianCRMUserID: mara });
      },
    });
    const { page, server } = day;
    for (const status of ['Start travel', 'Back to "Assigned"']) {
      await tapStatus(page, 2, status);
      const told = await answerAll(page);
      // The remark about what stays belongs to the reset, so it is not looked for after the first
      // step.
      if (status === 'Back to "Assigned"')
        expect(told).toContainEqual(expect.stringContaining('handed in already stay'));
    }
    await day.pass(5);
    const left = reportsOf(server, 2).map(({ TechnicianCRMUserID, Status }) => [TechnicianCRMUserID, Status]);
    // The technician's own report with status 10 is gone, and the colleague's with the same status
    // is still there. So the reset must look at the owner as well as the status. Whatever the
    // started travel recorded must be gone too.
    expect(left).toEqual([
      [jonas, 10],
      [mara, 20],
    ]);
  },
);

test('two technicians report the same hours of a job', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', AllowParallelOperation: '1' },
    prepare(server) {
      // The colleague's report covers 8:00 to 12:00, and so everything that is reported below on
      // the same job. Parallel work is restricted by the setting, but that must not apply between
      // two people.
      report(server, 1, MORNING, MORNING + 4 * HOUR_MS);
    },
  });
  const { page } = day;
  // An hour passes after each step: the travel runs from 8:00 to 9:00, and it is 10:00 when the
  // labour from 9 to 10 is typed.
  for (const status of ['Start travel', 'Pause travel']) {
    await choose(page, 1, status);
    await day.pass(60);
  }
  await typeSpan(day, 1, ['09', '10']);
  await save(page);
  const shown = page.all('[data-row]').map((row) => page.text(row));
  // The colleague's report, the travel and the typed labour.
  expect(shown).toHaveLength(3);
  expect(shown.join()).toMatch(/8:00 AM \| January 5, 2026 9:00 AM/);
});

test('whoever began before the planned start can say so, and change it later', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { AllowParallelOperation: '1' } });
  const { page, server } = day;
  await choose(page, 2, 'Start travel'); // planned for 9:30
  // The 62 minutes bring the clock to 9:02. The picker keeps that minute, so the hours 08 and 09
  // become 8:02 and 9:02.
  await day.pass(62);
  await typeSpan(day, 2, ['08', '09']);
  await save(page);
  await page.press('Labor, start and finish');
  await page.pick('Charged to the customer as', 'Night rate');
  await save(page);
  await page.press('Send');
  await day.pass(5);
  // 120,000 ms are the two minutes of 8:02. The single entry shows that the later change of the
  // charge went into the same report and did not add another.
  expect(reportsOf(server, 2)).toMatchObject([
    { ActualStartDATE: MORNING + 120_000, LabourChargeCODE: code(432) },
  ]);
});

test.each(['0', '2'])(
  'a rejected report of finished work is corrected without starting that again (parallel work: %s)',
  async (AllowParallelOperation) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      settings: { AllowParallelOperation },
      // `void` drops the saved record that `report` returns, so that `prepare` gives nothing back.
      prepare: (server) =>
        void report(server, 4, MORNING - 3 * HOUR_MS, MORNING - 2 * HOUR_MS, {
          TechnicianCRMUserID: mara,
          TimeReportMode: 2,
          TimeSuffix: 7,
          Status: 15,
        }),
    });
    const { page, server } = day;
    // Remembered before anything is touched, so that the last check compares with the real state
    // and needs no number of its own.
    const before = server.store.table('ServiceAssignmentElement').get(element(4))?.Status;
    await openTab(page, 4, 'Time');
    await page.tap('row', () => page.all('button').find((row) => /Labor.*Rejected/.test(page.text(row))));
    await page.idle();
    await page.tap('Finish', () => page.named('[role=combobox]', 'Finish'));
    // The report ran from 5:00 to 6:00, and the finish is moved to 5:15.
    await page.pick('Minute', '15');
    await page.pick('Hour', '05');
    await page.press('OK');
    await page.press('Save');
    await answerAll(page);
    await day.pass(5);
    // Found by its suffix, as the job may have other reports. 900,000 ms are 15 minutes after the
    // start at 5:00.
    expect(reportsOf(server, 4).find(({ TimeSuffix }) => TimeSuffix === 7)).toMatchObject({
      ActualFinishDATE: MORNING - 3 * HOUR_MS + 900_000,
    });
    expect(server.store.table('ServiceAssignmentElement').get(element(4))?.Status).toBe(before);
  },
);

test('a labour line has its status at once, whether its times or its hours count', async () => {
  const features = { EnhancedTimeReporting: false };
  const { device, page } = await Day.begin(1, app, { screen: 'phone', features });
  await openTab(page, 3, 'Labor');
  await page.press('Add');
  await page.idle();
  // The network goes once the form is open, so the new line has to get its status on the device,
  // without an answer from the server.
  device.setConnection('none');
  await page.enter('Quantity', '2');
  await page.press('Save');
  await page.press('Hours');
  await page.until('row', () => page.all('[data-row]').some((row) => page.text(row).includes('Hours 2')));
  expect(page.text()).not.toContain('No status');
});

/**
 * Each call begins a new day, so the tests that use it share the same settings but no state.
 */
const begin = () =>
  Day.begin(1, app, { screen: 'phone', features: { CacheAndDraftsInTimeLogSummaryScreen: true } });

async function choosePart(page: Page, index: number): Promise<void> {
  const choice = page.all('[name=subFilter]')[0] as HTMLSelectElement;
  choice.selectedIndex = index;
  // The event has to be of the class that belongs to the page's own window, which need not be the
  // global one of the test. An event of another window can be refused by `dispatchEvent`.
  const { Event } = choice.ownerDocument.defaultView as unknown as typeof globalThis;
  // Setting `selectedIndex` from a script fires no event by itself, so the app would not notice
  // the choice. It bubbles to reach listeners further up in the page as well.
  choice.dispatchEvent(new Event('change', { bubbles: true }));
  await page.idle();
}

test.each(['ServiceAssignmentReportedTime.Status <> 99', 'ServiceAssignment.IsDeleted = 0'])(
  'a time report that is deleted without a network leaves the time log of reports with %s',
  async (condition) => {
    const day = await begin();
    const { page } = day;
    day.network = async (request, send) => {
      const answer = await send(request);
      // Every other request passes unchanged. For this one the body is read here, which can be
      // done once, so a new response is built for the app.
      if (!request.url.includes('/FilterTest/Query')) return answer;
      const { Query } = (await answer.json()) as { Query: string };
      const where = Query.includes('ReportedTime') ? ` WHERE ${condition}` : '';
      // The condition goes before the first " ORDER BY", or to the end where there is none: "…
      // FROM a ORDER BY b" becomes "… FROM a WHERE condition ORDER BY b". `$1` puts the matched
      // words back. A query without reported time gets an empty addition.
      return Response.json({ Query: Query.replace(/( ORDER BY|$)/, `${where}$1`) });
    };
    const isListed = () => page.all('[data-row]').some((row) => page.text(row).includes('Travel, hours'));
    await goTo(page, 'Time Log');
    // The row must be there first, or its absence at the end would prove nothing.
    expect(isListed()).toBe(true);
    await goHome(page);
    await openTab(page, 3, 'Time');
    await page.press('Travel, hours');
    await page.idle();
    day.device.setConnection('none');
    await page.press('Delete');
    await answerAll(page);
    await goHome(page);
    await goTo(page, 'Time Log');
    expect(isListed()).toBe(false);
  },
);

test('what is only entered is not listed as waiting for approval', async () => {
  const day = await begin();
  const { page } = day;
  await goTo(page, 'Time Log');
  // The list is opened once while there is still a network, before the same choice is made without
  // one.
  await choosePart(page, 1);
  await page.idle();
  await goHome(page);
  await openTab(page, 2, 'Time');
  await typeHours(page, '0.11');
  day.device.setConnection('none');
  await save(page);
  await goHome(page);
  await goTo(page, 'Time Log');
  await choosePart(page, 1);
  await page.idle();
  // Comparing the texts, and not their number, makes a failure show which row was listed wrongly.
  expect(page.all('[data-row]').map((row) => page.text(row))).toEqual([]);
});

test('time by start and finish stands under the day on which it starts, in its job and among all others', async () => {
  const day = await begin();
  const { page, device } = day;
  const own = () => page.all('[data-row]').findIndex((row) => /Travel, start/.test(page.text(row)));
  // Gives three things in one string: the date on the row in the job, the date on it in the time
  // log, and whether the log is in descending order. "January 5, 2026" has 15 characters, hence
  // the cut.
  const seen = async (): Promise<string> => {
    await goHome(page);
    await openTab(page, 3, 'Time');
    const inJob = page.text(page.all('[data-row]')[own()]);
    await goHome(page);
    await goTo(page, 'Time Log');
    const dates = page.all('[data-row]').map((row) => page.text(row).slice(0, 15));
    // `toSorted` leaves `dates` as it is, so the sorted copy can be compared with it. It sorts as
    // text, which agrees with the calendar just as long as the dates share a month and have
    // one-digit days.
    return [inJob.slice(0, 15), dates[own()], dates.toSorted().reverse().join() === dates.join()].join();
  };
  await day.pass(180);
  device.setConnection('none');
  await typeSpan(day, 3, ['08', '09'], 'Travel');
  await save(page);
  const today = 'January 5, 2026,January 5, 2026,true';
  expect(await seen()).toBe(today);
  device.setConnection('wifi');
  await day.pass(5);
  // The same answer is expected before and after the report was sent, so the place in the list
  // must not depend on whether the server has it yet.
  expect(await seen()).toBe(today);
  device.setConnection('none');
  await goHome(page);
  await openTab(page, 3, 'Time');
  await page.press('Travel, start and finish');
  // The start moves first. The other way round, the finish would lie a day before the start in
  // between.
  for (const field of ['Start', 'Finish']) {
    await page.tap(field, () => page.named('[role=combobox]', field));
    await page.press('Sunday, January 4, 2026');
    await page.press('OK');
  }
  await save(page);
  expect(await seen()).toBe('January 4, 2026,January 4, 2026,true');
});

test.each<[how: string, row: string, handIn: (page: Page) => Promise<unknown>]>([
  [
    'at the end of the work',
    '1 h 45 min',
    async (page) => {
      await choose(page, 2, 'Start work');
      await openTab(page, 2, 'Time');
      // 1.45 is 1 h 45 min, the text by which the row is found later. The next case works alike:
      // 2.15 gives "2 h 15 min".
      await reportHours(page, '1.45');
      await goHome(page);
      await choose(page, 2, 'Finish work');
    },
  ],
  [
    'once they are corrected',
    '2 h 15 min',
    async (page) => {
      await openTab(page, 3, 'Time');
      await page.press('Rejected');
      await page.enter('Labor time', '2.15');
      await save(page);
    },
  ],
])(
  'hours that were handed in %s are the office’s in the time log without a network',
  async (_, row, handIn) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      prepare(server) {
        allowAnyTime(server);
        fileReport(server, 2);
      },
    });
    const { page } = day;
    await day.pass(2);
    await handIn(page);
    // Time for the hours to reach the office. The network goes after that, so the time log has to
    // know by itself that they are handed in.
    await day.pass(2);
    day.device.setConnection('none');
    await goHome(page);
    await goTo(page, 'Time Log');
    // Looked up anew at each use, because the page may draw its rows again once one has been
    // opened.
    const own = () => page.all('[data-row] button').find((each) => page.text(each).includes(row));
    await page.tap('its row', own);
    await page.see('ask the office to correct it');
    expect([page.text(own()), page.named('button', 'Edit')]).toEqual([
      expect.stringContaining('Handed in'),
      undefined,
    ]);
    // `closest` gives null where nothing matches, and `?? undefined` turns that into the value
    // that `text` takes. The `$` wants "Sent" at the very end of the row.
    expect(page.text(own()?.closest('[data-row]') ?? undefined)).toMatch(/ Sent$/);
  },
);

test('no step is dated before the last one, also where the office alone knows of that', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', prepare: allowAnyTime });
  for (const place of ['agenda', 'job']) {
    if (place === 'job') await openTab(page, 3, 'Details');
    // In the agenda the search keeps to the card of this job, since other jobs have a status
    // button too. On the page of the job the whole body will do.
    const card = () => (place === 'agenda' ? cardOf(page, assignment(3)) : page.body);
    await page.tap('status', () => page.all('button.status', card())[0]);
    await page.press('Pause work');
    await page.press('Sunday, January 4, 2026');
    await page.see(
      'The earliest that can be chosen is January 5, 2026 7:35 AM. Was it earlier? Enter the hours',
    );
    // Leaves without making the step, so that the second place meets the job in the same state.
    await page.press('Cancel');
  }
});

test('no step is dated before that of another device, though this one has made the same earlier', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', prepare: allowAnyTime });
  const { page, server } = day;
  for (const step of ['Pause work', 'Start work']) {
    await tapStatus(page, 3, step);
    await answerAll(page);
  }
  await day.pass(20);
  // 8:15 lies between this device's own steps around 8:00 and the present, 8:20. The limit must
  // follow this later step and not the device's own.
  const StatusChangeDATE = Date.UTC(2026, 0, 5, 8, 15);
  server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(3), StatusChangeDATE });
  // Until this refresh the app cannot know of the step that was saved on the server.
  await refresh(day);
  await tapStatus(page, 3, 'Pause work');
  await page.press('Sunday, January 4, 2026');
  await page.see('The earliest that can be chosen is January 5, 2026 8:15 AM');
});

test.each(['job', 'time log'])('a save alone hands rejected hours in again, in the %s', async (place) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  if (place === 'job') await openTab(page, 3, 'Time');
  else await goTo(page, 'Time Log');
  await page.press('Rejected');
  // From the time log the report opens for reading first, while in the job it opens ready for
  // changes.
  if (place === 'time log') await page.press('Edit');
  // Waits until the box is ticked and can be changed. Nobody ticks it here: rejected hours propose
  // to be handed in again by themselves, and the test relies on that.
  await page.until('tick', () =>
    page.named('input', 'Hand in for approval')?.matches('[type=checkbox]:checked:enabled'),
  );
  // Without a network the report stays on the device for now, so what the page says in between can
  // be seen.
  day.device.setConnection('none');
  await save(page);
  await page.see('To be handed in once');
  expect(page.text()).not.toContain('The gate log says half an hour.');
  day.device.setConnection('wifi');
  await day.pass(1);
  expect(server.store.table('ServiceAssignmentReportedTime').get(timeReport(3))).toMatchObject({
    ForApproval: 1,
    Status: 90,
  });
});

test('rejected hours that are corrected and not handed in yet show so', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await goTo(page, 'Time Log');
  await page.press('Rejected');
  await page.press('Edit');
  await page.enter('Labor time', '0.45');
  // The box is ticked by itself for rejected hours, so this press takes the tick away.
  await page.press('Hand in for approval');
  await save(page);
  await day.pass(3);
  const stored = server.store.table('ServiceAssignmentReportedTime').get(timeReport(3));
  // 0.45 is 45 minutes, and 45/60 = 0.75 hours. The correction is stored, but without being handed
  // in.
  expect(stored).toMatchObject({ LaborRunTimeHrs: 0.75, ForApproval: 0 });
  const isTicked = () => page.named('input', 'Hand in for approval')?.matches(':checked');
  expect(isTicked()).toBe(false);
  await page.press('Edit');
  // Opening the form again must not bring back the tick that rejected hours get by themselves, as
  // the technician has taken it away.
  expect(isTicked()).toBe(false);
});

test('rejected hours whose correction is a draft go on saying why they were rejected', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', prepare: allowAnyTime });
  await openTab(page, 3, 'Time');
  await page.press('Rejected');
  await page.enter('Labor time', '0.45');
  await page.press("Save as draft, don't send yet");
  await save(page);
  await page.see('Saved as draft');
  // A draft has not answered the rejection, so the reason has to stay. Once the hours are to be
  // handed in, it goes.
  await page.see('The gate log says half an hour.');
});

test('rejected hours that were corrected without a network are not called rejected, nor asked about', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare(server) {
      allowAnyTime(server);
      fileReport(server, 3);
      const results = server.store.table('ServiceAssignmentElementValue');
      for (const { PrimaryKey } of results.all()) results.save({ PrimaryKey, ReportedValue: '0' });
    },
  });
  const { page } = day;
  await day.pass(2);
  day.device.setConnection('none');
  await openTab(page, 3, 'Time');
  await page.press('Rejected');
  await page.enter('Labor time', '0.45');
  await save(page);
  await page.see('To be handed in once');
  expect(page.text()).not.toContain('Rejected');
  await goHome(page);
  await goTo(page, 'Time Log');
  await page.see('To be handed in once');
  await goHome(page);
  const asked = (await choose(page, 3, 'Finish work')).join();
  // This shows that the question about open hours did come up. Without it, the two checks below
  // would pass even if nothing had been asked.
  expect(asked).toContain('not handed in for approval yet');
  // 45 min are the corrected hours. They wait for the network, but they are to be handed in, so
  // the question must not list them.
  expect(asked).not.toContain('45 min');
  expect(asked).not.toContain('Rejected hours');
});

test.each([
  ['Rejected', 'Labor time', 'LaborRunTimeHrs'],
  ['Travel, hours', 'Travel time', 'TravelTimeHrs'],
])(
  '%s: hours that were handed in without a network can be taken back before they leave',
  async (row, field, column) => {
    const day = await Day.begin(1, app, { screen: 'tablet', prepare: allowAnyTime });
    const { page, server } = day;
    await openTab(page, 3, 'Time');
    day.device.setConnection('none');
    await page.press(row);
    await page.enter(field, '0.45');
    // A correction of rejected hours hands them in by itself.
    if (row !== 'Rejected') await page.press('Hand in for approval');
    await save(page);
    await page.see('To be handed in once');
    // The saved row is found by its new time, since "Rejected" may no longer stand on it.
    await page.tap('hours', () => page.all('button').find((each) => page.text(each).includes('45 min')));
    // The second press takes the tick away again. The hours are still to be sent, but no longer to
    // be handed in.
    await page.press('Hand in for approval');
    await save(page);
    await page.see('To be sent once you are online');
    day.device.setConnection('wifi');
    await day.pass(3);
    const reports = server.store.table('ServiceAssignmentReportedTime').where({ [column]: 0.75 });
    // One report with 0.75 hours, not handed in. The withdrawal has to replace the first version
    // that waited on the device; if both were sent, the office could end with ForApproval set.
    expect(reports).toMatchObject([{ Status: 10, ForApproval: 0 }]);
  },
);

test('hours that were deleted stay so without a network, though an answer of before still has them', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(2);
  await openTab(page, 2, 'Time');
  // The colon is read like the point: 1 h 30 min.
  await reportHours(page, '1:30');
  await day.pass(2);
  await goHome(page);
  // Fetches the job while it still has the hours, so that the device holds an answer which the
  // deletion below makes out of date.
  await refresh(day, 2);
  await openTab(page, 2, 'Time');
  await page.tap('hours', () =>
    page.all('button').find((button) => page.text(button).includes('1 h 30 min')),
  );
  await page.press('Delete');
  await answerAll(page);
  await day.pass(2);
  await goHome(page);
  // The app can no longer ask, and has to set its own knowledge of the deletion against that older
  // answer.
  day.device.setConnection('none');
  await tapStatus(page, 2, 'Decline');
  // The plain question is expected, as there are no hours left that would stand in the way of
  // declining.
  await page.see('Decline this job?');
});
