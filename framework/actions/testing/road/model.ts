// What the technician may rely on, said without any of the app's code: it compares what was saved, what the server
// holds and what the device shows.

/**
 * How each kind of record travels.
 *
 * - `job`: the office has made it; it is never changed.
 * - `order`: a job that is made on the device. The server can be asked whether it has arrived.
 * - `operation`: the second assignment of an order. It is saved with that, and created by the same request.
 * - `line`: it has a queue of its own, which waits for its job's.
 * - `note`: it travels in its job's queue.
 * - `status`: one record for each change of a job's status, all in the job's queue and to one address.
 * - `report`: each save of it takes two requests, in the job's queue.
 * - `picture`: an upload to the document server, in a queue of its own.
 */
const KINDS = ['job', 'order', 'operation', 'line', 'note', 'status', 'report', 'picture'] as const;
export type Kind = (typeof KINDS)[number];

/** Makes a record's id. The app tells an assignment by its GUID; `withNames` turns one into "LINE7". */
export const idOf = (kind: Kind, number: number): string =>
  `0000000${KINDS.indexOf(kind)}-0000-4000-8000-${String(number).padStart(12, '0')}`;
const isOfItem = (id: string): boolean => /^0{7}\d-0000-4000-8000-/.test(id);
export const withNames = (text: string): string =>
  text.replaceAll(
    /0{7}(\d)-0000-4000-8000-(\d{12})/g,
    (_, kind, number) => `${KINDS[kind]?.toUpperCase()}${Number(number)}`,
  );

/** The value of a record that was removed. All others count up from save to save, so a higher one is a later one. */
export const REMOVED = 1_000_000;

/** A record as the technician and the server know it. */
export interface Item {
  readonly id: string;
  readonly kind: Kind;
  readonly user: string;
  readonly job: Item | undefined;
  /** Whether it is made on the device. */
  readonly isNew: boolean;
  /** The last value that the app has confirmed as saved; 0 before the first. */
  saved: number;
  /** The last value that was entered. A kill may leave it unconfirmed, and either saved or not. */
  entered: number;
  /** What the server holds, for each request of a save; undefined while it has never had the record. */
  readonly held: (number | undefined)[];
  /** The values up to this one have met a fault, and may be sent again. */
  mayRepeatUpTo: number;
  /** The last value that was sent off, or shown as on its way. */
  handedOver?: number;
  wasRefused?: boolean;
  wasCorrected?: boolean;
  /** Whether its saves may have gone to different addresses, each of which then gets a correction's values. */
  hasTwoAddresses?: boolean;
  /** How its event may have ended without an answer, so that it has to queue up anew. */
  lostItsPlace?: 'by damage' | 'by the technician';
  /** Whether the technician has deleted its change, and so expects nothing of it. */
  isDiscarded?: boolean;
}

/** A record as the device shows it. */
export interface Shown {
  readonly status: string;
  readonly value: number | undefined;
  readonly queue: string;
}
export type Screen = ReadonlyMap<string, Shown>;

const STATES: Readonly<Record<string, 'waiting' | 'on its way' | 'failed' | 'sent'>> = {
  CACHED: 'waiting',
  CACHED_NEW: 'waiting',
  QM_SYNC_IN_PROGRESS: 'on its way',
  QM_SYNC_STOPPED_SINCE_ERROR: 'failed',
  QM_SYNC_STOPPED_SINCE_TIMEOUT: 'failed',
  CACHED_SERVICE_REPORT_FAILED: 'failed',
  QM_SYNC_WITH_SUCCESS: 'sent',
  CACHED_SERVICE_REPORT: 'sent',
};
export const stateOf = (shown: Shown | undefined) => shown && STATES[shown.status];

export const queueOf = ({ id, kind, job }: Item): string =>
  kind === 'line' || kind === 'picture' || !job ? id : job.id;
/** The records that one save of this one changes. */
export const savedWith = (item: Item, all: readonly Item[]): Item[] =>
  all.filter((other) => other === item || (other.kind === 'operation' && other.job === item));
export const isOnServer = ({ held: [value] }: Item): boolean => value !== undefined && value !== REMOVED;

/** Whether a removed record is back without content, to show a refusal that was on its way. That must not last. */
export const isGhost = (item: Item, shown: Shown | undefined): boolean =>
  item.entered === REMOVED && !!shown && shown.value === undefined;

/** The law that a record breaks, if any. `saved` is what had been confirmed when the device was asked. */
export function brokenBy(item: Item, saved: number, shown: Shown | undefined): string | undefined {
  if (item.isDiscarded) return undefined;
  if (!shown || isGhost(item, shown)) {
    if (item.entered === REMOVED && !isOnServer(item)) return undefined;
    return saved ? `is gone from the device; ${saved} was saved, the server holds ${item.held}` : undefined;
  }
  const { status, value = 0 } = shown;
  if (!stateOf(shown)) return `has the status ${status}`;
  if (value < saved) return `shows ${value} after ${saved} was saved`;
  if (status === 'QM_SYNC_STOPPED_SINCE_ERROR' && !item.wasRefused) return 'shows a refusal that never was';
  // A report whose notes were corrected ahead of its other request is due once more.
  const isDueAgain = item.kind === 'report' && item.mayRepeatUpTo >= value;
  const mayWaitAgain = item.lostItsPlace || item.job?.lostItsPlace || value === REMOVED || isDueAgain;
  if (stateOf(shown) === 'waiting' && value === saved && value === item.handedOver && !mayWaitAgain)
    return 'has dropped out of its queue without a fault';
  const hasArrived = item.held.every((held = 0) => held >= value);
  return stateOf(shown) === 'sent' && !hasArrived
    ? `is called sent with ${value}; the server holds ${item.held}`
    : undefined;
}

/** Lists what the device still has to send beside the technician's records: requests that change none, such as prints. */
export const requestsOn = (screen: Screen) =>
  [...screen].flatMap(([id, shown]) => {
    const state = stateOf(shown);
    return isOfItem(id) || state === 'sent' ? [] : { id, queue: shown.queue, state };
  });

/** Whether a record is still on its way after a quiet hour, behind nothing that the technician is asked to act on. */
export function restsInSilence(item: Item, all: readonly Item[], screen: Screen): boolean {
  const isBehindRequest = requestsOn(screen).some(
    ({ queue, state = '' }) =>
      [queueOf(item), item.job?.id].includes(queue) && ['waiting', 'failed'].includes(state),
  );
  if (isBehindRequest) return false;
  const holdsItUp = (other: Item): boolean =>
    [queueOf(item), item.job?.id].includes(queueOf(other)) &&
    ['waiting', 'failed'].includes(stateOf(screen.get(other.id)) ?? '');
  return stateOf(screen.get(item.id)) === 'on its way' && !all.some(holdsItUp);
}

/** The law that is broken when the server applies this value now, if any. */
export function brokenByApplying(item: Item, part: number, value: number, all: readonly Item[]) {
  const held = item.held[part] ?? 0;
  if (value < held) return `goes back from ${held} to ${value} on the server`;
  if (item.kind !== 'status') return undefined;
  // A status is let go with its queue. One that is corrected after its event was lost counts as made then.
  const claimsItsPlace = ({ lostItsPlace, wasCorrected }: Item): boolean =>
    lostItsPlace !== 'by the technician' && !(lostItsPlace && wasCorrected);
  const statuses = all.filter((other) => other.kind === 'status' && other.job === item.job);
  const place = statuses.indexOf(item);
  if (held) {
    const later = !item.wasCorrected && claimsItsPlace(item) && statuses.slice(place + 1).find(isOnServer);
    return later && `arrives again after the later status ${later.id}`;
  }
  const overtaken = statuses
    .slice(0, place)
    .find((other) => other.saved && !isOnServer(other) && claimsItsPlace(other));
  return overtaken && `arrives before the earlier status ${overtaken.id}`;
}
