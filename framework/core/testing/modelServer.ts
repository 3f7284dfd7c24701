import type { Device } from './device';

export interface Save {
  PrimaryKey: string;
  user: string;
  queueId: string;
  /** Counts the queue's changes. */
  number: number;
}

/** What the server does with a request. */
export type Fate =
  | 'ok'
  | 'refused'
  | 'broken'
  | 'unauthorized'
  | 'unreachable'
  /** The request takes effect, and the answer is lost. */
  | 'unheard'
  | 'failing'
  /** The request's transaction outlasts the app's polls, and is then lost. */
  | 'pending';

const PENDING_POLLS = 5;

const otherWork = () =>
  new Promise<void>((resolve) => {
    if (typeof setImmediate === 'function') setImmediate(resolve);
    else setTimeout(resolve); // a browser
  });

/** Takes every other save by a transaction, of which each third one is still pending at the first poll. */
export class ModelServer {
  /** The saves in the order in which they took effect; the same one twice does no harm. */
  readonly saves: Save[] = [];
  readonly requests: string[] = [];
  /** Changes that came with the credentials of another user. */
  readonly misattributed: Save[] = [];
  /** Most requests that were open at a time. */
  sideBySide = 0;
  #open = 0;
  readonly #polls = new Map<string, { fate: Fate; left: number }>();

  /** `delay`: 0 to 1 */
  constructor(
    public fate: (request: Request) => Fate = () => 'ok',
    readonly delay: () => number = () => 0,
  ) {}

  readonly fetch = async (request: Request): Promise<Response> => {
    const url = new URL(request.url);
    this.requests.push(`${request.method} ${url.pathname.replace('/REST', '')}${url.search}`);
    this.sideBySide = Math.max(this.sideBySide, ++this.#open);
    for (let wait = this.delay() * 5; wait >= 0; wait--) await otherWork();
    this.#open--;
    const fate = this.fate(request);
    if (fate === 'unreachable') throw new TypeError('Failed to fetch');
    if (fate === 'unauthorized') return Response.json({}, { status: 401, statusText: 'Unauthorized' });
    const answer = url.pathname.endsWith('/Transaction')
      ? this.#poll(url.searchParams.get('TransactionID') ?? '')
      : this.#save(fate, (await request.json()) as Save, request.headers.get('Authorization'));
    if (fate === 'unheard') throw new TypeError('Failed to fetch');
    return answer;
  };

  #save(fate: Fate, save: Save, user: string | null): Response {
    if (save.user !== user) this.misattributed.push(save);
    if (fate === 'refused') return Response.json({ Title: 'No' }, { status: 400, statusText: 'Bad Request' });
    if (fate === 'broken') return new Response('oops', { status: 500, statusText: 'Internal Server Error' });
    if (fate === 'ok' || fate === 'unheard') this.saves.push(save);
    if (fate === 'ok' && this.saves.length % 2 === 0) return Response.json({}); // done, without a transaction
    const number = this.#polls.size + 1;
    this.#polls.set(`T${number}`, {
      fate,
      left: fate === 'pending' ? PENDING_POLLS : Number(number % 3 === 0),
    });
    return Response.json({}, { headers: { 'TavrinCore-TransactionID': `T${number}` } });
  }

  #poll(id: string): Response {
    const transaction = this.#polls.get(id);
    if (!transaction) return Response.json({ Title: 'Unknown transaction' }, { status: 404 });
    if (transaction.left-- > 0) return Response.json({ Status: 7 });
    if (transaction.fate === 'pending')
      return Response.json({ Title: 'Unknown transaction' }, { status: 404 });
    if (transaction.fate === 'failing') return Response.json({ Status: 4, Error: 'The line is locked' });
    return Response.json({ Status: 3, Error: null });
  }
}

const ENDPOINT = 'https://server.test/REST';

/** Starts the app on a device, where this user is signed in. */
export const startApp = (device: Device, user = 'ANNA', beforeQueues: () => void = () => undefined) =>
  device.start(async () => {
    const { registerAuthorization } = await import('../auth/authorization');
    const { lockAuthenticatedRequests, unlockAuthenticatedRequests } = await import(
      '../auth/authenticatedRequests'
    );
    const { setOwner } = await import('../auth/owner');
    const { database } = await import('../database/database');
    const { eventEmitter } = await import('../eventEmitter');
    const { relayConnectivity } = await import('../net/connectivity');
    const { settings } = await import('../settings');
    const { queueHooks } = await import('../queue/hooks');
    const { create, remove, update } = await import('../write/write');
    const { isStopped, queue, queueManager, startQueues } = await import('../queue/queueManager');

    let credentials: string | null = user;
    registerAuthorization(async (options) => {
      const Authorization = credentials;
      await otherWork();
      return Authorization === null ? null : { ...options, headers: { ...options.headers, Authorization } };
    });
    relayConnectivity();
    await setOwner(user, ENDPOINT);
    beforeQueues();
    await startQueues();

    async function signOut(): Promise<void> {
      credentials = null;
      await lockAuthenticatedRequests();
    }
    async function signIn(next: string): Promise<void> {
      await signOut();
      await setOwner(next, ENDPOINT);
      credentials = next;
      await unlockAuthenticatedRequests();
    }
    return {
      queue,
      queueManager,
      queueHooks,
      create,
      update,
      remove,
      eventEmitter,
      database,
      settings,
      isStopped,
      signIn,
      signOut,
    };
  });
export type App = Awaited<ReturnType<typeof startApp>>;
