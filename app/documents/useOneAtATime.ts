import { useRef, useState } from 'react';

/** Gives whether work runs, and the function that starts work unless some does: a double tap queues nothing twice. */
export function useOneAtATime(): [isBusy: boolean, run: (work: () => Promise<void>) => void] {
  const [isBusy, setIsBusy] = useState(false);
  const isRunning = useRef(false);
  function run(work: () => Promise<void>): void {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    void work().finally(() => {
      isRunning.current = false;
      setIsBusy(false);
    });
  }
  return [isBusy, run];
}
