import { environment } from '../environment';

const FIRST_PAUSE_MS = 500;
/** How often a read is sent again whose answer was lost. */
export const RESENDS = 4;

export const pauseBeforeResend = (resend: number): Promise<void> =>
  new Promise((resolve) => void environment.schedule(resolve, FIRST_PAUSE_MS * 2 ** resend));

let since: number | undefined;

/** The download that is running, if one is. */
export const takingAlong = {
  /** From now on answers that were kept since `startMs` count as downloaded; without it, as before a download, none do. */
  countFrom(startMs?: number): void {
    since = startMs;
  },
  counts: (timestamp: string): boolean =>
    since !== undefined && Date.parse(timestamp) >= since && Date.parse(timestamp) <= environment.now(),
};
