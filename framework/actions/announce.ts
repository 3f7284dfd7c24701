import { logged } from '../common/device/logged';
import { askedIn } from '../common/dispatch/visits';
import { messageOf } from '../core/messageOf';

/** How the work of an action creator ended. */
export type Outcome<T = void> =
  { readonly ok: true; readonly result: T } | { readonly ok: false; readonly error: Error };

/**
 * Does the work, tells the stores how it ended, and resolves with the same news. Logs a failure and never rejects. Once
 * the asker has gone, the stores hear nothing.
 */
export async function announce<T>(
  what: string,
  work: () => Promise<T>,
  done?: (result: T) => void,
  failed?: (error: Error) => void,
  isStillThere = askedIn('user'),
): Promise<Outcome<T>> {
  try {
    return await logged(what, async () => {
      const result = await work();
      if (isStillThere()) done?.(result);
      return { ok: true, result };
    });
  } catch (cause) {
    const error = cause instanceof Error ? cause : new Error(messageOf(cause), { cause });
    if (isStillThere()) failed?.(error);
    return { ok: false, error };
  }
}

/** The result of a step without which the next ones cannot run: throws the step's error. */
export function resultOf<T>(outcome: Outcome<T>): T {
  if (!outcome.ok) throw outcome.error;
  return outcome.result;
}
