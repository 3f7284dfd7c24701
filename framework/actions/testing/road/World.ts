import type { Device, Sockets } from '../../../core/testing/device';
import type { App } from './app';
import { BackOffice } from './BackOffice';
import { Diary } from './Diary';
import { Dice } from './Dice';
import { brokenBy, type Item, type Screen, stateOf } from './model';
import { Server } from './Server';

export type LoadApp = () => Sockets & { app: App };
export const USERS = ['ANNA', 'BEN'] as const;

/** One run's device with the app on it, its server, and the records that both are about. */
export class World {
  readonly items: Item[] = [];
  readonly diary = new Diary();
  readonly dice: Dice;
  readonly server: Server;
  app: App;
  user: string = USERS[0];
  isSignedIn = false;
  /** The taps that the app has not answered yet, each with the record whose form waits for it. */
  readonly taps = new Set<{ name: string; item?: Item; mayFail?: boolean }>();
  readonly #isAtGateway: boolean;
  #setBackMs = 0;
  #writesToRefuse = 0;
  #storageFailedAt: number | undefined;
  #heldBack: Promise<void> | undefined;

  constructor(
    readonly device: Device,
    readonly load: LoadApp,
  ) {
    this.dice = new Dice(device.random);
    this.#isAtGateway = this.dice.chance(0.5);
    const office = new BackOffice(this.items, this.diary, () => device.now + this.#setBackMs);
    this.server = new Server(office, this.dice);
    this.app = load().app;
    const mostLag = this.dice.pick([1, 2, 4]);
    device.lag = () => this.dice.below(mostLag + 1);
    device.isDiskFull = () => {
      if (!this.#writesToRefuse) return false;
      this.#writesToRefuse--;
      this.upsetStorage();
      return true;
    };
    device.fetch = async (request) => {
      if (device.connection === 'none') throw new TypeError('Failed to fetch');
      const answer = await this.server.answer(request);
      if (answer === 'never') return new Promise(() => undefined);
      if (this.dice.chance(0.3)) await device.wait(this.dice.below(3_000));
      await this.#heldBack;
      return answer;
    };
  }

  /** Sets something off in the app without waiting for it. It must not fail, unless a fault comes in between. */
  tap(name: string, work: () => Promise<unknown>, item?: Item): void {
    const tap = { name, item, mayFail: !this.isSignedIn || this.#storageFailedAt === this.device.now };
    this.taps.add(tap);
    work()
      .catch((error: unknown) => this.diary.blame(`"${name}"`, !tap.mayFail && `fails: ${String(error)}`))
      .finally(() => this.taps.delete(tap));
  }

  /** Lets the app finish something that needs no server. Gives undefined when it has failed or was killed. */
  async finish<T>(name: string, work: () => Promise<T>): Promise<T | undefined> {
    let result: { value: T } | undefined;
    this.tap(name, async () => (result = { value: await work() }));
    await this.device.advance();
    const isOpen = [...this.taps].some((tap) => tap.name === name);
    this.diary.blame(`"${name}"`, this.device.isRunning && isOpen && 'never ends');
    return result?.value;
  }

  /** Notes a fault that may hit every record: taps may fail, and what was entered may be sent again. */
  upset(): void {
    for (const tap of this.taps) tap.mayFail = true;
    for (const item of this.items) item.mayRepeatUpTo = item.entered;
  }

  /** Does the same for a fault of the databases. A tap of the same moment may share an opening that has failed. */
  upsetStorage(): void {
    this.upset();
    this.#storageFailedAt = this.device.now;
  }

  /** Lets the disk refuse so many writes, whoever makes them. */
  fillDisk(writes: number): void {
    this.#writesToRefuse = writes;
  }

  /** Holds the server's answers back, and gives the function that lets them through. */
  holdAnswers(): () => void {
    let release = (): void => undefined;
    this.#heldBack = new Promise((resolve) => {
      release = resolve;
    });
    return release;
  }

  setClockBack(ms: number): void {
    this.#setBackMs += ms;
    this.device.setClockBack(ms);
  }

  /** Starts the app and signs in, as far as that is needed. A start may be killed too, at any of its writes. */
  async getReady(killedStarts = 0): Promise<void> {
    const { device, dice } = this;
    while (!device.isRunning || !this.isSignedIn) {
      this.diary.throwIfBroken();
      if (device.isRunning) await this.signIn(this.user);
      else await this.#start(dice.chance(killedStarts) ? 1 + dice.below(60) : Number.POSITIVE_INFINITY);
    }
  }

  /** Signs the present user out, whatever is under way, and this one in. */
  async signIn(user: string): Promise<void> {
    this.diary.note(`${user} signs in`);
    this.upset();
    this.isSignedIn = false;
    await this.finish('sign in', async () => {
      await this.app.signOut();
      this.user = user;
      await this.app.signIn(user, this.server.newToken(user), this.#isAtGateway);
      this.isSignedIn = true;
    });
  }

  /** Reads what the device shows of the signed-in user's records, and holds it against the model. */
  async look(): Promise<Screen> {
    const saved = new Map(this.ownItems().map((item) => [item, item.saved]));
    const screen = await this.app.screen();
    this.server.office.work();
    for (const [item, value] of saved) {
      const shown = screen.get(item.id);
      this.diary.blame(item, brokenBy(item, value, shown));
      if (stateOf(shown) === 'on its way') item.handedOver = shown?.value;
    }
    return screen;
  }

  ownItems = (): Item[] => this.items.filter(({ user }) => user === this.user);

  async #start(callsToLive: number): Promise<void> {
    this.diary.note(
      `the app starts${Number.isFinite(callsToLive) ? `, to live for ${callsToLive} calls` : ''}`,
    );
    this.upset();
    this.taps.clear();
    const { app, ...sockets } = this.load();
    this.app = app;
    this.device.plugIn(sockets);
    this.device.killAfter(callsToLive);
    const hasStarted = await this.finish('start', async () => {
      await app.start(() => this.#onSignInRequired());
      this.isSignedIn &&= app.knowsItsUser();
      if (this.isSignedIn) await app.resume();
      return true;
    });
    if (!hasStarted) this.device.kill();
  }

  #onSignInRequired(): void {
    this.diary.note('the app asks for a sign-in');
    this.diary.blame('The app', this.#isAtGateway && 'asks for a sign-in that the gateway has not ended');
    this.isSignedIn = false;
    this.upset();
    this.tap('sign out', this.app.signOut);
  }
}
