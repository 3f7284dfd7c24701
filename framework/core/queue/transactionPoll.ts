import { settings } from '../settings';
import { type Answer, NOT_FOUND, request } from './request';
import type { StoredEvent } from './storedEvent';

/** Status of a server transaction. */
const COMPLETED = 3;
const STILL_AT_WORK: readonly number[] = [1, 2, 5, 7]; // created, sent, resent, pending

const DEFAULT_COUNT = 5;
const DEFAULT_INTERVAL_MS = 5_000;
const SHORTEST_INTERVAL_MS = 100;

/** How often and how far apart a transaction is polled. Read at every poll, so that a change of the settings holds at once. */
export const pollSettings = {
  count: (): number => Math.max(numberOf('transactionPollCount', DEFAULT_COUNT), 1),
  intervalMs: (): number =>
    Math.max(numberOf('transactionPollRetryInterval', DEFAULT_INTERVAL_MS), SHORTEST_INTERVAL_MS),
};

function numberOf(key: string, otherwise: number): number {
  const value = Number.parseFloat(settings.peek(key) ?? '');
  return Number.isFinite(value) ? value : otherwise;
}

/** Asks once how far the server is with an event that it has taken. */
export async function pollTransaction(event: StoredEvent): Promise<Answer> {
  const { transactionId, ajaxOptions, stoppedBy } = event;
  const { endpointUrl, zelk } = ajaxOptions;
  const urlResource = `/Transaction?TransactionID=${encodeURIComponent(transactionId)}`;
  const withoutFile = { ...event, fileInformation: null };
  const answer = await request(withoutFile, { type: 'GET', urlResource, endpointUrl, zelk });
  if (answer.is === 'ANSWERED') return stateOf(transactionId, answer.body);
  if (answer.is !== 'REFUSED') return answer;
  // It is the question that was refused, not the change: that counts as a try. A fresh transaction may be unknown for
  // a while, so only one that is still unknown after its time-out counts as lost.
  const isLost = answer.response.status === NOT_FOUND && stoppedBy === 'TIMED_OUT';
  return { is: isLost ? 'FORGOTTEN' : 'PENDING' };
}

function stateOf(transactionId: string, body: unknown): Answer {
  const { Status, Error: text } = Object(body) as { Status?: unknown; Error?: unknown };
  const status = Number(Status ?? Number.NaN);
  if (status === COMPLETED) return { is: 'COMPLETED' };
  if (STILL_AT_WORK.includes(status) || Number.isNaN(status)) return { is: 'PENDING' };
  const reason = String(text || `Transaction ${transactionId} has status ${status}`);
  return { is: 'REFUSED', response: { Error: reason } };
}
