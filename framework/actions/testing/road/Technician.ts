import {
  type Item,
  idOf,
  type Kind,
  queueOf,
  REMOVED,
  requestsOn,
  type Screen,
  savedWith,
  stateOf,
} from './model';
import { USERS, type World } from './World';

const NEW_KINDS: readonly Kind[] = ['order', 'line', 'line', 'note', 'status', 'status', 'report', 'picture'];
const EDITED_KINDS: readonly Kind[] = ['order', 'line', 'note', 'report'];
const NEW_ALWAYS: readonly Kind[] = ['order', 'operation', 'note', 'picture'];
const isRemovable = ({ kind }: Item): boolean => kind === 'line' || kind === 'note';

/** What the signed-in technician does. Nothing here waits for the app, but a form takes one save at a time. */
export class Technician {
  /** The share of entries that the server will refuse. */
  wrongEntries = 0;
  /** What the device showed at the last glance; it may have moved on since. */
  screen: Screen = new Map();
  #saves = 0;

  constructor(readonly world: World) {
    for (const user of [...USERS, ...USERS]) this.#add('job', undefined, user);
  }

  glance(): void {
    this.world.tap('glance', async () => (this.screen = await this.world.look()));
  }

  make(): void {
    const { dice } = this.world;
    const kind = dice.pick(NEW_KINDS);
    // A picture waits for nobody, so it is taken on a job of the office.
    const jobs = kind === 'picture' ? this.jobs().slice(1, 2) : this.jobs().slice(1).slice(-2);
    const item = this.#add(kind, kind === 'order' ? undefined : dice.pick(jobs));
    if (kind === 'order' && dice.chance(0.5)) this.#add('operation', item);
    this.#enter(item);
  }
  /** Enters a line and sends it at once. The first job has only such lines, so nothing holds them up. */
  makeLine(): Item {
    const line = this.#add('line', this.jobs()[0]);
    this.correct(line);
    return line;
  }
  /** Prints a job, takes a photo of it, and so on: requests that change no record. */
  ask(): void {
    const { app, dice } = this.world;
    const job = dice.pick(this.jobs());
    const name = dice.pick(Object.keys(app.requests));
    this.#tap(`${name} of ${job.id}`, async () => app.requests[name]?.(job.id));
  }
  /** Deletes such requests that were refused, so that the work behind them goes on. */
  giveUpRequests(): void {
    for (const { id, state } of requestsOn(this.screen))
      if (state === 'failed') this.#tap(`give up ${id}`, () => this.world.app.discard({ id }));
  }
  edit(): void {
    const isEditable = (item: Item) => EDITED_KINDS.includes(item.kind) && isThere(item);
    this.#withOne(isEditable, (item) => this.#enter(item));
  }
  remove(): void {
    this.#withOne(
      (item) => isRemovable(item) && isThere(item),
      (item) => this.#remove(item),
    );
  }
  discard(): void {
    this.#withOne(isRemovable, (item) => this.#discard(item));
  }
  syncPoint(job = this.world.dice.pick(this.jobs())): void {
    this.#tap(`sync point of ${job.id}`, () => this.world.app.syncPoint(job));
  }

  resendAll(): void {
    this.#tap('resend all', this.world.app.resendAll);
  }
  resend(): void {
    this.#withOne(this.hasFailed, (item) =>
      this.#tap(`resend ${item.id}`, () => this.world.app.resend(item)),
    );
  }
  /** Gives up the stopped queue of a record. */
  giveUp(): void {
    this.#withOne(this.hasFailed, (item) => {
      const excuse = (): void => {
        for (const other of this.world.items.filter((other) => queueOf(other) === queueOf(item))) {
          other.lostItsPlace = 'by the technician';
          other.mayRepeatUpTo = other.entered;
        }
      };
      excuse();
      this.#tap(`give up the queue of ${item.id}`, () => this.world.app.giveUp(item).finally(excuse));
    });
  }
  correctOne(): void {
    this.#withOne(this.hasFailed, (item) => this.correct(item));
  }
  correct(item: Item): void {
    if (item.kind === 'operation')
      this.#withOne(
        (order) => order === item.job,
        (order) => this.correct(order),
      );
    else if (item.isDiscarded) this.#discard(item);
    else if (item.entered === REMOVED) this.#remove(item);
    else this.#save(item, 2 * ++this.#saves, true);
  }

  hasFailed = ({ id }: Item): boolean => stateOf(this.screen.get(id)) === 'failed';
  jobs = (): Item[] => this.world.ownItems().filter((item) => !item.job && (item.saved || !item.isNew));

  #add(kind: Kind, job: Item | undefined, user = this.world.user): Item {
    const { items, dice } = this.world;
    const isNew = NEW_ALWAYS.includes(kind) || (kind === 'line' && (!!job?.isNew || dice.chance(0.7)));
    const first = isNew || kind === 'status' ? undefined : 0;
    const id = idOf(kind, items.length);
    const held = kind === 'report' ? [first, first] : [first];
    const item: Item = { id, kind, user, job, isNew, saved: 0, entered: 0, held, mayRepeatUpTo: 0 };
    items.push(item);
    return item;
  }

  /** Saves a new value, and sends it or leaves it for a sync point. A status always goes by way of one. */
  #enter(item: Item): void {
    const { dice } = this.world;
    const value = 2 * ++this.#saves + Number(dice.chance(this.wrongEntries));
    this.#save(item, value, item.kind !== 'status' && dice.chance(0.6));
  }

  #save(item: Item, value: number, isSent: boolean): void {
    const { app, dice } = this.world;
    const how = { isRetry: dice.chance(0.3), isOtherForm: dice.chance(0.3) };
    const items = savedWith(item, this.world.items);
    for (const one of items) {
      one.wasCorrected = one.entered > 0;
      one.entered = value;
      one.hasTwoAddresses ||= (isSent && how.isOtherForm) || item.kind === 'order' || item.kind === 'report';
      if (one.hasTwoAddresses && (items.some(({ wasRefused }) => wasRefused) || (isSent && how.isRetry)))
        one.mayRepeatUpTo = value;
    }
    const name = `${isSent ? 'save and send' : 'save'} ${item.id} = ${value}${item.job ? ` of ${item.job.id}` : ''}`;
    const isParentAhead = !item.job?.isNew || item.job.handedOver !== undefined;
    const save = async (): Promise<void> => {
      await (isSent ? app.saveAndSend(item, items, value, how) : app.save(item, items, value));
      for (const one of items) {
        one.saved = value;
        if (isSent && isParentAhead) one.handedOver = value;
      }
      if (item.kind === 'status' && !isSent) this.syncPoint(item.job);
    };
    this.#tap(isSent && how.isRetry ? `${name} as a retry` : name, save, item);
  }

  #remove(item: Item): void {
    if (item.entered === REMOVED) item.mayRepeatUpTo = REMOVED; // the technician asks for it again
    item.entered = REMOVED;
    this.#tap(
      `remove ${item.id}`,
      () => this.world.app.remove(item).then(() => (item.saved = REMOVED)),
      item,
    );
  }

  #discard(item: Item): void {
    item.isDiscarded = true;
    item.mayRepeatUpTo = REMOVED;
    this.#tap(`discard ${item.id}`, () => this.world.app.discard(item), item);
  }

  /** Acts on one of the latest records that fit and whose form is not busy, if there is any. */
  #withOne(fits: (item: Item) => boolean, act: (item: Item) => void): void {
    const busy = [...this.world.taps].map(({ item }) => item);
    const items = this.world.ownItems().filter((item) => fits(item) && !busy.includes(item));
    if (items.length) act(this.world.dice.pick(items.slice(-4)));
  }

  #tap(name: string, work: () => Promise<unknown>, item?: Item): void {
    this.world.diary.note(name);
    this.world.tap(name, work, item);
  }
}

const isThere = ({ entered, isDiscarded }: Item): boolean => entered !== REMOVED && !isDiscarded;
