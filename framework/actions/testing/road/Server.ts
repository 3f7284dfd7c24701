import { type BackOffice, type Change, isWrong } from './BackOffice';
import type { Dice } from './Dice';
import { type Item, isOnServer, REMOVED } from './model';

/** What can befall a request. Each trouble means something to some kinds of request, and nothing to the others. */
export const TROUBLES = [
  'unreachable',
  'overloaded',
  'sign-in page of the network',
  'answer lost',
  'answer never comes',
  'body broken',
  'error',
  'transaction fails',
  'transaction slow',
  'transaction forgotten',
] as const;
export type Trouble = (typeof TROUBLES)[number];

type Changes = readonly [Change, ...Change[]];

/** The addresses of the requests that change no record. */
const REQUEST = /\/(Print|K8DeallocationHistory|Transaction)\/|\/Rescinded$/;

/** Gives what a post and its repetition have in common. Only a report's save has the same row in two of its requests. */
const postOf = (changes: readonly Pick<Change, 'item' | 'value'>[], path = ''): string =>
  `${changes[0]?.item.id} ${changes[0]?.item.kind === 'report' ? path : ''} ${changes.map(({ value }) => value)}`;

const SLOW_MS = 180_000;
const LOOKS_THAT_WILL_DO = 3;
const ENDINGS = { 'transaction fails': 'fails', 'transaction forgotten': 'is forgotten' } as const;
const refusal = (status: number): Response => Response.json({ Title: 'No' }, { status });

/** The server's front: it lets requests in, troubles them, and blames those that should never have been sent. */
export class Server {
  /** The trouble of the next request. */
  trouble: () => Trouble | undefined = () => undefined;
  /** True: every look whether an order has arrived is answered with an error. */
  failsToLookUp = false;
  readonly #users = new Map<string, string>();
  #tokensGiven = 0;
  #hasSwallowedUpload = false;
  readonly #posted = new Set<string>();
  /** Orders whose only creation so far got no answer, with its value, until the app has looked them up. */
  readonly #toLookUp = new Map<Item, number>();
  readonly #failedLooks = new Map<Item, number>();
  readonly #postedOrders = new Set<Item>();
  /** Pictures whose search was answered with an error. When they are resent all the same, they may be filed twice. */
  readonly #failedSearches = new Set<Item>();

  constructor(
    readonly office: BackOffice,
    readonly dice: Dice,
  ) {}

  newToken(user: string): string {
    const token = `${user}-${++this.#tokensGiven}`;
    this.#users.set(token, user);
    return token;
  }
  expireTokens(): void {
    this.#users.clear();
  }

  /** Answers a request; 'never' stands for an answer that does not come. */
  async answer(request: Request): Promise<Response | 'never'> {
    if (request.method === 'HEAD') return new Response();
    const { pathname, searchParams } = new URL(request.url);
    const [key = ''] = searchParams.values();
    const body = await request.text();
    const trouble = this.trouble();
    const user = this.#users.get(request.headers.get('Authorization')?.split(' ')[1] ?? '');
    const { diary } = this.office;
    const line = `  ${request.method} ${pathname} ${key} ${body.replaceAll(/,?"(Remark|TableID|Service\w+ID)":"[^"]*"|,"item":.*\}(?=\})/g, '')} ${trouble ?? ''}`;
    diary.note(user || pathname === '/token' ? line : `${line} (401)`);
    this.office.work();

    if (trouble === 'unreachable') throw new TypeError('Failed to fetch');
    if (trouble === 'overloaded') return refusal(this.dice.pick([429, 502, 503, 504]));
    // The network that has answered an upload also answers the question whether the document server is there.
    const isQuestion = pathname.endsWith('/api/items/search');
    if (trouble === 'sign-in page of the network' || (isQuestion && this.#hasSwallowedUpload)) {
      this.#hasSwallowedUpload = !isQuestion;
      return new Response('<html>');
    }
    const answer = this.#route(pathname, key, body, user, trouble);
    if (trouble === 'answer lost') throw new TypeError('Failed to fetch');
    return trouble === 'answer never comes' ? 'never' : answer;
  }

  #route(path: string, key: string, body: string, user: string | undefined, trouble?: Trouble): Response {
    if (path === '/token') return trouble === 'error' ? refusal(500) : this.#renew(body);
    if (!user) return refusal(401);
    if (path.endsWith('/CreateUserContextFromLoginName'))
      return Response.json({ User: user, LoginName: user });
    if (path.endsWith('/GetSubtableContent')) return Response.json({}); // no job has notes of others
    if (path.endsWith('/api/items/search')) return this.#search(key, trouble);
    if (path.endsWith('/Transaction')) return this.#poll(Number(key), trouble);
    if (path.endsWith('/Get')) return this.#lookUp(this.#item(key), trouble);
    const { job, ServiceAssignmentID } = body.startsWith('{') ? JSON.parse(body) : {};
    const asked = job ?? (path.includes('/SafetyCheck/') && ServiceAssignmentID);
    if (asked || REQUEST.test(path)) return this.#ask(path, this.#item(asked || key), trouble);
    const changes = this.#changesOf(path, key, body);
    this.#inspect(path, changes, user, trouble);
    return this.#post(changes, trouble);
  }

  #renew(form: string): Response {
    const user = new URLSearchParams(form).get('refresh_token') ?? '';
    return Response.json({ access_token: this.newToken(user), expires_in: 3_600 });
  }

  #poll(id: number, trouble?: Trouble): Response {
    if (trouble === 'error') return refusal(this.dice.pick([400, 403, 500]));
    const Status = this.office.statusOf(id);
    return Status ? Response.json({ Status }) : refusal(404);
  }

  #lookUp(order: Item, trouble?: Trouble): Response {
    if (trouble === 'error' || (this.failsToLookUp && this.#toLookUp.has(order))) {
      const failed = (this.#failedLooks.get(order) ?? 0) + 1;
      this.#failedLooks.set(order, failed);
      if (failed >= LOOKS_THAT_WILL_DO) this.#toLookUp.delete(order);
      return refusal(500);
    }
    this.#toLookUp.delete(order);
    return isOnServer(order)
      ? Response.json({ PrimaryKey: order.id, ServiceOrderHeadID: order.id })
      : refusal(404);
  }

  /** Finds the picture that the query names, if it is one. */
  #search(query: string, trouble?: Trouble): Response {
    const picture = this.office.items.find(({ id }) => query.includes(id));
    if (trouble === 'error') {
      if (picture) this.#failedSearches.add(picture);
      return refusal(500);
    }
    const filename = `${picture?.id} ${picture?.held[0]}`;
    const found = picture && isOnServer(picture) ? [{ resrs: { res: [{ filename }] } }] : [];
    return Response.json({ items: { searchCount: found.length, item: found } });
  }

  /** Refuses some requests that change no record: a job may have no printer. */
  #ask(path: string, job: Item, trouble?: Trouble): Response {
    const isAboutJob = !path.includes('/Transaction/');
    this.office.diary.blame(job, isAboutJob && !isOnServer(job) && `gets ${path} before it arrives`);
    return trouble === 'error' || this.dice.chance(0.3) ? refusal(400) : Response.json({});
  }

  #post(changes: Changes, trouble?: Trouble): Response {
    const { office, dice } = this;
    const [{ item, value }] = changes;
    const isPicture = item.kind === 'picture'; // its server is done with it at once
    if (trouble === 'error' || (changes.some(isWrong) && (isPicture || dice.chance(0.5)))) {
      office.refuse(changes);
      return refusal(dice.pick([400, 500]));
    }
    if (value === REMOVED && !isOnServer(item) && !office.isAtWorkOn(item)) return refusal(404);
    if (isPicture) {
      office.take(changes, 0);
      office.work();
      return new Response('{}');
    }
    const takesMs = trouble === 'transaction slow' ? dice.below(SLOW_MS) : dice.pick([0, 0, 3_000, 12_000]);
    const id = office.take(changes, takesMs, ENDINGS[trouble as keyof typeof ENDINGS]);
    office.work();
    if (!trouble && office.isCompleted(id) && dice.chance(0.5)) return Response.json({});
    const headers = { 'TavrinCore-TransactionID': String(id) };
    return new Response(trouble === 'body broken' ? '{"Prim' : '{}', { headers });
  }

  /** Blames a post that breaks a law by coming at all. */
  #inspect(path: string, changes: Changes, user: string, trouble?: Trouble): void {
    const { diary } = this.office;
    const [{ item, value }] = changes;
    const post = postOf(changes, path);
    const isRepeated = this.#posted.has(post) && value > item.mayRepeatUpTo;
    const isOrphan = !!item.job && !isOnServer(item.job) && value !== REMOVED;
    const isFiledTwice =
      item.kind === 'picture' &&
      item.held[0] === value &&
      !item.lostItsPlace &&
      !this.#failedSearches.has(item);
    const isUnchecked = this.#toLookUp.get(item) === value && !item.lostItsPlace;
    diary.blame(item, user !== item.user && `is sent in the name of ${user}`);
    diary.blame(item, isOrphan && `arrives before its parent ${item.job?.id}`);
    diary.blame(item, isRepeated && `is sent twice with ${value}, without a fault`);
    diary.blame(item, isFiledTwice && `is filed twice with ${value}`);
    diary.blame(item, isUnchecked && 'is created again without a look whether it has arrived');

    const isUnheard = trouble === 'answer lost' || trouble === 'answer never comes';
    if (isUnheard) for (const { item } of changes) item.mayRepeatUpTo = item.entered;
    if (isUnheard && item.kind === 'order' && !this.#postedOrders.has(item) && !item.wasCorrected)
      this.#toLookUp.set(item, value);
    this.#postedOrders.add(item);
    this.#posted.add(post);
  }

  #changesOf(path: string, key: string, body: string): Changes {
    if (path.endsWith('/Remove'))
      return [{ item: this.#item(key), part: 0, value: REMOVED, needsRecord: false }];
    const posted = JSON.parse(body);
    const [first, ...others] = Array.isArray(posted) ? posted.map(({ Value }) => Value) : [posted];
    const changeOf = ({ PrimaryKey, Qty }: { PrimaryKey: string; Qty?: number }): Change => {
      const [id = '', place = 0] = PrimaryKey.split('.');
      const [item, part] = [this.#item(id), Number(place)];
      // An update leaves out what the server has: that stays as it is.
      return { item, part, value: Qty ?? item.held[part] ?? 0, needsRecord: path.endsWith('/Update') };
    };
    return [changeOf(first), ...others.map(changeOf)];
  }

  #item(id: string): Item {
    const item = this.office.items.find((known) => known.id === id);
    if (item) return item;
    this.office.diary.blame(`"${id}"`, 'is sent, and nobody has entered it');
    throw new Error(`There is no record ${id}`);
  }
}
