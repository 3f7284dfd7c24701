import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { currentOwner } from '../auth/owner';
import { events } from '../constants';
import { environment } from '../environment';
import { eventEmitter } from '../eventEmitter';
import { isOnline, probe } from './connectivity';
import { isCoreServer } from './serverAddress';
import { serverProof } from './serverProof';
import { type Doubt, silence } from './silence';

const REQUEST_OVERDUE_MS = 5_000;
const PROBE_OVERDUE_MS = 1_000;

/** What becomes of a request while it has no answer. Neither promise settles after `end`. */
export interface SilenceWatch {
  /** Resolves when the request has had no answer for 5 s, or sooner when a server falls silent. */
  readonly overdue: Promise<void>;
  /** Resolves when one of the servers falls silent. */
  readonly silent: Promise<void>;
  end(): void;
}

/** Watches a request that needs these servers, and has them probed every 5 s until the watch is ended. */
export function watchForSilence(servers: readonly string[]): SilenceWatch {
  let cancelTimer = (): void => undefined;
  let stopListening = (): void => undefined;
  const silent = new Promise<void>((resolve) => {
    stopListening = listenTo(events.network.silent, () => servers.some(silence.isSilent) && resolve());
  });
  const late = new Promise<void>((resolve) => {
    const startTimer = (): void => {
      cancelTimer = environment.schedule(() => {
        resolve();
        for (const server of servers) startProbing(server);
        startTimer(); // a server that answers its probe now may fall silent later
      }, REQUEST_OVERDUE_MS);
    };
    startTimer();
  });
  return {
    overdue: Promise.race([late, silent]),
    silent,
    end() {
      cancelTimer();
      stopListening();
    },
  };
}

/** Resolves with true as soon as none of these silent servers is silent any more, with false after `limitMs`. */
export function whenAnswering(servers: readonly string[], limitMs: number): Promise<boolean> {
  if (!servers.some(silence.isSilent)) return Promise.resolve(true);
  return new Promise((resolve) => {
    const end = (isAnswering: boolean): void => {
      cancelTimer();
      stopListening();
      resolve(isAnswering);
    };
    const cancelTimer = environment.schedule(() => end(false), limitMs);
    const stopListening = listenTo(
      events.network.answersAgain,
      () => !servers.some(silence.isSilent) && end(true),
    );
  });
}

/** Waits for the work, or until one of these servers is silent; the work then goes on. Gives whether it has ended. */
export function unlessSilent(servers: readonly string[], work: Promise<unknown>): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const giveWay = (): unknown => servers.some(silence.isSilent) && resolve(false);
    work.then(() => resolve(true), reject).finally(listenTo(events.network.silent, giveWay));
    giveWay();
  });
}

function listenTo(event: string, listener: () => unknown): () => void {
  eventEmitter.on(event, listener);
  return () => void eventEmitter.removeListener(event, listener);
}

function startProbing(server: string, limitMs = PROBE_OVERDUE_MS, isReplaced = false): void {
  // Only the signed-in user's core server has an answer that no other can give.
  const canBeAsked =
    !isReplaced || (isCoreServer(server) && currentOwner() !== '' && !areAuthenticatedRequestsLocked());
  const doubt = isOnline() && canBeAsked ? silence.doubt(server, isReplaced) : undefined;
  if (!doubt) return;
  confirmIn(limitMs, doubt);
  void probeWhileInDoubt(doubt);
}
const confirmIn = (ms: number, doubt: Doubt) => environment.schedule(() => silence.confirm(doubt), ms);

// A request that is lost at once does not tell a slow line from a dead one, so its probe has longer. A server that counted as
// silent for that moment would wake the queues by its answer, and a change that is always lost would be sent without a pause.
silence.register((server, isReplaced) => startProbing(server, REQUEST_OVERDUE_MS, isReplaced));

/** An answer to the probe ends the doubt, as the answer to any other request does. */
async function probeWhileInDoubt(doubt: Doubt): Promise<void> {
  const { server } = doubt;
  while (silence.isOpen(doubt)) {
    if (!doubt.isReplaced) await probe(server).catch(() => confirmIn(PROBE_OVERDUE_MS, doubt));
    // The question may have been asked, and answered, before the doubt began.
    else if (await serverProof.isThere({ endpointUrl: server })) silence.heardFrom(server, true);
    await doubt.pauses.wait(doubt.pauses.afterFailure());
  }
}
