import { useEffect } from 'react';
import { containers } from '../home/containers';
import { Later, LaterScreen } from '../home/Later';

/** Comes while the day's data is fetched. */
const home = new LaterScreen(async () => (await import('../home/Home')).Home);
/** Comes once the home screen has nothing to do, so that the first job opens at once. */
export const detailScreen = new LaterScreen(async () => (await import('../detail/ChildDetail')).ChildDetail);

/** The page is idle while the agenda waits for its rows, but the first cards are not to stand behind the detail's code. */
const HEAD_START_MS = 500;

/** Loads the home screen and the agenda side by side. A screen that fails to come is tried again when it is shown. */
export const loadFirstScreens = (): Promise<unknown> =>
  Promise.allSettled([home.load(), containers.calendarfilter?.load()]);

export function HomeRoute() {
  useEffect(() => {
    // A load that fails is tried again when a record is opened.
    const load = (): void => void detailScreen.load().catch(() => undefined);
    const waiting = setTimeout(() => globalThis.requestIdleCallback?.(load), HEAD_START_MS);
    return () => clearTimeout(waiting);
  }, []);
  return <Later of={home} props={{}} />;
}
