/*
 * Builds the demo server as one Hono app with a wrapper around its fetch. The clock, store,
 * switches, tokens, failures and back office are gathered in one Demo object, which the mounted
 * servers share, so what one of them changes the others see. A request first meets answer, which
 * takes the failure ordered for it and acts on those that concern the connection. It then passes
 * the CORS and failure steps of the app and reaches the resources. Refusals thrown inside the app
 * become answers in its error handler.
 */
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { developerToken } from './access/developerToken';
import { gateway } from './access/gateway';
import { managedConfig } from './access/managedConfig';
import { signedIn } from './access/signedIn';
import { Tokens } from './access/Tokens';
import { type Clock, systemClock } from './clock';
import { accounts } from './core/accounts';
import { application } from './core/application';
import { asBuilt } from './core/asBuilt';
import { assignments } from './core/assignments';
import { baseData } from './core/baseData';
import { branding } from './core/branding';
import { entities } from './core/entities';
import { forms } from './core/forms';
import { history } from './core/history';
import { indexSearch } from './core/indexSearch';
import { materials } from './core/materials';
import { paper } from './core/paper';
import { requestLog } from './core/requestLog';
import { requestRepair } from './core/requestRepair';
import { safety } from './core/safety';
import { search } from './core/search';
import { templates } from './core/templates';
import { transactions } from './core/transactions';
import { users } from './core/users';
import type { Demo, Env, Resources } from './Demo';
import { followFeatures, seed } from './data/seed';
import { tables } from './data/tables';
import { documentServer } from './documents/documentServer';
import { control } from './failures/control';
import { Failures } from './failures/Failures';
import { Refusal } from './http/Refusal';
import { listResources } from './lists/lists';
import { Store } from './store/Store';
import { Switchboard, type Switches } from './switches/Switchboard';
import { BackOffice } from './writes/BackOffice';
import { ServerTransactions } from './writes/ServerTransactions';

/**
 * What is left out gets a default: the system clock, a freshly seeded store, random ids and the
 * password "demo".
 */
export interface ServerOptions extends Partial<Pick<Demo, 'store' | 'clock' | 'password' | 'newId'>> {
  /** Adds what only tests may use: the addresses below /_test and the sign-in as any user. */
  readonly forTests?: boolean;
  readonly switches?: Switches;
}
export interface DemoServer extends Demo {
  /** Rejects like the browser's own `fetch` when a test wants the server unreachable. */
  fetch(request: Request): Promise<Response>;
}

/**
 * The checks are registered ahead of the resources because Hono runs handlers in the order in
 * which they were added; a check added later would come after the answer.
 */
function serverOf(demo: Demo, resources: readonly Resources[], ...before: ReturnType<typeof signedIn>[]) {
  const server = new Hono<Env>();
  for (const check of before) server.use('/*', check);
  for (const add of resources) add(server, demo);
  return server;
}

/** The resources of the core server. The first that fits answers, so those of all tables come last. */
const coreResources = [
  users,
  application,
  baseData,
  listResources,
  forms,
  transactions,
  requestLog,
  requestRepair,
  assignments,
  safety,
  asBuilt,
  history,
  materials,
  search,
  indexSearch,
  accounts,
  paper,
  branding,
  templates,
  entities,
];

/** The demo servers: plain requests in, plain answers out. */
export function createServer(options: ServerOptions = {}): DemoServer {
  const clock: Clock = options.clock ?? systemClock;
  // Upper case matches the form in which tables keep their keys.
  const newId = options.newId ?? (() => crypto.randomUUID().toUpperCase());
  // Must exist before the store, whose constructor seeds at once and asks isOn while doing so.
  const switchboard = new Switchboard(options.switches);
  // The callback asks the switchboard again at each reset, so a reset after switchTo seeds by the
  // switches then in force. A store that is handed in is not seeded here.
  const store = options.store ?? new Store(tables, (now) => seed(now, switchboard.isOn), clock.now);
  const demo: Demo = {
    clock,
    newId,
    store,
    backOffice: new BackOffice(store, clock, newId),
    failures: new Failures(),
    transactions: new ServerTransactions(newId),
    tokens: new Tokens(clock, newId),
    password: options.password ?? 'demo',
    switchboard,
    // The switches are set first, since followFeatures adapts the stored data by the new state.
    // Names that are not given keep what they had.
    switchTo(switches) {
      switchboard.set(switches);
      followFeatures(store, clock.now(), switchboard.isOn);
    },
  };

  const app = new Hono<Env>();
  app.use(
    cors({
      origin: '*',
      allowMethods: ['GET', 'HEAD', 'POST', 'DELETE'],
      allowHeaders: [
        'Authorization',
        'Content-Type',
        'Accept',
        'AccessToken',
        'X-Vorra-runas-user',
        'TavrinCore-LogoutSession',
      ],
      exposeHeaders: ['TavrinCore-TransactionID'],
    }),
  );
  // Handles the failures that look like answers of the app. Other kinds go on to the routes, which
  // find the failure in c.env.
  app.use(async (c, next) => {
    const { failure } = c.env;
    if (failure?.kind === 'refused') throw new Refusal(401, 'Refused by a test');
    if (failure?.kind === 'error') throw new Refusal(failure.status, failure.text);
    if (failure?.kind === 'otherAnswer') return c.json(failure.body as Record<string, unknown>);
    return next();
  });
  // A Refusal carries its own answer. Anything else is logged, and the client hears only of a
  // plain 500.
  app.onError((error) => {
    if (error instanceof Refusal) return error.response();
    console.error(error);
    return new Refusal(500, 'The server has failed').response();
  });
  app.notFound((c) => new Refusal(404, `There is no ${c.req.method} ${c.req.path}`).response());

  // Registered before the document server is mounted on this address, or it would not run ahead of
  // it. The same documents under /kabro do not pass this check.
  app.use('/gateway/:tenant/KABRO/*', (c, next) => {
    if (/^basic /i.test(c.req.header('Authorization') ?? ''))
      throw new Refusal(401, 'The gateway takes no tokens but its own');
    return next();
  });
  const core = serverOf(demo, coreResources, signedIn(demo));
  const documents = serverOf(demo, [documentServer]);
  for (const endpoint of ['/REST', '/gateway/:tenant/K8TVRCORE/REST']) {
    // Registered before core, so the bare address answers without a sign-in.
    app.get(endpoint, (c) => c.body(null, 200)); // also answers HEAD, by which clients test whether we are there
    app.route(endpoint, core);
  }
  app.get('/kabro', (c) => c.body(null, 200));
  app.route('/kabro', documents);
  app.route('/gateway/:tenant/KABRO', documents);
  // Comes after the longer gateway addresses, so that those are tried first.
  app.route('/gateway', serverOf(demo, [gateway]));
  app.get('/managed-config.json', (c) => c.json(managedConfig(c.req.url)));
  if (options.forTests) {
    app.route('/developersts', serverOf(demo, [developerToken]));
    app.route('/_test', serverOf(demo, [control]));
  }

  // Where a failure strikes decides what the server has done: "unreachable" throws before the app
  // sees the request, so nothing is saved.
  async function answer(request: Request): Promise<Response> {
    const failure = await demo.failures.take(request);
    if (failure?.kind === 'unreachable') throw new TypeError('Failed to fetch');
    // This answer bypasses the app and its CORS step, so it brings its own header for the browser.
    if (failure?.kind === 'page')
      return new Response(failure.text, {
        status: failure.status,
        headers: { 'Content-Type': 'text/html', 'Access-Control-Allow-Origin': '*' },
      });
    // Waits on the demo's clock, so a test with its own clock decides when this ends.
    if (failure?.kind === 'slow') await clock.wait(failure.delayMs);
    const response = await app.fetch(request, { failure });
    // The app has already done its work here; only the caller does not learn of it.
    if (failure?.kind === 'answerLost') throw new TypeError('Failed to fetch');
    return response;
  }

  return {
    ...demo,
    fetch(request) {
      const { signal } = request;
      // A signal that is already aborted fires no further event, hence the separate check.
      const aborted = new Promise<never>((_, reject) => {
        if (signal.aborted) reject(signal.reason);
        signal.addEventListener('abort', () => reject(signal.reason), { once: true });
      });
      // An abort ends only the waiting. The request itself runs on and may still change the store.
      return Promise.race([aborted, answer(request)]);
    },
  };
}
