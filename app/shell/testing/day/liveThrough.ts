import type { Script } from 'node:vm';
import { Day } from './Day';
import { FAULTS, type Fault } from './faults';
import { goHome } from './hands';
import { brokenLaw } from './laws';
import { STEPS } from './steps';

const STEP_COUNT = 14;
const SHARE_IN_TROUBLE = 0.4;
const lots = STEPS.flatMap(([weight, take]) => Array.from({ length: weight }, () => take));

/** Takes one step while a fault is on. What was cut off then is taken up again from the agenda. */
async function inTrouble(day: Day, { strike, network }: Fault, take: () => Promise<void>): Promise<void> {
  const end = strike?.(day);
  if (network) day.network = (request, send) => network(day, request, send);
  await day.attempt(take);
  day.network = (request, send) => send(request);
  end?.();
  if (!day.device.isRunning) await day.reopen();
}

const all = Object.entries(FAULTS);
/** The first seed has no faults, each of the next has another one, then one has them all, and so on. */
export const SEEDS_OF_ALL_FAULTS = all.length + 2;

/** A random day of the demo's technician, and an evening on which everything works. */
export async function liveThrough(seed: number, app: Script): Promise<void> {
  const turn = (seed - 1) % SEEDS_OF_ALL_FAULTS;
  const faults = turn > all.length ? all : all.slice(turn - 1, turn);
  const day = await Day.begin(seed, app, {
    screen: seed % 3 === 0 ? 'tablet' : 'phone',
    settings: {
      AllowParallelOperation: '1',
      autoreporttime: String(seed % 2 === 0),
      materiallinewithlinetype1: 'true',
    },
  });
  const { dice } = day;
  try {
    await day.pass(1);
    for (let count = 0; count < STEP_COUNT; count++) {
      const take = dice.pick(lots);
      const [name, fault] = (dice.chance(SHARE_IN_TROUBLE) && faults.length && dice.pick(faults)) || [];
      day.note(`${take.name}${name ? `, and ${name}` : ''}`);
      await (fault ? inTrouble(day, fault, () => take(day)) : take(day));
      await goHome(day.page);
      await day.takeBack();
      await day.pass(1 + dice.below(5));
    }
    const broken = await brokenLaw(day);
    if (broken) throw new Error(broken);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
