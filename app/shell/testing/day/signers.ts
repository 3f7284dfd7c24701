// Who has signed a job, as each place that knows it tells.
import type { Script } from 'node:vm';
import { mara } from 'tavrin-server/data/people';
import type { DemoServer } from 'tavrin-server/server';
import type { StoredRecord } from 'tavrin-server/store/Table';
import { answerAll, describeRepair, goHome, makeWork, save } from './hands';
import { beginRefusable, REASON } from './refusing';

/** Jobs that are finished, so that they can be signed and approved, and one that is made on the device. */
export const [BOILER, BURNER, NEW] = [
  'Boiler B-2 loses pressure',
  'Clean the burner of boiler B-2',
  'New pump leaks',
];
export const PICTURE = 'POST /kabro/api/items?';
export const DOCUMENT = '/ServiceAssignmentDocument/Save';

export type Kind = 'Technician' | 'Customer';
/**
 * With no rules given, the technician's signature is the mandatory one and several people may
 * sign.
 */
export interface Rules {
  /** Whose signature is mandatory, and may be given by several. */
  readonly kind?: Kind;
  /** Whether a job has one signature of each kind at most. */
  readonly isAlone?: boolean;
  /** Who has signed the boiler's job on another device. */
  readonly before?: string;
  /** An address of which the server never makes an answer. */
  readonly broken?: string;
}
/** "Ann", "Ann waiting" or "Ann refused". */
export type Signers = readonly string[];

const BROKEN = { kind: 'error', status: 500, text: 'Broken' } as const;
/**
 * There is no g flag, so exec and test keep no position between calls and the pattern can be
 * shared. Signers with other names would go unseen here. For "Ann waiting" the match is "Ann",
 * which differs from the whole text, so toldOf doesn't count that signer at the office.
 */
const SIGNERS = /Ann|Ben/;
const TOLD_MS = 3_000;
const isRefused = (signer: string): boolean => signer.endsWith('refused');

/** What each place has to tell of these signers. */
export const toldOf = (signers: Signers) => ({
  office: signers.filter((signer) => SIGNERS.exec(signer)?.[0] === signer),
  shown: signers.map((signer) => signer.replace(' waiting', '')).sort(),
  hasUnsent: signers.some((signer) => signer.includes(' ')),
  approval: signers.length ? signers.filter(isRefused) : 'nobody has signed',
});

/**
 * Writes both halves of a signature straight into the store, as if another device had sent them:
 * the picture in Document and the tie to the job in ServiceAssignmentDocument. The picture carries
 * the job's numbers and the tie its key, which is how atOffice looks for them.
 */
function signElsewhere({ store, newId }: DemoServer, signer: string, kind: Kind): void {
  // The same identifier goes into the picture's VOKL_Fieldtxt and into the tie. With two different
  // ones atOffice would count two halves and no whole signature.
  const GUVIdentifier = newId();
  const [job] = store.table('ServiceAssignment').where({ Description: BOILER });
  const attributes = Object.entries({
    VOKL_DocType: `${kind} Signature`,
    VOKL_Status: '20',
    VOKL_Label: signer,
    VOKL_Text: signer,
    VOKL_Fieldtxt: GUVIdentifier,
    WO_Number: store.table('ServiceOrderHead').get(job?.ServiceOrderHeadID)?.OrderNumber,
    WO_OpNum: job?.ServiceAssignmentNumber,
  }).map(([name, value]) => ({ name, value }));
  const contents = [{ base64: 'UE5H', mimetype: 'image/png', filename: 'signature.png' }];
  const createdBy = store.table('CRMUser').get(mara)?.EMail;
  const item = { pid: newId(), createdTS: new Date(0).toISOString(), createdBy, attributes, contents };
  store.table('Document').save({ PrimaryKey: newId(), ...item });
  const Category = kind === 'Customer' ? '1' : '2';
  const tie = { ServiceAssignmentID: job?.PrimaryKey, GUVIdentifier, Category, SignedBy: signer };
  store.table('ServiceAssignmentDocument').save({ PrimaryKey: newId(), ...tie });
}

/**
 * Starts a day under the given rules and returns its story, extended by what a technician can do
 * with signatures and by told, whose answer has the same shape as that of toldOf, so that the two
 * can be compared.
 */
export async function beginSigning(
  app: Script,
  { kind = 'Technician', isAlone = false, before, broken }: Rules,
) {
  const isTechnician = kind === 'Technician';
  // Exactly one of the two kinds is made mandatory. Whether several may sign is told three times,
  // as a feature and as a setting for either kind, and these have to agree. Settings are texts,
  // hence String.
  const story = await beginRefusable(app, {
    features: { HandlingMultipleSignatures: !isAlone },
    settings: {
      techtosignoffmultipletimes: String(!isAlone),
      repstosignoffmultipletimes: String(!isAlone),
      techniciansignaturemandatory: String(isTechnician),
      customersignaturemandatory: String(!isTechnician),
      AllowParallelOperation: '1',
    },
    // The store and the failures are set up here, so an earlier signature is there before any step
    // of the returned story is taken.
    prepare(server) {
      if (before) signElsewhere(server, before, kind);
      if (broken) server.failures.order({ on: broken, times: 'always', failure: BROKEN });
      const meters = server.store.table('EquipmentMeter');
      for (const { PrimaryKey } of meters.all()) meters.remove(PrimaryKey); // finished work would lack their readings
    },
  });
  const { day, table } = story;
  const { device } = day;
  const signOff = `${kind} signature`;
  const cardOf = (job: string) =>
    day.page.all('[data-key]', day.page.body).find((card) => day.page.text(card).includes(job));

  // Begins from the home screen, because the cards are looked for there. The card and its button
  // are looked up inside the callback, not beforehand, so that the tap goes by the page as it is
  // at that time.
  async function tapOnCard(job: string, isMeant: (button: Element) => boolean): Promise<void> {
    await goHome(day.page);
    await day.page.tap(`button of "${job}"`, () => {
      const card = cardOf(job);
      return card && day.page.all('button', card).find(isMeant);
    });
    await day.page.idle();
  }
  // The button that opens a job is known by its name: two numbers such as "0004000104 | 10", or
  // "No number yet".
  const open = (job: string): Promise<void> =>
    tapOnCard(job, (button) => day.page.isCalled(button, /^(\d+ \| \d+|No number yet)$/));
  async function setStatus(job: string, status: string): Promise<void> {
    await tapOnCard(job, (button) => button.matches('.status'));
    await day.page.press(status);
    await day.page.idle();
  }
  // Stops right after OK and answers no questions, so that signWhenAsked can still press Cancel on
  // what follows. signAs is the variant that answers them and lets time pass.
  async function giveSignature(name: string): Promise<void> {
    const { page } = day;
    await page.enter('Signed by', name);
    await page.enter('Comment', name);
    await page.sign();
    await page.press('OK');
  }
  async function signAs(name: string): Promise<void> {
    await giveSignature(name);
    await answerAll(day.page);
    await day.pass(1);
  }
  // Leaves the job's list of documents open. Rows that name neither Ann nor Ben are dropped, so
  // other papers of the job don't count as signatures.
  async function documentsOf(job: string): Promise<Element[]> {
    await open(job);
    await day.page.press('Documents');
    await device.advance(TOLD_MS);
    return day.page.all('li').filter((row) => SIGNERS.test(day.page.text(row)));
  }
  /** Where a job is signed once, its menu has the signature, and the list of documents a refused one alone. */
  async function shownIn(job: string): Promise<string[]> {
    const rows = (await documentsOf(job)).map((row) => day.page.text(row));
    // The match has a single entry, so as text it is just the name: a row with Ben and the reason
    // for refusal becomes "Ben refused".
    const shown = rows.map((row) => `${SIGNERS.exec(row)}${row.includes(REASON) ? ' refused' : ''}`);
    if (!isAlone) return shown.sort();
    await open(job);
    await day.page.press('More');
    // No such entry in the menu means that no signature is held for viewing, and what the list of
    // documents told is all there is.
    if (!day.page.named('button, [role=menuitem]', `View ${signOff.toLowerCase()}`)) return shown;
    await day.page.press(`View ${signOff.toLowerCase()}`);
    await device.advance(TOLD_MS);
    return [...shown, String(SIGNERS.exec(day.page.text()))].sort();
  }

  const attributeOf = ({ attributes }: StoredRecord, name: string): unknown =>
    (attributes as readonly { name: string; value: unknown }[]).find((one) => one.name === name)?.value;
  /** Who has signed the job as the office sees it. A signature is whole with a picture under the job's numbers. */
  function atOffice(job: string): { whole: string[]; halves: string[] } {
    // The job is found by the beginning of its description, so the text may go on after it. Where
    // none is found, own is undefined and the lookups below go on without it.
    const own = table('ServiceAssignment')
      .all()
      .find(({ Description }) => String(Description).startsWith(job));
    const order = table('ServiceOrderHead').get(own?.ServiceOrderHeadID);
    const pictures = table('Document')
      .all()
      .filter((one) => attributeOf(one, 'VOKL_DocType') === `${kind} Signature`)
      .filter((one) => attributeOf(one, 'WO_Number') === order?.OrderNumber)
      .filter((one) => attributeOf(one, 'WO_OpNum') === own?.ServiceAssignmentNumber);
    // Pictures are keyed by the identifier they share with their tie, so two pictures with the
    // same identifier count once.
    const signers = new Map(
      pictures.map((one) => [attributeOf(one, 'VOKL_Fieldtxt'), String(attributeOf(one, 'VOKL_Label'))]),
    );
    const documents = table('ServiceAssignmentDocument').where({ ServiceAssignmentID: own?.PrimaryKey });
    const whole: string[] = [];
    const halves: string[] = [];
    // Each tie takes its picture out of the map, so what remains at the end are pictures without a
    // tie. With pictures g1 of Ann and g2 of Ben and ties g1 and g3, whole is Ann, and the halves
    // are "somebody" for g3 and Ben for g2.
    for (const { GUVIdentifier } of documents) {
      const signer = signers.get(GUVIdentifier);
      signers.delete(GUVIdentifier);
      (signer ? whole : halves).push(signer ?? 'somebody');
    }
    return { whole: whole.sort(), halves: [...halves, ...signers.values()] };
  }

  return {
    ...story,
    async sign(name: string, job = BOILER): Promise<void> {
      await open(job);
      await day.page.press('More');
      await day.page.press(signOff);
      await signAs(name);
    },
    /** Signs when the approval asks for it, and then thinks better of the approval. */
    async signWhenAsked(name: string, job = BOILER): Promise<void> {
      await setStatus(job, 'Sign off the job');
      await day.page.press('Sign now');
      await giveSignature(name);
      await day.page.press('Cancel');
      await day.pass(1);
    },
    /** Signs the boiler's two jobs at once. */
    async signBoth(name: string): Promise<void> {
      // Both operations of the order are selected on the home screen before the signature is asked
      // for, so one signature is given for the two jobs together.
      await goHome(day.page);
      for (const operation of ['10', '20']) await day.page.press(`Select 0004000104 | ${operation}`);
      await day.page.press(`${kind} signature`);
      await signAs(name);
    },
    // The last button of the signer's row asks for the deletion, and a second tap confirms it. The
    // minutes are how long the day goes on afterwards.
    async remove(name: string, minutes = 1): Promise<void> {
      const row = (await documentsOf(BOILER)).find((one) => day.page.text(one).includes(name));
      await day.page.tap(`deletion of ${name}`, () => day.page.all('button', row).at(-1));
      await day.page.tap('its question', () => day.page.all('.is-asking .is-delete')[0]);
      await day.pass(minutes);
    },
    // Takes the new job through start, report and finish, in this order, so that it is finished
    // work like the other two and can be signed.
    async makeWork(): Promise<void> {
      const { page } = day;
      await goHome(page);
      await makeWork(page, 'New work order', NEW);
      await setStatus(NEW, 'Start work');
      await answerAll(page);
      await open(NEW);
      await page.press('Service report');
      await page.press('Edit');
      await describeRepair(page, 'Words');
      await save(page);
      await setStatus(NEW, 'Finish work');
      await answerAll(page);
    },
    /** What each place tells of the job's signatures. */
    async told(job: string): Promise<ReturnType<typeof toldOf>> {
      // Asking for the approval is how the app is made to say what is missing. The answer is read
      // before the dialog is closed by whichever of the three buttons it has, and the approval
      // itself is not given.
      await setStatus(job, 'Sign off the job');
      const answer = day.page.text();
      const button = ['Cancel', 'No', 'Close'].find((name) => day.page.named('button', name));
      await day.page.press(String(button));
      // Names count as refused just when the answer gives the reason for a refusal. Otherwise the
      // list is empty, which stands for an approval that nothing holds up.
      const refused = answer.includes(REASON) ? (answer.match(/Ann|Ben/g) ?? []) : [];
      await goHome(day.page);
      // Read from the card on the home screen, and so before shownIn opens the job.
      const hasUnsent = day.page.text(cardOf(job)).includes('Not sent');
      const shown = await shownIn(job);
      const { whole, halves } = atOffice(job);
      return {
        // Where the office has refused a document, its picture stays until the signature is given up or given anew.
        office: [...whole, ...halves.filter((name) => !shown.includes(`${name} refused`))],
        hasUnsent,
        approval: answer.includes('signature is still needed')
          ? 'nobody has signed'
          : refused.map((name) => `${name} refused`),
        shown,
      };
    },
  };
}
