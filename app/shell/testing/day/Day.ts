import type { Script } from 'node:vm';
import { Dice } from 'tavrin-common/actions/testing/road/Dice';
import { createDevice, type Device } from 'tavrin-common/core/testing/device';
import { managedConfig } from 'tavrin-server/access/managedConfig';
import { jonas } from 'tavrin-server/data/people';
import { createServer, type DemoServer } from 'tavrin-server/server';
import type { Switches } from 'tavrin-server/switches/Switchboard';
import { isAtSignIn, jobsOf, shownJobs } from './hands';
import { OfficeBook } from './OfficeBook';
import { LONG_PATIENCE_MS, Page, PageIsGone, type Screen } from './Page';

export type Send = (request: Request) => Promise<Response>;

export interface Options extends Switches {
  readonly screen?: Screen;
  readonly isModern?: boolean;
  readonly language?: string;
  /** Whether everybody signs in at the gateway alone, which the company has set up on the device. */
  readonly isByGateway?: boolean;
  /** Whether the technician closes the gateway's page, if the first sign-in opens it, in place of signing in there. */
  readonly declinesGateway?: boolean;
  /** Whether each answer takes a moment, as in a usual network, where some overtake others. */
  readonly hasDelays?: boolean;
  /** The servers of the technician's first device, where this is his second one. */
  readonly server?: DemoServer;
  /** Changes the server's data before the first sign-in. */
  prepare?(server: DemoServer): void;
  /** Hears of the day when the app has been opened for the first time. */
  wakeUp?(day: Day): void;
}

/** Something that the technician has done, and how often the office has it. */
export interface Deed {
  readonly what: string;
  readonly timesAtOffice: () => number;
  /** Where it stands until a later deed that has arrived clears that place. */
  readonly place?: string;
  readonly clears?: string;
  /** The job that it belongs to, and the words by which that job's screen shows it, in one of its tabs. */
  readonly job?: number;
  readonly words?: string;
  readonly tab?: string;
  /** The key of the record that it changes, if that stood before. */
  readonly row?: string;
  /** What it gives a column of the office, where its description doesn't have that. */
  readonly value?: unknown;
  /** It isn't repeated when its answer was lost. The technician then finds it among what was not sent. */
  readonly mayBeLost?: boolean;
  /** The app has said that it is kept. Until then it may have been cut off half way. */
  isKept: boolean;
}

const [SERVER, MINUTE_MS, RETRY_MS] = ['https://server.test/REST', 60_000, 10_000];

/** One run: a device with the app on it, the demo's servers, and what the technician has done. */
export class Day {
  readonly deeds: Deed[] = [];
  /** The demo's jobs that the technician has worked on. */
  readonly jobs = new Set<number>();
  /** Those that were opened while the answer to something else was awaited. */
  readonly lookedAt = new Set<number>();
  /** The demo's jobs whose hours the technician has handed in while changing their status. */
  readonly jobsHandedIn = new Set<number>();
  readonly dice: Dice;
  /** What the network does to a request. */
  network = (request: Request, send: Send): Promise<Response> => send(request);
  /** What it does again after each step. */
  usualNetwork = this.network;
  /** What others do while a form is open, or on the record of a change whose answer was lost: `lost` is its body. */
  meanwhile: (lost?: string) => void = () => undefined;
  page: Page;
  readonly office: OfficeBook;
  readonly #app: Script;
  readonly #diary: string[] = [];
  #count = 0;
  #isLent = false;
  #lastUser: string | undefined;

  private constructor(
    readonly device: Device,
    readonly server: DemoServer,
    app: Script,
    { screen = 'phone', isModern = false, language, isByGateway, hasDelays }: Options,
  ) {
    this.dice = new Dice(device.random);
    this.#app = app;
    const send = hasDelays ? this.#sendAfar : server.fetch;
    device.fetch = (request) => this.network(request, send);
    const { ownPage } = device;
    device.ownPage = () => this.network(new Request(SERVER.replace('REST', 'index.html')), ownPage);
    this.office = new OfficeBook(this);
    const managed = isByGateway ? managedConfig(SERVER) : undefined;
    this.page = new Page(device, app, screen, { KEY_USE_MODERN_UI: String(isModern) }, language, managed);
  }

  /** Unpacks a device, and signs the demo's technician in. */
  static async begin(seed: number, app: Script, options: Options): Promise<Day> {
    const device = await createDevice(seed);
    const { settings, rights } = options;
    // Most stories complete jobs without hours.
    const features = { AdditionalChecksOnWorkCompletionForTimeReports: false, ...options.features };
    const clock = { now: () => device.now, wait: device.wait };
    const server = options.server ?? createServer({ switches: { features, settings, rights }, clock });
    const taken = server.store.table('DeallocatedWork');
    for (const { PrimaryKey } of taken.all()) taken.remove(PrimaryKey); // its notice would cover the first screen
    options.prepare?.(server);
    const day = new Day(device, server, app, options);
    options.wakeUp?.(day);
    if (!options.isByGateway) {
      await day.page.press('Use Single Sign On.');
      await day.page.press('Connection Settings');
      await day.page.enter('Server URL', SERVER);
      await day.page.press('Save');
    }
    await day.signIn('mlind', options.declinesGateway);
    return day;
  }

  async signIn(user: string, declinesGateway = false): Promise<void> {
    const { page } = this;
    if (!page.managed) {
      await page.enter('Username', user);
      await page.enter('Password', 'demo');
    }
    await page.press('Sign In');
    if (page.managed) {
      await page.until('page of the gateway', () => page.windows.address);
      await page.windows.signIn(user);
    }
    const isAsked = () => page.front !== page.body && page.named('button', 'Sign In');
    const agenda = () => page.front === page.body && page.named('h1', 'My Agenda');
    const answered = () => agenda() || isAsked() || page.windows.address;
    await this.#patiently('answer to the sign-in', answered);
    if (isAsked()) {
      if (user === this.#lastUser) this.breaks(`${user} is told: ${page.text()}`);
      await page.press('Sign In'); // another's data will leave the device
    }
    this.#lastUser = user;
    await this.#patiently('next screen', () => agenda() || page.windows.address);
    if (page.windows.address) await (declinesGateway ? page.windows.close() : page.windows.signIn(user));
    await this.#patiently('agenda', agenda);
  }

  /** Waits for what follows a sign-in. Where the app could not fetch something, the technician tries again, or goes on. */
  async #patiently(what: string, find: () => unknown): Promise<void> {
    const { page } = this;
    const wayOn = () =>
      page.front === page.body
        ? undefined
        : ['Try again', 'Close'].find((name) => page.named('button', name));
    for (;;) {
      const found = await page.until(what, () => (find() ? 'found' : wayOn()), LONG_PATIENCE_MS);
      if (found === 'found') return;
      await this.device.advance(RETRY_MS);
      await page.press(found);
    }
  }

  #sendAfar: Send = async (request) => {
    const answer = await this.server.fetch(request);
    await this.device.wait(20 + this.dice.below(280));
    return answer;
  };

  /** Goes where the network is good. What was asked for before still comes as late as it would have. */
  walkOn(): void {
    this.network = (request, send) => send(request);
  }

  async signOut(): Promise<void> {
    await this.page.press('Menu');
    await this.page.press('Sign out'); // the menu's, and then that of its question
    await this.page.press('Sign out');
    await this.page.until('end of the sign-in', () => isAtSignIn(this.page));
  }
  /**
   * Another technician finds the app closed, opens it, signs the first one out and works where the network is good. What
   * is on its way for the first one by then must not reach him.
   */
  async lend(): Promise<void> {
    if (this.dice.chance(0.5)) await this.reopen();
    await this.device.advance(this.dice.below(60_000));
    this.#isLent = true;
    await this.signOut();
    this.walkOn();
    await this.signIn('jberg');
    for (let looks = 0; looks < 5; looks++) {
      await this.device.advance(6_000);
      if (this.page.front !== this.page.body) this.breaks(`The next one is told: ${this.page.text()}`);
      const strange = shownJobs(this.page).filter((job) => !jobsOf(this.server, jonas).includes(job));
      if (strange.length) this.breaks(`The next one sees jobs ${strange}`);
    }
    const missing = jobsOf(this.server, jonas).filter((job) => !shownJobs(this.page).includes(job));
    if (missing.length) this.breaks(`The next one lacks jobs ${missing}, which he was given`);
    await this.takeBack();
  }
  /** The technician signs out and in again. What is not sent yet stays his. */
  async signInAgain(): Promise<void> {
    this.#isLent = true; // to nobody, but he has to sign in, whatever cuts this off
    await this.signOut();
    await this.takeBack();
  }
  /** Signs the demo's technician in, if the device was lent. */
  async takeBack(): Promise<void> {
    if (!this.#isLent) return;
    this.walkOn();
    if (!isAtSignIn(this.page)) await this.signOut();
    await this.signIn('mlind');
    this.#isLent = false;
  }

  /** Ends the app as the system would, if it still runs, and opens it again. */
  async reopen(): Promise<void> {
    this.note('the app is opened again');
    const { screen, language, managed } = this.page;
    this.page = new Page(this.device, this.#app, screen, this.page.close(), language, managed);
    const { page } = this;
    const isAgenda = () => page.all('h1', page.body).some((title) => page.isCalled(title, 'My Agenda'));
    await page.until('first screen', () => isAgenda() || isAtSignIn(page));
  }

  note = (line: string): void =>
    void this.#diary.push(`${new Date(this.device.now).toISOString().slice(11, 19)} ${line}`);
  /** The first law that a step has seen broken. */
  broken: string | undefined;
  /** Notes a broken law. A step that threw it would only count as cut off by its fault. */
  breaks = (law: string): void => {
    this.note(law);
    this.broken ??= law;
  };
  /** A number that no other entry of this day has. */
  nextNumber = (): number => ++this.#count;

  /** Chooses one of these jobs. Half of the time it is one that was worked on before. */
  pickJob(shown: readonly number[]): number {
    const known = shown.filter((job) => this.jobs.has(job));
    const job = this.dice.pick(known.length && this.dice.chance(0.5) ? known : shown);
    this.jobs.add(job);
    return job;
  }

  /** Notes a deed before its last tap. `keep` says that the app has confirmed it. */
  begins(given: Omit<Deed, 'isKept'>): { keep(): void } {
    const deed: Deed = { ...given, isKept: false };
    this.deeds.push(deed);
    return {
      keep: () => {
        deed.isKept = true;
        this.note(`${given.what}: kept`);
      },
    };
  }

  async pass(minutes: number): Promise<void> {
    for (let minute = 0; minute < minutes; minute++) await this.device.advance(MINUTE_MS);
  }

  /** Does what may be cut off by a fault. Gives its failure, if it has one. */
  async attempt(work: () => Promise<unknown>): Promise<Error | undefined> {
    try {
      await work();
      return undefined;
    } catch (error) {
      this.note(
        error instanceof PageIsGone ? 'the app was killed' : `given up: ${String(error).slice(0, 300)}`,
      );
      return error as Error;
    }
  }

  /** The failure with all that led to it. */
  blame(law: string): Error {
    return new Error([law, ...this.#diary, ...this.page.errors.slice(-5)].join('\n'));
  }
}
