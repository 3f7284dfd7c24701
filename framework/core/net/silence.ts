import { events } from '../constants';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { Pauses } from '../queue/Pauses';

/*
 * In a basement the device says that it is online, and nothing answers. The core finds that out once for each
 * server, so that a row of reads does not wait out one time limit after the other.
 *
 *   ANSWERING ── a request is overdue or lost ──► PROBED ── the probe has no answer either ──► SILENT
 *       ▲                                           │                                            │
 *       └───────── it answers anything; the network or the signed-in user changes ───────────────┘
 *
 * A network may answer in the server's place, or a proxy whose server is down. After a page where data was asked for, or a
 * proxy's error, the probe is a question that only the server answers, and only data ends the doubt.
 */

/** Unsent changes wait out this pause where nothing tells the device that its network carries again. */
const LONGEST_PAUSE_MS = 60_000;

/** One stretch of time in which a server is probed. */
export interface Doubt {
  readonly server: string;
  /** Another has answered in its place. */
  isReplaced: boolean;
  isSilent: boolean;
  /** They lie between its probes, and grow. */
  readonly pauses: Pauses;
}

/** Server address → the doubt about it. A server that is not listed answers. */
const doubts = new Map<string, Doubt>();
let probe: (server: string, isReplaced: boolean) => void = () => undefined;

/** Which servers are silent. `silenceWatch` moves them there, every answer brings them back. */
export const silence = {
  isSilent: (server: string): boolean => doubts.get(server)?.isSilent ?? false,

  /** Registers what probes a server that may be silent. */
  register(own: typeof probe): void {
    probe = own;
  },
  /** Takes note of a request that has not reached the server, or was answered by another, and has the server probed. */
  notReached: (server: string, isReplaced = false): void => probe(server, isReplaced),

  /** Starts a doubt about the server. Gives undefined when there is one already, which may learn that another has answered. */
  doubt(server: string, isReplaced: boolean): Doubt | undefined {
    const open = doubts.get(server);
    if (open) {
      open.isReplaced ||= isReplaced;
      return undefined;
    }
    const doubt = { server, isReplaced, isSilent: false, pauses: new Pauses(LONGEST_PAUSE_MS) };
    doubts.set(server, doubt);
    return doubt;
  },
  isOpen: (doubt: Doubt): boolean => doubts.get(doubt.server) === doubt,

  /** Has every server in doubt probed now, and after short pauses again: somebody may be waiting for it. */
  probeNow(): void {
    for (const { pauses } of doubts.values()) pauses.end();
  },

  /** Declares the server silent, unless it has answered since the doubt began. */
  confirm(doubt: Doubt): void {
    if (!silence.isOpen(doubt) || doubt.isSilent) return;
    doubt.isSilent = true;
    logger.info(`ZELK | ${doubt.server} is silent`);
    emitGuarded(events.network.silent, doubt.server);
  },

  /** Ends the doubt about a server that has answered, be it with a refusal. Where a network may have, only data counts. */
  heardFrom(server: string, hasGivenData = false): void {
    if (doubts.get(server)?.isReplaced && !hasGivenData) return;
    const wasSilent = silence.isSilent(server);
    doubts.delete(server);
    if (wasSilent) emitGuarded(events.network.answersAgain, server);
  },

  /** Ends all doubts: on another network, or for another user's servers, they say nothing. */
  forget(): void {
    for (const server of [...doubts.keys()]) silence.heardFrom(server, true);
  },
};

/** Emits the event. A listener that fails must not fail the request that brought the news. */
function emitGuarded(name: string, server: string): void {
  try {
    eventEmitter.emit(name, server);
  } catch (error) {
    logger.error(`ZELK | A listener of ${name} failed: ${String(error)}`);
  }
}
