import { settings } from '../settings';
import type { StoredEvent } from './queueTables';
import { type Outcome, request } from './request';

/** Status of a server transaction. */
const COMPLETED = 3;
const STILL_AT_WORK: readonly number[] = [1, 2, 5, 7]; // created, sent, resent, pending

const DEFAULT_COUNT = 5;
const DEFAULT_INTERVAL_MS = 5_000;
const SHORTEST_INTERVAL_MS = 100;

/** Read at every poll, so that a change of the settings holds at once. */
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
export async function pollTransaction(event: StoredEvent): Promise<Outcome> {
  const { transactionId, ajaxOptions } = event;
  const { endpointUrl, zelk } = ajaxOptions;
  const urlResource = `/Transaction?TransactionID=${encodeURIComponent(transactionId)}`;
  const withoutFile = { ...event, fileInformation: null };
  const outcome = await request(withoutFile, { type: 'GET', urlResource, endpointUrl, zelk }, ({ body }) => {
    const { Status, Error: text } = Object(body) as { Status?: unknown; Error?: unknown };
    const status = Number(Status);
    if (status === COMPLETED) return { is: 'COMPLETED' };
    if (STILL_AT_WORK.includes(status)) return { is: 'PENDING' };
    return {
      is: 'REFUSED',
      response: { Error: String(text || `Transaction ${transactionId} has status ${Status}`) },
    };
  });
  // With an HTTP status it is the question that was refused, not the change: it counts as a try.
  return outcome.is === 'REFUSED' && outcome.response.status ? { is: 'PENDING' } : outcome;
}
