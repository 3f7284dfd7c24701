/*
 * Makes trouble for a simulated day, on the device or between the app and its servers. What
 * strikes the device returns a function that undoes it, so that nothing reaches into the next
 * step. What stands in the network gets each request with the means to send it on, and may delay
 * it, answer in its place or throw. Whether it does so before or after sending decides if the
 * server has taken the change. Chances and lengths come from the day's dice.
 */
import type { Day, Send } from './Day';

/** What can befall a step. It ends with the step; "strike" and "network" may stand alone. */
export interface Fault {
  /** Sets something off before the step, and gives what ends it. */
  readonly strike?: (day: Day) => () => void;
  /** Stands between the app and the servers. */
  readonly network?: (day: Day, request: Request, send: Send) => Promise<Response>;
}

const isRead = ({ method }: Request): boolean => method === 'GET';
/**
 * Fails as fetch does when no answer comes, with a TypeError instead of a status.
 */
const unreachable = (): never => {
  throw new TypeError('Failed to fetch');
};

/** Another answers in the servers' place, and they hear nothing. */
const answeredBy = (status: number, page: string): Fault => ({
  // Builds a new response for each request, since a body can be read only once.
  network: async () => new Response(page, { status, headers: { 'Content-Type': 'text/html' } }),
});

export const FAULTS = {
  'the app is killed': {
    strike({ device, dice }) {
      // The limit is picked before the number, which makes early ends more frequent than one draw
      // up to 200 would.
      device.killAfter(1 + dice.below(dice.pick([20, 200])));
      // Takes back an end that hasn't come yet; otherwise it would hit a later step.
      return () => device.killAfter(Number.POSITIVE_INFINITY);
    },
  },
  'the disk is full': {
    strike({ device, dice }) {
      let refused = 1 + dice.below(dice.pick([3, 30]));
      // Compares first and counts down after: with 2, two calls find the disk full and the third
      // finds room again, even within the step.
      device.isDiskFull = () => refused-- > 0;
      return () => {
        device.isDiskFull = () => false;
      };
    },
  },
  'there is no network': {
    strike({ device }) {
      device.setConnection('none');
      return () => device.setConnection('wifi');
    },
    network: unreachable,
  },
  'answers are late': {
    async network({ device, dice }, request, send) {
      await device.wait(dice.below(4_000));
      const answer = await send(request);
      await device.wait(dice.below(4_000));
      return answer;
    },
  },
  'some answers overtake others': {
    async network({ device, dice }, request, send) {
      const answer = await send(request);
      if (dice.chance(0.3)) await device.wait(dice.below(40_000));
      return answer;
    },
  },
  'every second read is refused': {
    network: async ({ dice }, request, send) =>
      isRead(request) && dice.chance(0.5) ? Response.json({ Title: 'No' }, { status: 500 }) : send(request),
  },
  'changes are refused': {
    network: async ({ dice }, request, send) =>
      !isRead(request) && dice.chance(0.5) ? Response.json({ Title: 'No' }, { status: 400 }) : send(request),
  },
  'answers are lost': {
    // Sends first and fails afterwards, so the server may have carried out what the app takes for
    // unsent.
    async network({ dice }, request, send) {
      const answer = await send(request);
      return dice.chance(0.5) ? unreachable() : answer;
    },
  },
  'a filter takes away what is sent': {
    network: async ({ dice }, request, send) =>
      isRead(request) || !request.url.includes('/REST') || dice.chance(0.5)
        ? send(request)
        : new Response(''),
  },
  'the network answers with an empty page': answeredBy(200, ''),
  'the network answers with its sign-in page': answeredBy(200, '<!doctype html><title>Welcome</title>'),
  'a proxy refuses everything': answeredBy(403, '<!doctype html><title>Forbidden</title>'),
} satisfies Readonly<Record<string, Fault>>;

/** The server has taken a change, and others work on its record before the app sends it once more. */
export const LOST_ANSWERS = {
  'answers to changes are lost': {
    async network({ dice, meanwhile }, request, send) {
      // Reads a copy, because the body can be read only once and send still needs it.
      const change = await request.clone().text();
      const answer = await send(request);
      if (!answer.headers.has('TavrinCore-TransactionID') || dice.chance(0.5)) return answer;
      // Runs after the server has taken the change and before the app sees the failure, so the
      // record can differ by the time of the next attempt.
      meanwhile(change.toUpperCase());
      return unreachable();
    },
  },
} satisfies Readonly<Record<string, Fault>>;
