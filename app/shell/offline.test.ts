// The whole app, gone through by its buttons on two devices that have downloaded the day. One of them has no network.
import { nextTurn } from 'tavrin-common/core/testing/device';
import { assignment, other } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import { inMenu } from './testing/day/forms';
import {
  answer,
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  goTo,
  openTab,
  refresh,
  reportHours,
  save,
  tapJob,
  tapStatus,
  tapTab,
  typeHours,
} from './testing/day/hands';
import { allowAnyTime } from './testing/day/hours';
import { loadApp } from './testing/day/loadApp';
import type { Page, Screen } from './testing/day/Page';

/**
 * Each job is walked through in both runs. The numbers go through assignment() wherever the key of
 * a record is needed.
 */
const JOBS = [2, 3, 9];
const SEARCHED = 'seal';
/**
 * The device's clock is moved on by this much before a text is read, so that offline and online
 * are both compared after the same wait.
 */
const ANSWER_MS = 2_000;
/** What leads to the server alone. */
const ONLINE = ['Documents', 'Stock of this warehouse', 'Search all warehouses'];
/** The places whose words only the server knows. */
const OF_SERVER = new RegExp(`(${ONLINE.join('|')}|(Sales leads|Status log), row \\d)$`);
/**
 * Only the offline text is held against this, and only at places that OF_SERVER matches. Either of
 * the two wordings will do.
 */
const SAYS_SO = /You are offline|not on the device/;
/** What the app says beside the matter itself: that it is offline, what then becomes of a draft, and the hour. */
const BESIDE = new RegExp(
  [
    '(Offline|The office cannot be reached)\\. Your changes are kept until they are sent\\.',
    "Save as draft, don't send yet(A draft can be made only online\\. You are offline\\.)?",
    'Keep on this device for nowTo be sent once you are online',
    'Send ',
    'Hour\\d+:Minute\\d+',
  ].join('|'),
  'g',
);

/** What the app says, by the place where it does. */
type Said = Record<string, string>;
/**
 * The element is handed over as a function, since it is looked up after the wait. One that was
 * found earlier might have been replaced by then.
 */
type Note = (place: string, within?: () => Element | undefined) => Promise<void>;

const app = await loadApp();

/** The demo's technician, with all her jobs taken along. */
async function withDownload(screen: Screen): Promise<Day> {
  const day = await Day.begin(1, app, { screen, settings: { AllowParallelOperation: '1' } });
  const { page } = day;
  await day.pass(1);
  await page.press('More');
  await page.press('Download jobs');
  await page.press('Download');
  await page.see('Done');
  await page.press('OK');
  await page.press('Back');
  return day;
}

/** Goes through the app with a network and without one. */
async function bothWays(screen: Screen, explore: (day: Day, note: Note) => Promise<void>) {
  // Holds one record of texts for each connection, in the order in which the loop runs.
  const all: Said[] = [];
  // The order matters: the comparison below takes the first record as offline and the second as
  // online. Each run begins a day of its own, so that what is changed in one cannot colour the
  // other.
  for (const connection of ['none', 'wifi']) {
    const said: Said = {};
    const day = await withDownload(screen);
    const { page, device } = day;
    // Set only after the download, which needs the network in both runs.
    device.setConnection(connection);
    try {
      // A second note under the same name would replace the first one, which is why callers put
      // the job, card, tab, row or question into the place.
      await explore(day, async (place, within) => {
        await device.advance(ANSWER_MS);
        await page.idle();
        // Cuts out what may rightly differ between the runs. Since the pattern is global, each
        // occurrence goes: "Hour8:Minute5" and "Hour8:Minute7" both leave nothing behind.
        said[place] = page.text(within?.()).replace(BESIDE, '');
      });
    } catch (error) {
      throw day.blame(`${connection}: ${(error as Error).stack}`);
    }
    all.push(said);
  }
  const [offline = {}, online = {}] = all;
  // Both runs have to pass the same places in the same order. The loop below follows the online
  // places, so a place that turned up offline alone would slip through without this line.
  expect(Object.keys(offline)).toEqual(Object.keys(online));
  // OF_SERVER looks at the end of the place. "job 2, card 0, Status log, row 1" has to admit
  // offline that it is not there, and its online words are not compared. Any other place has to
  // read the same to the letter.
  for (const [place, words] of Object.entries(online))
    if (OF_SERVER.test(place)) expect(offline[place], place).toMatch(SAYS_SO);
    else expect(offline[place], place).toBe(words);
}

/**
 * The names are joined by commas and callers split them there again, so the name of a tab must not
 * contain a comma. Without tabs the result is an empty string, which splits into one empty name.
 */
const tabsOf = (page: Page): string =>
  page
    .all('[role=tab]')
    .map((tab) => page.text(tab))
    .join();

/**
 * Looks at the buttons' names and not at whether they can be pressed, so a disabled button counts
 * as well.
 */
const has = (page: Page, name: string): boolean =>
  page.all('button').some((button) => page.isCalled(button, name));

/** Opens each choice of a form, and searches those that can be searched. */
async function seeChoices(page: Page, place: string, note: Note): Promise<void> {
  // Asked anew at each use, because opening and closing a choice may redraw the form.
  const choices = () => page.all('[role=combobox]');
  // The number of rounds is fixed by the choices that are there at the start. One that has since
  // gone, or that is not ready, is skipped without a note.
  for (const index of choices().keys()) {
    const choice = choices()[index];
    if (!choice || !page.isReady(choice)) continue;
    await page.tap('choice', () => choice);
    await note(`${place}, choice ${index}`);
    // The search field is looked for inside an open dialog, so that a search elsewhere on the page
    // is not taken for that of the choice.
    if (page.named('dialog[open] input', 'Search')) {
      await page.enter('Search', 'e');
      await note(`${place}, choice ${index}, searched`);
    }
    // Escapes only while something still lies in front of the page. If the choice has closed by
    // itself, there is nothing left to leave.
    if (page.front !== page.body) await page.escape();
  }
}

/** Opens and searches what a form offers from the server alone. */
async function seeOnline(page: Page, place: string, note: Note): Promise<void> {
  // The names are gathered before the first one is pressed, so what opens meanwhile does not
  // change the list.
  for (const name of ONLINE.filter((each) => has(page, each))) {
    await page.press(name);
    await note(`${place}, ${name}`);
    // What opens may end with either button. Close is preferred where both are there.
    await page.press(has(page, 'Close') ? 'Close' : 'OK');
  }
}

/** Goes through what the open tab leads to: its forms, its search, and its first rows. */
async function seeTab(page: Page, place: string, note: Note): Promise<void> {
  // Another machine has the same tabs, and opens on its first one.
  const shown = () => tabsOf(page) + page.text(page.all('[role=tab][aria-selected=true]')[0]);
  const tab = shown();
  // Presses its way back until the same tabs are shown with the same one selected. Comparing the
  // tabs alone is not enough, since a form can stand while they stay as they were, so a remaining
  // Cancel also means going on. In each round the first button found of Cancel, OK and Close is
  // pressed, and Back if there is none of them.
  const comeBack = async () => {
    for (; shown() !== tab || has(page, 'Cancel'); await page.idle())
      await page.press(['Cancel', 'OK', 'Close'].find((name) => has(page, name)) ?? 'Back');
  };
  // A tab without one of these buttons is not at fault here. If the button is missing in one run
  // alone, the comparison of the places in bothWays finds it.
  for (const name of ['Edit', 'Add']) {
    if (!has(page, name)) continue;
    await page.press(name);
    await note(`${place}, ${name}`);
    await seeChoices(page, `${place}, ${name}`, note);
    await seeOnline(page, `${place}, ${name}`, note);
    await comeBack();
  }
  // A function again, since the list is drawn anew after each return from a row.
  const rows = () => page.all('[role=tabpanel] li button');
  // Goes through rows 0 and 1 at most, and through none if the list is empty. The index stays a
  // single digit, as the pattern in OF_SERVER expects.
  for (const index of rows().slice(0, 2).keys()) {
    await page.tap('row', () => rows()[index]);
    await note(`${place}, row ${index}`);
    await comeBack();
  }
  // The search comes last because nothing here leads back out of it. The caller goes home
  // afterwards.
  if (!page.named('[role=tabpanel] button', 'Search')) return;
  await page.press('Search');
  await page.enter('Search', SEARCHED);
  await note(`${place}, searched`);
}

test('a downloaded job says offline what it says online, and names what only the server knows', async () => {
  await bothWays('phone', async ({ page }, note) => {
    const cards = () => page.all('.entity-card > button:not(.bezel)'); // the sign of a refusal leads out of the job
    for (const job of JOBS) {
      await tapJob(page, job);
      await note(`job ${job}`);
      // Counts the cards once, while the job is open. The list itself is asked again in each
      // round, because going home takes the cards off the page.
      for (const card of cards().keys()) {
        // The first card finds the job still open from the note above. After goHome there is no
        // such card, and the job has to be opened again.
        if (!cards()[card]) await tapJob(page, job);
        await page.tap('card', () => cards()[card]);
        await page.idle();
        // Done before the tabs are visited, so it covers the buttons that the card shows when it
        // opens.
        await seeOnline(page, `job ${job}, card ${card}`, note);
        // A card without tabs gives one empty name, which the filter drops, so that the loop is
        // passed over.
        for (const tab of tabsOf(page).split(',').filter(Boolean)) {
          const place = `job ${job}, card ${card}, ${tab}`;
          await page.tap(tab, () => page.all('[role=tab]').find((each) => page.isCalled(each, tab)));
          await note(place);
          // The office has withdrawn a task. Its row goes when it has heard that the technician knows.
          if ((await answerAll(page)).length === 0) await seeTab(page, place, note);
        }
        await goHome(page);
      }
    }
  });
});

test('each status change of a downloaded job asks offline what it asks online', async () => {
  await bothWays('phone', async ({ page, device }, note) => {
    for (const job of JOBS) {
      // Begins empty for each job, so that an entry tried on one job is tried on the next one too.
      const tried = new Set<string>();
      // Searches within the card of this job, as other cards in the agenda have status buttons of
      // their own.
      const button = () => page.all('button.status', cardOf(page, assignment(job)))[0];
      for (let change = 0; change < 8; change++) {
        await page.tap(`status of job ${job}`, button);
        // Gives false while the menu has no entries, which keeps the wait going, and the texts of
        // the entries once there are some.
        const entries = await page.until('menu', () => {
          const all = page.all('.assignment-status-menu-options button');
          return all.length > 0 && all.map((entry) => page.text(entry));
        });
        // Takes the first entry not tried yet, and the first of all when each has been tried. With
        // "A" and "B" in the menu and "A" tried, it takes "B"; with both tried it takes "A" again.
        // This leads through many statuses without a list of them here.
        const entry = entries.find((each) => !tried.has(each)) ?? entries[0] ?? '';
        tried.add(entry);
        await page.press(entry);
        // A change may ask nothing, one thing or several in a row. Each question is noted before
        // it is answered, and its number keeps the places apart.
        for (let question = 0; page.front !== page.body; question++) {
          await note(`job ${job}, change ${change} (${entry}), question ${question}`);
          await answer(page);
          await device.advance(ANSWER_MS);
        }
        // Notes the text of the status button alone, which is where the new status has to show.
        await note(`job ${job}, change ${change} (${entry})`, button);
      }
    }
  });
});

test('jobs that cannot be taken along without a network say why', async () => {
  const { device, page } = await Day.begin(1, app, { screen: 'phone' });
  device.setConnection('none');
  await page.press('More');
  (page.named('button', 'Download jobs') as HTMLElement).click(); // it is grey
  await page.see('You are offline.');
  await page.press('OK');
  // Besides giving the reason, the app must not have gone on to the step where the download is
  // started.
  expect(page.named('button', 'Download')).toBeUndefined();
});

test('material is searched offline in the van as it is online', async () => {
  await bothWays('tablet', async ({ page }, note) => {
    await tapTab(page, 3, 'Material');
    await page.press('Add');
    for (const text of ['seal', 'e', 'nothing']) {
      await page.enter('Search', text);
      await page.press('Go');
      // Reads just the element that follows the heading, which keeps the rest of the form out of
      // the comparison. The place is the searched text itself, so offline must match online word
      // for word.
      await note(text, () => page.all('.material-heading + *')[0]);
    }
  });
});

test('with slow answers all that lies on the device shows at once, and the office’s news follow', async () => {
  const day = await withDownload('phone');
  const { page, device, server } = day;
  const jobs = server.store.table('ServiceAssignment');
  // Changed on the server after the download, so the device still holds the older description when
  // the job is opened.
  jobs.save({ PrimaryKey: assignment(3), Description: 'Bring a ladder' });
  // Holds back each request for two seconds before it is sent. What shows earlier than that can
  // only come from the device.
  day.network = async (request, send) => {
    await device.wait(2_000);
    return send(request);
  };
  // Reads the tab twice: after one second, when no answer to a request of this tab can have come,
  // and after six, when an answer to a first request is there.
  const nowAndLater = async () => {
    await device.advance(1_000);
    const shown = () => page.text(page.all('[role=tabpanel]', page.body)[0]);
    const now = shown();
    await device.advance(5_000);
    return [now, shown()] as const;
  };
  await tapTab(page, 3, 'Details');
  const [kept, news] = await nowAndLater();
  // The label and its value stand together without a space, because the text of the page is read
  // without its layout.
  expect(kept).toContain('DescriptionYearly service of pump P-7');
  expect(news).toContain('DescriptionBring a ladder');
  // Leaves out the first tab, which has just been checked and is the one that is meant to change.
  for (const tab of tabsOf(page).split(',').slice(1)) {
    await page.press(tab);
    const [now, later] = await nowAndLater();
    // The office has changed nothing in these tabs, so what shows after one second must already be
    // complete.
    expect(now, tab).toBe(later);
    // Waits until both readings are taken, since answering a notice may change what the tab shows.
    await answerAll(page);
    if (!has(page, 'Add')) continue;
    await page.press('Add');
    // One second is less than a request takes, so the form has to open from what the device holds.
    await device.advance(1_000);
    expect(has(page, 'Save'), `a new line of ${tab}`).toBe(true);
    await page.press('Cancel');
    await page.idle();
  }
  await goHome(page);

  await tapStatus(page, 2, 'Start work');
  await device.advance(1_000);
  expect(page.text()).toContain('Voltage at the isolator');
  await goHome(page);

  // What the office changes while the job lies on the device outlives an edit that begins at once.
  jobs.save({ PrimaryKey: assignment(3), Description: 'Bring two ladders' });
  await tapTab(page, 3, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'It hums');
  await save(page);
  await day.pass(5);
  // Both changes have to survive. If the edit sent the description along as the device knew it,
  // the office's second ladder would be lost.
  expect(jobs.get(assignment(3))).toMatchObject({
    Description: 'Bring two ladders',
    ServiceErrorSymptomText: 'It hums',
  });
});

test('what the office changes in a line that was made here stays when the line is edited offline', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page, device, server } = day;
  const lines = server.store.table('ServiceLine');
  // Reads the server's table at each call, so the lines are seen as they stand at that moment.
  const ofJob = () => lines.where({ ServiceAssignmentID: assignment(2) });
  // Needs a network. Sends what waits, answers whatever is asked on the way, and gives the
  // requests time to finish.
  const upload = async () => {
    await page.press('Send');
    await answerAll(page);
    await day.pass(5);
  };
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.pick('Item number', 'OIL-1');
  await page.enter('Needed', '2');
  await page.enter('Used', '1');
  await save(page);
  await upload();
  // The office raises the needed quantity from 2 to 7 and leaves the used one at 1. The key is
  // taken from the server's own record of the line.
  lines.save({ PrimaryKey: String(ofJob()[0]?.PrimaryKey), Qty: 7 });
  await goHome(page);
  await openTab(page, 2, 'Material');
  // Has to be seen before the network goes, as it shows that the office's quantity has reached the
  // device.
  await page.see('Needed 7');
  await goHome(page);

  device.setConnection('none');
  await openTab(page, 2, 'Material');
  await page.see('Needed 7');
  await page.tap('line', () => page.all('[role=tabpanel] li button')[0]);
  await page.enter('Remark', 'Typed offline');
  await save(page);
  device.setConnection('wifi');
  await day.pass(1);
  await upload();
  // The list must hold exactly one line, so the edit has not been sent as a new one. Qty stays 7
  // rather than falling back to the 2 first typed, while the remark arrives.
  expect(ofJob()).toEqual([expect.objectContaining({ Qty: 7, UsedQty: 1, Remark: 'Typed offline' })]);
});

test('readings, results and hours can be entered offline though the job was not downloaded', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  for (const tab of ['Meters', 'Inspection']) {
    await openTab(page, 2, tab);
    await page.press('Edit');
    // A form that opens with its fields locked would also show them, so at least one input has to
    // be ready for typing.
    expect(page.all('input').filter(page.isReady), tab).not.toEqual([]);
    await page.press('Cancel');
    await goHome(page);
  }
  await openTab(page, 2, 'Time');
  await page.see('Add your travel and labor here');
});

test('the notice of an inspection that the office has withdrawn is confirmed once', async () => {
  const day = await withDownload('phone');
  const { page, device } = day;
  // The network goes before the notice is read, so the confirmation has to be remembered on the
  // device itself.
  device.setConnection('none');
  await openTab(page, 3, 'Inspection');
  expect((await answerAll(page))[0]).toMatch(/"Valve check" was called off/);
  await goHome(page);
  await openTab(page, 3, 'Inspection');
  // An empty list means that nothing was asked on the second visit.
  expect(await answerAll(page)).toEqual([]);
});

test('without a network an inspection ends with its last answer, though another one was called off while there was one', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare(server) {
      allowAnyTime(server);
      fileReport(server, 3);
    },
  });
  const { page } = day;
  await day.pass(2);
  await openTab(page, 3, 'Inspection');
  expect((await answerAll(page))[0]).toContain('was called off');
  // Time for the confirmation to reach the office while there is still a network.
  await day.pass(1);
  day.device.setConnection('none');
  await page.press('Edit');
  await page.enter('Pressure at the inlet', '3');
  await page.enter('Noises and vibration, in words', 'None');
  await page.enter('Pressure behind the filter', '2');
  await page.tap('condition of the coupling', () => page.all('[data-row] button.dropdown-field')[0]);
  await page.press('As new');
  await save(page);
  await goHome(page);
  // If the inspection that was called off still counted as open, the attempt to finish the work
  // would bring up these words in spite of the answers above.
  expect((await choose(page, 3, 'Finish work')).join()).not.toContain('The inspection is not finished');
});

test('where costs are records of their own, the first one can be entered offline', async () => {
  const day = await Day.begin(1, app, { screen: 'phone', features: { UseTkw402MiForMiscCost: true } });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  await openTab(page, 2, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', '2');
  await save(page);
  await page.see('Quantity 2');
});

test('a browser that was killed before it had written its local storage changes statuses without a network', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  // Empties the local storage alone. Whatever the app keeps elsewhere on the device is still there
  // for the next start.
  day.page.body.ownerDocument.defaultView?.localStorage.clear();
  day.device.setConnection('none');
  await day.reopen();
  await day.page.tap('status of job 2', () =>
    day.page.all('button.status', cardOf(day.page, assignment(2))).at(0),
  );
  await day.page.see('Start travel');
});

// The last column picks the requests that fail: /./ matches every address, the other pattern just
// those with "/kabro/" in them. The middle column says whether the start has to mention the
// document server.
test.each([
  ['nothing answers', false, /./],
  ['only the document server is silent', true, /\/kabro\//],
])('where %s, a start speaks of the documents: %s', async (_, speaks, isSilent) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  day.network = (request, send) =>
    isSilent.test(request.url) ? Promise.reject(new TypeError('Failed to fetch')) : send(request);
  await day.reopen();
  // Gathers the page's text over twenty looks, one second apart. A message that comes and goes
  // between two steps of the start is caught this way, where one look at the end would miss it.
  let said = '';
  for (let looks = 0; looks < 20; looks++) {
    await day.device.advance(1_000);
    said += day.page.text();
  }
  // Shows that the job did appear, without which the absence of a message would prove little.
  expect(said).toContain('Pump P-7 leaks');
  expect(said).not.toContain('The server does not answer');
  expect(said.includes('The document server cannot be reached.')).toBe(speaks);
});

test.each(['has no network', 'waits for a server that is silent', 'has lost its requests'])(
  'an app that has lost what it knew of the day with a damaged database and %s says so, and goes on by itself',
  async (how) => {
    const day = await Day.begin(1, app, { screen: 'phone' });
    const { device } = day;
    await day.pass(1);
    await device.damage('core', ['QueueEvent'], ([page]) => page);
    if (how === 'has no network') device.setConnection('none');
    let isGone = true;
    day.network = async (request, send) => {
      if (how === 'has lost its requests') throw new TypeError('Failed to fetch');
      // Holds the request instead of failing it and looks each second whether the server is back.
      // The app gets neither an answer nor an error in the meantime.
      while (isGone) await device.wait(1_000);
      return send(request);
    };
    // Not awaited here, because the start cannot finish before the hindrance is gone. It is
    // awaited at the end, which proves that the app went on without a tap.
    const isOpen = day.reopen();
    await day.page.see('The app goes on by itself as soon as that changes.');
    isGone = false;
    day.walkOn();
    device.setConnection('wifi');
    await isOpen;
  },
);

test('whoever loses the settings with a damaged database stays signed in, and what was entered is there', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { device } = day;
  await day.pass(1);
  device.setConnection('none');
  await openTab(day.page, 2, 'Time');
  await reportHours(day.page, '1:30');
  // Damaged after the hours were entered and while they could not be sent, so the device holds the
  // one copy of them.
  await device.damage('core', ['Settings'], ([page]) => page);
  device.setConnection('wifi');
  await day.reopen();
  await openTab(day.page, 2, 'Time');
  await day.page.see('1 h 30 min');
});

test('a start without a network does not say that it waits for one while it opens what is kept', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { device } = day;
  await day.pass(3);
  device.setConnection('none');
  device.lag = () => 20;
  let isOpen = false;
  let said = '';
  // Runs beside the loop below, which needs the flag to know when to stop looking.
  void day.reopen().then(() => {
    isOpen = true;
  });
  // Reads the page at each turn until the app is open, so that even words shown for a moment are
  // caught.
  for (; !isOpen; await nextTurn()) said += day.page.text();
  // Proves that the loop has seen the app open. With an empty text the next check would pass for
  // nothing.
  expect(said).toContain('My Agenda');
  expect(said).not.toContain('goes on by itself');
});

test('whoever reads that the data is fetched anew, since the app has not started with it, stays signed in', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  await day.pass(1);
  let failures = 2;
  // The counter goes down only for statements that read Settings, since the left side is tested
  // first. From 2 the comparison gives true, true and then false: two reads fail and the later
  // ones succeed.
  day.device.isUnreadable = (sql) => sql.includes('FROM Settings') && failures-- > 0;
  await day.reopen();
  await day.page.see('It is fetched anew, and you stay signed in.All your changes are kept.');
  await day.page.press('Confirm');
  await day.page.see('My Agenda');
});

test('a job that was selected before is not counted among those to download', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await page.press('Select 0004000102 | 10');
  await page.see('1 selected');
  await page.press('More');
  await page.press('Download jobs');
  await page.see('copies the blue jobs');
  expect(page.text()).not.toContain('1 selected');
});

test('whoever leaves the agenda during a download learns there how it has ended', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await day.pass(1);
  // Slows each request by 200 ms, so that the download is still running when the technician goes
  // back.
  day.network = async (request, send) => {
    await device.wait(200);
    return send(request);
  };
  await page.press('More');
  await page.press('Download jobs');
  await page.press('Download');
  await page.press('Back');
  await goTo(page, 'Customers');
  await day.pass(5);
  await goTo(page, 'My Agenda');
  await page.see('Done');
});

test('the lists of the menu open without a network with all their records, though nobody has opened them', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(2);
  day.device.setConnection('none');
  // Each list is paired with a word that has to show once one of its records is open.
  for (const [list, field] of [
    ['Time Log', 'Technician'],
    ['Receiving', 'Received on'],
  ] as const) {
    await goTo(page, list);
    const rows = () => page.all('main [data-row] button');
    await page.until(`rows of ${list}`, () => rows()[0]);
    // Each record is opened in turn, as one that was listed but not kept in full would show only
    // when tapped.
    for (const index of rows().keys()) {
      await page.tap('row', () => rows()[index]);
      await page.idle();
      expect(page.text()).toContain(field);
    }
  }
});

test.each(['without a network', 'while the office is silent'])(
  "a job's customer is shown %s",
  async (when) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { device, page } = day;
    await day.pass(2);
    // The silent office is a promise that never settles: requests neither fail nor return, so the
    // customer has to be shown without waiting for them.
    if (when === 'without a network') device.setConnection('none');
    else day.network = () => new Promise(() => undefined);
    await tapJob(page, 2);
    await page.tap('customer', () =>
      page.all('.entity-card > button').find((card) => page.text(card).includes('C-1001')),
    );
    await page.see('Customer number');
  },
);

test('the report of earlier work that this device has never read asks for a network, not for an administrator', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page } = day;
  await day.pass(2);
  const openReport = async (): Promise<void> => {
    await inMenu('Equipment', '| P-7', 'Service history', '0003900077-10').open(page);
    await page.press('Service report');
    await page.idle();
  };
  day.device.setConnection('none');
  await openReport();
  await page.see('This is not on the device yet');
  expect(page.text()).not.toContain('administrator');
  day.device.setConnection('wifi');
  // The same page has to recover. The report is not opened again from the menu.
  await page.press('Reload');
  await page.see('Part changed');
});

test('hours of today stand above those of yesterday in a time log that is first opened without a network', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  await day.pass(2);
  await openTab(day.page, 2, 'Time');
  // Typed with a point, this means 1 hour and 17 minutes, as the check below shows, and not 1.17
  // hours.
  await reportHours(day.page, '1.17');
  await goHome(day.page);
  day.device.setConnection('none');
  await day.reopen();
  await goTo(day.page, 'Time Log');
  const rows = day.page.all('[data-row]').map((row) => day.page.text(row));
  const dates = rows.map((row) => row.split(' | ', 1)[0]);
  expect(rows).toContainEqual(expect.stringContaining('1 h 17 min'));
  // The dates are compared as text, newest first. Equal dates may follow one another.
  expect(dates).toEqual(dates.toSorted().toReversed());
  // With a single date any order would pass, so there have to be at least two.
  expect(new Set(dates).size).toBeGreaterThan(1);
});

test('a list that was read in the morning knows without a network what the office has done since', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  await day.pass(6);
  // The server counts in decimal hours: 7.25 is 7 hours and 0.25 × 60 = 15 minutes, which the list
  // shows as "7 h 15 min".
  for (const { PrimaryKey } of reports.all()) reports.save({ PrimaryKey, LaborRunTimeHrs: 7.25 });
  await refresh(day);
  await day.pass(1);
  day.device.setConnection('none');
  // The list is first opened here, without a network, so the new hours must have come with the
  // refresh.
  await goTo(page, 'Time Log');
  await page.see('7 h 15 min');
});

test('the office notes of a job that was read ahead the day before are there on its own day', async () => {
  const note = { PrimaryKey: other(2299), ServiceAssignmentID: assignment(8), TextData: 'Ring twice' };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare: ({ store }) => store.table('Note').save(note),
  });
  await day.pass(5);
  // 24 × 60 × 60 × 1000 ms, one whole day.
  await day.device.advance(86_400_000);
  await refresh(day, 2);
  day.device.setConnection('none');
  await openTab(day.page, 8, 'Office notes');
  await day.page.see('Ring twice');
});

test('what is on the screen is read anew once the network is back', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device, server } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  await goTo(page, 'Time Log');
  await page.see('The office was closing the month');
  device.setConnection('none');
  // Changed while the device is offline, so the news can be read only after the connection
  // returns. Nothing is pressed in between: the open list has to read itself anew.
  for (const { PrimaryKey } of reports.all()) reports.save({ PrimaryKey, LaborRunTimeHrs: 7.25 });
  device.setConnection('wifi');
  await page.see('7 h 15 min');
  await goTo(page, 'My Agenda');

  device.setConnection('none');
  await openTab(page, 2, 'Office notes');
  await page.see('shut-off valve'); // it was read ahead for the job's day
  server.store.table('Note').save({ PrimaryKey: other(2203), TextData: 'The cabinet is locked.' });
  device.setConnection('wifi');
  await page.see('The cabinet is locked.');
});

test.each(['', ', though the server failed when their list was to be read'])(
  'hours that the office has refused are not called handed in without a network%s',
  async (trouble) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page } = day;
    await day.pass(2);
    await openTab(page, 2, 'Time');
    await typeHours(page, '13');
    await page.press('Hand in for approval');
    await save(page);
    if (trouble)
      day.network = async (request, send) => {
        // Fails the one list whose address holds this key and lets the other requests through, so
        // the refusal itself still reaches the device.
        if (!/GetFilterContent.*F17E0000-0000-4000-8000-000000000013/.test(request.url)) return send(request);
        day.walkOn();
        return new Response('{}', { status: 500 });
      };
    await goHome(page);
    await day.pass(1);
    if (trouble) await refresh(day, 1);
    day.device.setConnection('none');
    await goTo(page, 'Time Log');
    await page.see('The office takes no quantity of 13');
  },
);

test('hours of a job that has left the agenda keep its number without a network', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  const ofJob = { ServiceAssignmentID: assignment(6) };
  const [reports, requests] = [
    server.store.table('ServiceAssignmentReportedTime'),
    server.store.table('ORREXRequestTable'),
  ];
  await day.pass(1);
  await openTab(page, 6, 'Time');
  await reportHours(page, '1.17');
  await day.pass(2);
  for (const { PrimaryKey } of reports.where(ofJob)) reports.save({ PrimaryKey, Status: 90 });
  // Takes the job off the agenda while its reported hours stay on the server. That it has gone is
  // checked below before the network is cut.
  for (const { PrimaryKey } of requests.where(ofJob)) requests.remove(PrimaryKey);
  await goHome(page);
  await refresh(day);
  expect(cardOf(page, assignment(6))).toBeUndefined();
  day.device.setConnection('none');
  await goTo(page, 'Time Log');
  const own = () => page.all('[data-row]').find((row) => page.text(row).includes('1 h 17 min'));
  await page.until('the hours', own);
  // The card is no longer there to supply the number, so it has to be kept for the hours
  // themselves.
  expect(page.text(own())).toContain('0004000105 | 10');
});

test('hours that were refused and then corrected show so without a network', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  const refused = 'The office was closing the month';
  await day.pass(2);
  await goTo(page, 'Sent to the office');
  // The link may not hold the words itself, so the whole table row is searched, or the link where
  // there is no row.
  await page.tap('refused hours', () =>
    page.all('.row-link').find((link) => page.text(link.closest('tr') ?? link).includes('Add time report')),
  );
  await page.see(refused);
  await page.enter('Labor time', '2:30');
  await save(page);
  await day.pass(1);
  day.device.setConnection('none');
  await goTo(page, 'Time Log');
  await page.see('2 h 30 min');
  // The corrected hours alone are not enough: the old refusal must have gone from the list as
  // well.
  expect(page.text()).not.toContain(refused);
});

test.each([
  ['no network', 'You are offline. Try again once you are online.'],
  ['a silent server', 'The office cannot be reached. Try again in a few minutes.'],
])('what is refreshed in a job with %s says why nothing new comes', async (hindrance, words) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await openTab(page, 3, 'Time');
  if (hindrance === 'no network') device.setConnection('none');
  else day.network = () => Promise.reject(new TypeError('Failed to fetch'));
  await page.press('Refresh'); // finds out that the server is silent
  await day.pass(1);
  await page.press('Refresh');
  await page.see(words);
});

test('a time log that is refreshed while nothing answers has its rows back in seconds, and the news when they come', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page, device, server } = day;
  await goTo(page, 'Time Log');
  await page.see('1 h 30 min');
  const reports = server.store.table('ServiceAssignmentReportedTime');
  // Picks the records of 1.5 hours, which the list shows as "1 h 30 min". They are changed after
  // that was read, so old and new can be told apart.
  for (const { PrimaryKey } of reports.where({ LaborRunTimeHrs: 1.5 }))
    reports.save({ PrimaryKey, LaborRunTimeHrs: 7.25 });
  let isGone = true;
  day.network = async (request, send) => {
    while (isGone) await device.wait(1_000);
    return send(request);
  };
  await page.press('More');
  await page.press('Refresh');
  // The requests are still held after these ten seconds, so the rows seen next are those the
  // device had kept.
  await device.advance(10_000);
  expect(page.text()).toContain('1 h 30 min');
  // The held requests notice this within a second and are sent. No second refresh is pressed, so
  // the news must find their own way into the list.
  isGone = false;
  await page.see('7 h 15 min');
});
