// Networks that answer in place of the servers, and servers that refuse without data.
import type { DemoServer } from 'tavrin-server/server';
import type { Fault } from './faults';

const OPENS_AFTER_MS = [2_000, 20_000, Number.POSITIVE_INFINITY];
const ofType = (type: string) => ({ headers: { 'Content-Type': type } });

const pageOf = (status: number) => () =>
  new Response('<!doctype html><title>Welcome</title>', { status, ...ofType('text/html') });

/** What networks answer in place of the servers, which hear nothing of it. */
export const FOREIGN_ANSWERS = {
  'the network answers with pages': pageOf(200),
  'the network answers with pages of status 400': pageOf(400),
  'the network refuses everybody': () => new Response(null, { status: 401 }),
  'the network answers with pages of status 401': pageOf(401),
  'the network answers with pages of status 403': pageOf(403),
  'the network answers with pages of status 404': pageOf(404),
  'the network answers with pages of status 405': pageOf(405),
  'the network answers with pages of status 500': pageOf(500),
  'the network answers with pages of status 502': pageOf(502),
  'the network answers with nothing': () => new Response(''),
  'the network answers with data of its own': () =>
    Response.json({ status: 'sign-in required', portal: 'https://hotel.test/' }),
} satisfies Readonly<Record<string, () => Response>>;
type Network = keyof typeof FOREIGN_ANSWERS;
export const NETWORKS = Object.keys(FOREIGN_ANSWERS) as Network[];

/** The network answers for a while, or to the end of the step. */
function foreign(answer: () => Response): Fault {
  let opensAt = 0;
  return {
    strike({ device, dice }) {
      opensAt = device.now + dice.pick(OPENS_AFTER_MS);
      return () => undefined;
    },
    network: async ({ device }, request, send) => (device.now < opensAt ? answer() : send(request)),
  };
}
export const FOREIGN_NETWORKS = Object.fromEntries(
  NETWORKS.map((network) => [network, foreign(FOREIGN_ANSWERS[network])]),
) as Readonly<Record<Network, Fault>>;

/** An error in a server's own words. */
type Wording = (status: number) => Response;
const inPage: Wording = (status) =>
  new Response('<html><body>Not like that</body></html>', { status, ...ofType('text/html') });
const inText: Wording = (status) => new Response('Not like that', { status, ...ofType('text/plain') });
const inSilence: Wording = (status) => new Response(null, { status });

const isRead = ({ method, url }: Request): boolean =>
  method === 'GET' || url.includes('/CreateUserContextFromLoginName');
const refusing = (wording: Wording): Fault => ({
  network: async ({ dice }, request, send) =>
    isRead(request) || dice.chance(0.5) ? send(request) : wording(dice.pick([400, 404, 409, 500])),
});
/** The server is there all the time, and means it. */
export const WORDLESS_REFUSALS = {
  'changes are refused with a page': refusing(inPage),
  'changes are refused in plain text': refusing(inText),
  'changes are refused without a word': refusing(inSilence),
} satisfies Readonly<Record<string, Fault>>;

/** Makes the servers word all their errors so. That a record is not there becomes one. */
const wordedAs =
  (wording: Wording) =>
  (server: DemoServer): void => {
    const { fetch } = server;
    server.fetch = async (request) => {
      const answer = await fetch(request);
      const isLookup = answer.ok && /\/Get\?/.test(request.url);
      if (isLookup && (await answer.clone().text()) === '{}') return wording(404);
      return answer.ok || answer.status === 401 ? answer : wording(answer.status);
    };
  };
export const WORDINGS = {
  inPage: wordedAs(inPage),
  inText: wordedAs(inText),
  inSilence: wordedAs(inSilence),
};
