import { useEffect } from 'react';
import { Later, LaterScreen } from '../home/Later';

/** Comes while the day's data is fetched. */
export const home = new LaterScreen(async () => (await import('../home/Home')).Home);
/** Comes once the home screen has nothing to do, so that the first job opens at once. */
export const detailScreen = new LaterScreen(async () => (await import('../detail/ChildDetail')).ChildDetail);

export function HomeRoute() {
  useEffect(() => {
    // A load that fails is tried again when a record is opened.
    const waiting = globalThis.requestIdleCallback?.(() => void detailScreen.load().catch(() => undefined));
    return () => globalThis.cancelIdleCallback?.(waiting);
  }, []);
  return <Later of={home} props={{}} />;
}
