import { useEffect, useEffectEvent, useState } from 'react';
import { LoggerUtils } from '../../common/device/LoggerUtils';

/**
 * Reads what belongs to a key, and again for each other key. Gives undefined until the answer for the present key is
 * there, and after a failure. `onFound` hears each answer that still counts.
 */
export function useLookup<T>(
  key: unknown,
  read: () => Promise<T | undefined> | undefined,
  onFound?: (found: T) => void,
): T | undefined {
  const [answer, setAnswer] = useState<{ key: unknown; found: T }>();
  const ask = useEffectEvent(async () => read());
  const take = useEffectEvent((found: T) => {
    setAnswer({ key, found });
    onFound?.(found);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each key is a new question
  useEffect(() => {
    let isCurrent = true;
    ask().then(
      (found) => isCurrent && found !== undefined && take(found),
      (error: unknown) => LoggerUtils.error(`[useLookup] Error: ${error}`),
    );
    return () => {
      isCurrent = false;
    };
  }, [key]);
  return answer && Object.is(answer.key, key) ? answer.found : undefined;
}
