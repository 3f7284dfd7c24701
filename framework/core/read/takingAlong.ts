// Reads whose answers are for later: nobody waits for them on the screen.
import { environment } from '../environment';

const FIRST_PAUSE_MS = 500;
const RESENDS = 4;
const RECENT_MS = 300_000;

export const pauseBeforeResend = (resend: number): Promise<void> =>
  new Promise((resolve) => void environment.schedule(resolve, FIRST_PAUSE_MS * 2 ** resend));

/** The last read was never answered, however often it was sent: a network may answer in the server's place. */
let isHopeless = false;

/** How often a read is sent again whose answer is lost. Once that has helped nothing, it is no use until one is answered. */
export const resendsLeft = (): number => (isHopeless ? 0 : RESENDS);
export function noteAnswered(isAnswered: boolean): void {
  isHopeless = !isAnswered;
}

/** The start of the download that is running. */
let since: number | undefined;

export const takingAlong = {
  /** From now on answers that were kept since `startMs` need not be read again; without it, those of the last minutes. */
  countFrom(startMs?: number): void {
    since = startMs;
    isHopeless = false;
  },
  /** Whether an answer of that time, in epoch ms, is new enough. One from the future was kept by a clock that was set back. */
  counts(time: number): boolean {
    const now = environment.now();
    return time <= now && time >= (since ?? now - RECENT_MS);
  },
};

/** Reads for later that are sent side by side. A browser has six connections to a server, and a tap wants one at once. */
const [DURING_DOWNLOAD, UNASKED, BESIDE_OTHERS] = [12, 4, 1];
const waiting: (() => void)[] = [];
let running = 0;
let awaited = 0;

function letIn(): void {
  const most = awaited ? BESIDE_OTHERS : since === undefined ? UNASKED : DURING_DOWNLOAD;
  while (running < most && waiting.length) {
    running++;
    waiting.shift()?.();
  }
}

/** Runs a read for later when its turn has come. */
export async function inTurn<T>(read: () => Promise<T>): Promise<T> {
  await new Promise<void>((resolve) => {
    waiting.push(resolve);
    letIn();
  });
  try {
    return await read();
  } finally {
    running--;
    letIn();
  }
}

/** Runs a read that somebody waits for. Those for later stand back meanwhile. */
export async function atOnce<T>(read: () => Promise<T>): Promise<T> {
  awaited++;
  try {
    return await read();
  } finally {
    awaited--;
    letIn();
  }
}
