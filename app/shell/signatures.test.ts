// A signature is one thing: the office, the job's card and documents, and its approval tell the same of it.
import { expect, test } from 'vitest';
import { answerAll, goHome, openTab, reportHours } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import {
  BOILER,
  BURNER,
  beginSigning,
  DOCUMENT,
  NEW,
  PICTURE,
  type Rules,
  type Signers,
  toldOf,
} from './testing/day/signers';

const app = await loadApp();

const DAY_MS = 86_400_000;
const LATENCY_MS = 300;
const LATE_MS = 20_000;
const NOTICE = /Sent: Technician signature|Could not be sent: Technician signature/;

type Story = Awaited<ReturnType<typeof beginSigning>>;
interface Case extends Rules {
  readonly act: (story: Story) => Promise<void>;
  /** The signers of each job in the end. */
  readonly signed: Readonly<Record<string, Signers>>;
  /** Whether there is no network until all have signed. Who they are then. */
  readonly offline?: Readonly<Record<string, Signers>>;
}

const CASES: Readonly<Record<string, Case>> = {
  'given by two': {
    async act({ sign }) {
      await sign('Ann');
      await sign('Ben');
    },
    signed: { [BOILER]: ['Ann', 'Ben'] },
  },
  'given when the approval asks for it': {
    act: ({ signWhenAsked }) => signWhenAsked('Ann'),
    signed: { [BOILER]: ['Ann'] },
  },
  'given without a network': {
    isAlone: true,
    act: ({ sign }) => sign('Ann'),
    offline: { [BOILER]: ['Ann waiting'] },
    signed: { [BOILER]: ['Ann'] },
  },
  'given for one job and for two, though the empty record for its document never came': {
    broken: '/ServiceAssignmentDocument/Create',
    async act({ sign, signBoth }) {
      await sign('Ann');
      await signBoth('Ben');
    },
    offline: { [BOILER]: ['Ann waiting', 'Ben waiting'], [BURNER]: ['Ben waiting'] },
    signed: { [BOILER]: ['Ann', 'Ben'], [BURNER]: ['Ben'] },
  },
  'given on new work': {
    async act({ makeWork, sign }) {
      await makeWork();
      await sign('Ann', NEW);
    },
    offline: { [NEW]: ['Ann waiting'] },
    signed: { [NEW]: ['Ann'] },
  },
  'given on new work when its approval asks for it': {
    async act({ makeWork, signWhenAsked }) {
      await makeWork();
      await signWhenAsked('Ann', NEW);
    },
    offline: { [NEW]: ['Ann waiting'] },
    signed: { [NEW]: ['Ann'] },
  },
  'given on new work that the office has refused at first': {
    async act({ day, refuseNext, makeWork, sign, openRequest }) {
      refuseNext('WorkOrder');
      await makeWork();
      await sign('Ann', NEW);
      await day.pass(10);
      await openRequest('New work order');
      await day.page.enter('Description', `${NEW} badly`);
      await day.page.press('Save');
      await answerAll(day.page);
      await day.pass(5);
    },
    signed: { [NEW]: ['Ann'] },
  },
  'given for two jobs, of which one picture is refused': {
    async act({ refuse, signBoth }) {
      refuse(PICTURE, 1);
      await signBoth('Ann');
    },
    signed: { [BOILER]: ['Ann refused'], [BURNER]: ['Ann'] },
  },
  'given for two jobs without a network, of which one document is refused': {
    isAlone: true,
    async act({ refuse, signBoth }) {
      refuse(DOCUMENT, 1);
      await signBoth('Ann');
    },
    offline: { [BOILER]: ['Ann waiting'], [BURNER]: ['Ann waiting'] },
    signed: { [BOILER]: ['Ann refused'], [BURNER]: ['Ann'] },
  },
  'given anew by another, who stands for the refused one': {
    isAlone: true,
    async act({ refuse, sign }) {
      refuse(DOCUMENT, 1);
      await sign('Ann');
      await sign('Ben');
    },
    signed: { [BOILER]: ['Ben'] },
  },
  'given for two jobs by another customer beside the refused one': {
    kind: 'Customer',
    async act({ refuse, signBoth }) {
      refuse(PICTURE, 1);
      await signBoth('Ann');
      await signBoth('Ben');
    },
    signed: { [BOILER]: ['Ann refused', 'Ben'], [BURNER]: ['Ann', 'Ben'] },
  },
  'given anew by a refused customer': {
    kind: 'Customer',
    async act({ refuse, sign }) {
      refuse(DOCUMENT, 1);
      await sign('Ann');
      await sign('Ben');
      await sign('Ann');
    },
    signed: { [BOILER]: ['Ann', 'Ben'] },
  },
  'deleted before its arrival': {
    async act({ sign, remove }) {
      await sign('Ann');
      await sign('Ben');
      await remove('Ann');
    },
    offline: { [BOILER]: ['Ben waiting'] },
    signed: { [BOILER]: ['Ben'] },
  },
  'deleted after its arrival': {
    async act({ sign, remove }) {
      await sign('Ann');
      await sign('Ben');
      await remove('Ben');
    },
    signed: { [BOILER]: ['Ann'] },
  },
  'given on another device and deleted here, while the list of jobs still names it': {
    before: 'Ann',
    async act({ day, remove, told }) {
      day.network = (request, send) =>
        request.url.includes('/GetFilterContent')
          ? Promise.reject(new TypeError('Failed to fetch'))
          : send(request);
      await remove('Ann');
      expect(await told(BOILER)).toEqual(toldOf([]));
      day.walkOn();
    },
    signed: { [BOILER]: [] },
  },
  'deleted as the only one': {
    async act({ sign, remove }) {
      await sign('Ann');
      await remove('Ann');
    },
    signed: { [BOILER]: [] },
  },
  'deleted and given anew': {
    async act({ sign, remove }) {
      await sign('Ann');
      await remove('Ann');
      await sign('Ann');
    },
    signed: { [BOILER]: ['Ann'] },
  },
  'whose deletion is refused after something else was sent': {
    async act({ day, refuse, sign, remove }) {
      const { page, device } = day;
      await sign('Ann');
      refuse('DELETE /kabro', 1);
      day.network = async (request, send) => {
        if (request.method === 'DELETE') await device.wait(LATE_MS);
        return send(request);
      };
      await remove('Ann', 0);
      await goHome(page);
      await openTab(page, 3, 'Time');
      await reportHours(page, '0.45');
      await page.press('Send');
      await day.pass(1);
      day.walkOn();
    },
    signed: { [BOILER]: ['Ann'] },
  },
  'deleted once it was refused': {
    async act({ refuse, sign, remove }) {
      refuse(DOCUMENT, 1);
      await sign('Ann');
      await remove('Ann');
    },
    signed: { [BOILER]: [] },
  },
};

test.each(Object.entries(CASES))('a signature %s', async (_, { act, signed, offline, ...rules }) => {
  const story = await beginSigning(app, rules);
  const { day, told } = story;
  async function agree(expected: Case['signed']): Promise<void> {
    for (const state of ['', 'opened again']) {
      if (state) await day.reopen();
      await day.pass(1);
      for (const [job, signers] of Object.entries(expected))
        expect(await told(job), `${job} ${state}`).toEqual(toldOf(signers));
    }
  }
  if (offline) {
    for (const job of Object.keys(offline)) if (job !== NEW) await told(job); // it is then on the device
    day.device.setConnection('none');
  }
  await act(story);
  if (offline) {
    await agree(offline);
    day.device.setConnection('wifi');
    await day.pass(5);
  }
  await agree(signed);
});

test('a signature says when it was given, not when it was sent', async () => {
  const { day, page, sign } = await beginSigning(app, { isAlone: true });
  day.device.setConnection('none');
  await sign('Ann'); // at 8:01
  await day.pass(60);
  day.device.setConnection('wifi');
  await day.pass(5);
  await page.press('More');
  await page.press('View technician signature');
  await page.see('Date signed01/05/2026 8:0');
});

test('a signature on work that the office does not number within a day arrives without numbers', async () => {
  const { day, refuseNext, makeWork, sign, table } = await beginSigning(app, {});
  const arrived = () => table('ServiceAssignmentDocument').where({ SignedBy: 'Ann' }).length;
  refuseNext('WorkOrder');
  await makeWork();
  await sign('Ann', NEW);
  await day.pass(10);
  expect(arrived()).toBe(0);
  day.device.now += DAY_MS;
  await day.pass(10);
  expect(arrived()).toBe(1);
});

test.each([
  ['has arrived', undefined, 'Sent: Technician signature', 'View technician signature'],
  ['is refused with its picture', PICTURE, 'Could not be sent: Technician signature', 'Technician signature'],
  [
    'is refused with its document',
    DOCUMENT,
    'Could not be sent: Technician signature',
    'Technician signature',
  ],
])('a signature that %s says so once while its job is open', async (_, refused, notice, entry) => {
  const { day, page, refuse, sign } = await beginSigning(app, { isAlone: true });
  const { device } = day;
  if (refused) refuse(refused, 1);
  day.network = async (request, send) => {
    await device.wait(LATENCY_MS);
    return send(request);
  };
  const said = new Set<string>();
  const signed = sign('Ann');
  await page.until('notice', () => {
    const [words] = NOTICE.exec(page.text(page.body)) ?? [];
    if (words) said.add(words);
    return words === notice;
  });
  await signed;
  await page.press('More');
  expect([...said]).toEqual([notice]);
  expect(page.all('button').some((button) => page.isCalled(button, entry))).toBe(true);
});
