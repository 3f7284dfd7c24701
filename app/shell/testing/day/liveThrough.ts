import type { Script } from 'node:vm';
import type { DemoServer } from 'tavrin-server/server';
import type { Switches } from 'tavrin-server/switches/Switchboard';
import { Day } from './Day';
import { ELSEWHERE } from './elsewhere';
import { FAULTS, type Fault, LOST_ANSWERS } from './faults';
import { FOREIGN_NETWORKS, WORDLESS_REFUSALS } from './foreignNetworks';
import { goHome } from './hands';
import { brokenLaw, leftLying } from './laws';
import type { Screen } from './Page';
import { HURRIED_STEPS, SIGNING_STEPS, STEPS, type Steps, WRITING_STEPS } from './steps';

const STEP_COUNT = 14;
/** Each step takes long there. */
const STEP_COUNT_IN_BAD_NETWORK = 8;
const MOMENT_MS = 2_000;
const SHARE_IN_TROUBLE = 0.4;
const lotsOf = (steps: Steps) =>
  steps.flatMap(([weight, take]) => Array.from({ length: weight }, () => take));

/** Takes one step while a fault is on. What was cut off then is taken up again from the agenda. */
async function inTrouble(day: Day, { strike, network }: Fault, take: () => Promise<void>): Promise<void> {
  const end = strike?.(day);
  if (network) day.network = (request, send) => network(day, request, send);
  await day.attempt(take);
  day.network = day.usualNetwork;
  end?.();
  if (!day.device.isRunning) await day.reopen();
}

const KNOWN = { ...FAULTS, ...LOST_ANSWERS, ...ELSEWHERE, ...FOREIGN_NETWORKS, ...WORDLESS_REFUSALS };
export interface KindOfDay {
  readonly faults: readonly (keyof typeof KNOWN)[];
  /** The network is as bad all day, but for a few places. */
  readonly isBadAllDay?: boolean;
  readonly steps?: Steps;
  readonly screen?: Screen;
  readonly settings?: Switches['settings'];
  readonly features?: Switches['features'];
  /** Changes the server's data before the day. */
  readonly prepare?: (server: DemoServer) => void;
  /** What others do between two steps, while a form is open, and on the record of a change whose answer was lost. */
  readonly others?: (day: Day, lost?: string) => void;
  /** Says which further law is broken in the end. */
  readonly law?: (day: Day) => Promise<string | undefined>;
  readonly isByGateway?: boolean;
  /** Whether each answer takes a moment on every such day. */
  readonly hasDelays?: boolean;
  /** Whether all leaves by itself once the network is good. */
  readonly leavesByItself?: boolean;
}
const ALL = Object.keys(FAULTS) as (keyof typeof FAULTS)[];
/** A signature that was refused gives way to the next one. */
const WITHOUT_REFUSAL = ALL.filter((fault) => !fault.includes('refuse'));
/**
 * One day on which nothing goes wrong, one with each fault, one with them all, one of signatures; then two on which the
 * network is bad all day.
 */
const DAYS: readonly KindOfDay[] = [
  { faults: [] },
  ...ALL.map((fault) => ({ faults: [fault] })),
  { faults: ALL },
  { faults: WITHOUT_REFUSAL, steps: SIGNING_STEPS },
  { faults: ['answers are late'], isBadAllDay: true, steps: HURRIED_STEPS, screen: 'tablet' },
  { faults: ['every second read is refused'], isBadAllDay: true, steps: WRITING_STEPS, screen: 'tablet' },
];
export const SEEDS_OF_ALL_DAYS = DAYS.length;

/** Somebody has begun notes on every second job: whoever cannot read them must not begin others. The rest have none yet. */
function beginNotes({ store, newId }: DemoServer): void {
  const notes = store.table('ServiceRepairNotebook');
  for (const [index, { PrimaryKey }] of store.table('ServiceAssignment').all().entries())
    if (index % 2 && !notes.where({ ServiceAssignmentID: PrimaryKey }).length)
      notes.save({ PrimaryKey: newId(), ServiceAssignmentID: PrimaryKey, Status: 20, TextData: '' });
}

/** A random day of the demo's technician, and an evening on which everything works. */
export async function liveThrough(
  seed: number,
  app: Script,
  days: readonly KindOfDay[] = DAYS,
): Promise<void> {
  const place = (seed - 1) % days.length;
  const turn = place + Math.floor((seed - 1) / days.length); // each kind of day meets either network in turn
  const {
    faults,
    isBadAllDay = false,
    steps = STEPS,
    screen = seed % 3 === 0 ? 'tablet' : 'phone',
    settings,
    features,
    prepare,
    others,
    law,
    isByGateway,
    hasDelays = Boolean(turn & 2),
    leavesByItself = false,
  } = days[place] ?? { faults: ALL };
  const lots = lotsOf(steps);
  const day = await Day.begin(seed, app, {
    ...{ screen, isByGateway, hasDelays },
    prepare(server) {
      beginNotes(server);
      prepare?.(server);
    },
    features: { HandlingMultipleSignatures: true, ...features },
    settings: {
      techtosignoffmultipletimes: 'true',
      repstosignoffmultipletimes: 'true',
      AllowParallelOperation: '1',
      autoreporttime: String(seed % 2 === 0),
      materiallinewithlinetype1: 'true',
      ...settings,
    },
  });
  const { dice } = day;
  const { network }: Fault = (isBadAllDay && faults[0] && KNOWN[faults[0]]) || {};
  if (network) day.network = day.usualNetwork = (request, send) => network(day, request, send);
  day.meanwhile = (lost) => void (others && dice.chance(0.5) && others(day, lost));
  try {
    await day.pass(1);
    for (let count = 0; count < (isBadAllDay ? STEP_COUNT_IN_BAD_NETWORK : STEP_COUNT); count++) {
      const take = dice.pick(lots);
      const name =
        faults.length && dice.chance(isBadAllDay ? 1 : SHARE_IN_TROUBLE) ? dice.pick(faults) : undefined;
      day.note(`${take.name}${name ? `, and ${name}` : ''}`);
      await (name ? inTrouble(day, KNOWN[name], () => take(day)) : take(day));
      await goHome(day.page);
      await day.takeBack();
      // What changes between the app's look at a record and its change is beyond the app, so others let that arrive.
      if (others) await day.device.advance(MOMENT_MS);
      others?.(day);
      await day.pass(1 + dice.below(5));
      if (day.broken) break;
    }
    day.walkOn();
    day.meanwhile = () => undefined;
    const broken = (leavesByItself && (await leftLying(day))) || (await brokenLaw(day)) || (await law?.(day));
    if (broken) throw new Error(broken);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
