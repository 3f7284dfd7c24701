import type { ReadMode, RequestOptions } from '../types';

export interface ReadRules {
  /** When the kept answer stands in for the server's. */
  readonly takesKept: 'NEVER' | 'AFTER_FAILURE' | 'WHEN_OVERDUE' | 'AT_ONCE';
  /** True: a silent server fails the read as being offline does. False: it waits out its own time limit. */
  readonly endsOnSilence: boolean;
  /** A recent answer needs no asking. */
  readonly takesRecent?: boolean;
  /** Nobody waits for the read: it stands back behind others, and is sent again when its answer is lost. */
  readonly isForLater?: boolean;
}

const RULES: Readonly<Record<Exclude<ReadMode, 'ONLY_FROM_CACHE'>, ReadRules>> = {
  FROM_NETWORK_FALLBACK_TO_CACHE: { takesKept: 'WHEN_OVERDUE', endsOnSilence: true },
  ONLY_FROM_NETWORK: { takesKept: 'NEVER', endsOnSilence: true },
  WAIT_FOR_NETWORK: { takesKept: 'NEVER', endsOnSilence: false },
  TAKE_ALONG: { takesKept: 'NEVER', endsOnSilence: false, takesRecent: true, isForLater: true },
  TAKE_ANEW: { takesKept: 'NEVER', endsOnSilence: false, isForLater: true },
  KEPT_FIRST: { takesKept: 'AT_ONCE', endsOnSilence: true },
  UNLESS_RECENT: { takesKept: 'WHEN_OVERDUE', endsOnSilence: true, takesRecent: true },
  WAIT_FOR_NETWORK_FALLBACK_TO_CACHE: { takesKept: 'AFTER_FAILURE', endsOnSilence: false },
  WAIT_UNLESS_KEPT: { takesKept: 'WHEN_OVERDUE', endsOnSilence: false },
};

/** The rules of a read that asks the server; undefined for one that does not. */
export function rulesOf({ type = 'GET', zelk }: RequestOptions): ReadRules | undefined {
  // Any other method may change something on the server, so its caller has to learn how it ended.
  const usual = type === 'GET' ? 'FROM_NETWORK_FALLBACK_TO_CACHE' : 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE';
  const mode = zelk?.mode ?? usual;
  return mode === 'ONLY_FROM_CACHE' ? undefined : RULES[mode];
}
