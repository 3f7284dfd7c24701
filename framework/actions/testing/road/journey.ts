import { createDevice, nextTurn } from '../../../core/testing/device';
import { isGhost, isOnServer, REMOVED, requestsOn, restsInSilence, stateOf } from './model';
import { TROUBLES } from './Server';
import { Technician } from './Technician';
import { type LoadApp, USERS, World } from './World';

const STEPS = 120;
const HOUR_MS = 3_600_000;
/** Damage to these parts of the cache's file must cost no record. */
const BESIDE_THE_RECORDS = [
  'revision_counter',
  'upload_count',
  'upload_assignment',
  'sqlite_autoindex_entity_upload_1',
];

type Step = readonly [weight: number, take: () => unknown];

/** Node keeps a request that has a signal for ever, and with it the whole app that has made it. */
export class RequestWithoutSignal extends Request {
  constructor(address: string, init?: RequestInit) {
    super(address, { ...init, signal: null });
  }
}

/**
 * A technician's worst day, and then an evening on which everything works. Each seed has faults of its own choice, and
 * every fifth has none: among all faults at once, one would hide what another leaves behind.
 */
export async function journey(seed: number, load: LoadApp): Promise<void> {
  const world = new World(await createDevice(seed), load);
  const { dice, diary } = world;
  const technician = new Technician(world);
  const someOf = <T>(list: readonly T[]): T[] => list.filter(() => seed % 5 !== 0 && dice.chance(0.5));
  const [troubles, shareInTrouble] = [someOf(TROUBLES), dice.pick([0.1, 0.25, 0.5])];
  world.server.trouble = () => (dice.chance(shareInTrouble) ? dice.pick(troubles) : undefined);
  world.server.failsToLookUp = someOf([true]).length > 0 && dice.chance(0.3);
  technician.wrongEntries = someOf([0.2])[0] ?? 0;

  const faults = someOf(faultsOf(world, technician));
  const lots = [...workOf(world, technician), ...faults].flatMap(([weight, take]) =>
    Array.from({ length: weight }, () => take),
  );
  for (let count = 0; count < STEPS; count++) {
    await world.getReady(faults.length ? 0.25 : 0);
    await dice.pick(lots)();
    if (dice.chance(0.5)) technician.glance();
    for (let turns = dice.below(dice.pick([1, 8, 40])); turns > 0; turns--) await nextTurn();
    diary.throwIfBroken();
  }

  world.device.killAfter(Number.POSITIVE_INFINITY);
  world.server.trouble = () => undefined;
  world.fillDisk(0);
  await world.getReady();
  for (const user of new Set([world.user, ...USERS])) {
    if (user !== world.user) await world.signIn(user);
    await tidyUp(world, technician);
  }
}

const workOf = (world: World, technician: Technician): Step[] => [
  [20, () => technician.make()],
  [25, () => technician.edit()],
  [5, () => technician.remove()],
  [5, () => technician.ask()],
  [3, () => technician.giveUpRequests()],
  [10, () => technician.syncPoint()],
  [10, () => technician.correctOne()],
  [4, () => technician.resend()],
  [4, () => technician.resendAll()],
  [15, () => pass(world, world.dice.below(world.dice.pick([3_000, 30_000, 200_000])))],
  [3, () => quietHour(world, technician)],
  [3, () => saveAsTheAnswerComes(world, technician)],
];

function faultsOf(world: World, technician: Technician): Step[] {
  const { device, dice, diary, server } = world;
  const fault = (weight: number, name: string, take: () => unknown): Step => [
    weight,
    () => {
      diary.note(name);
      return take();
    },
  ];
  return [
    [2, () => technician.giveUp()],
    [1, () => technician.discard()],
    [8, () => connect(world, dice.pick(['none', 'wifi']))],
    fault(2, 'the tokens expire', () => server.expireTokens()),
    fault(2, 'the clock is set back', () => world.setClockBack(dice.pick([1_000, 600_000, 24 * HOUR_MS]))),
    fault(5, 'the app will soon be killed', () => device.killAfter(1 + dice.below(30))),
    fault(3, "the databases' worker dies", () => {
      world.upsetStorage();
      device.killWorker();
    }),
    fault(2, "the core's file is damaged", async () => {
      for (const item of world.items) item.lostItsPlace ??= 'by damage';
      await device.damage('core', ['Settings', 'QueueEvent', 'QueueOutcome'], dice.pick);
    }),
    fault(1, "the cache's file is damaged", () => device.damage('cache', BESIDE_THE_RECORDS, dice.pick)),
    fault(2, 'the disk is full', () => world.fillDisk(1 + dice.below(dice.pick([3, 30])))),
    [2, () => world.signIn(dice.pick(USERS))],
  ];
}

function connect({ device, diary }: World, connection: string): void {
  if (device.connection === connection) return;
  diary.note(`the network is ${connection}`);
  device.setConnection(connection);
}

/**
 * A record is saved again just as the answer to its last save comes, and the device is put away. Any later tap would
 * make up for a wake-up that is lost here.
 */
async function saveAsTheAnswerComes(world: World, technician: Technician): Promise<void> {
  const release = world.holdAnswers();
  const line = technician.makeLine();
  await world.device.advance();
  if (world.device.isRunning && world.isSignedIn) technician.correct(line);
  for (let calls = world.dice.below(8); calls > 0; calls--)
    for (let turns = world.device.lag?.() ?? 0; turns > 0; turns--) await nextTurn();
  release();
  await quietHour(world, technician);
}

async function pass({ device, diary }: World, ms: number): Promise<void> {
  diary.note(`${ms} ms pass`);
  await device.advance(ms);
}

/** An hour in which everything works and nobody touches the device. What can arrive by itself must do so. */
async function quietHour(world: World, technician: Technician): Promise<void> {
  const { device, diary, server } = world;
  const { trouble } = server;
  server.trouble = () => undefined;
  world.fillDisk(0);
  connect(world, 'wifi');
  await pass(world, HOUR_MS);
  server.trouble = trouble;
  if (!device.isRunning || !world.isSignedIn) return;
  for (const { name } of world.taps) diary.blame(`"${name}"`, 'never ends');
  const screen = await world.finish('look', () => world.look());
  if (!screen) return;
  technician.screen = screen;
  diary.note(
    `the device shows ${[...screen].map(([id, { value, status }]) => `${id} = ${value} ${status}`)}`,
  );
  for (const item of world.ownItems()) {
    diary.blame(item, restsInSilence(item, world.items, screen) && 'rests in silence');
    diary.blame(item, !item.isDiscarded && isGhost(item, screen.get(item.id)) && 'is back after its removal');
  }
}

/** The technician does what the device asks for, until it asks for nothing. Then the server must have it all. */
async function tidyUp(world: World, technician: Technician): Promise<void> {
  const { diary } = world;
  const items = world.ownItems();
  const afterAnHour = async (): Promise<void> => {
    do {
      await world.getReady();
      await quietHour(world, technician);
      diary.throwIfBroken();
    } while (!world.isSignedIn);
  };
  const unsent = () => items.filter(({ id }) => (stateOf(technician.screen.get(id)) ?? 'sent') !== 'sent');
  const areAllDone = (): boolean => !unsent().length && !requestsOn(technician.screen).length;

  await afterAnHour();
  for (let rounds = items.length + 2; rounds > 0 && !areAllDone(); rounds--) {
    for (const job of technician.jobs()) technician.syncPoint(job);
    technician.resendAll();
    await afterAnHour();
    // What a kill has left unconfirmed, the technician finds on the device.
    for (const item of unsent()) item.saved ||= technician.screen.get(item.id)?.value ?? 0;
    for (const item of items.filter(technician.hasFailed)) technician.correct(item);
    technician.giveUpRequests();
    await afterAnHour();
  }
  for (const item of unsent()) diary.blame(item, 'never arrives, whatever the technician does');
  for (const { id } of requestsOn(technician.screen)) diary.blame(id, 'can be neither sent nor given up');
  for (const item of items.filter(({ saved, isDiscarded }) => saved && !isDiscarded)) {
    const last = technician.screen.get(item.id)?.value ?? REMOVED;
    const isRight = last === REMOVED ? !isOnServer(item) : item.held.every((held) => held === last);
    diary.blame(item, !isRight && `ends as ${item.held} on the server and ${last} on the device`);
  }
  const queues = await world.finish('list the queues', world.app.queuesWithEvents);
  diary.blame(`The queue ${queues}`, !!queues?.length && 'holds events of which the device shows nothing');
  diary.throwIfBroken();
}
