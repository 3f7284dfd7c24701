import { environment } from 'tavrin-common/core/environment';
import { listen } from 'tavrin-common/ui/kit/follow';
import { CalendarFilterStore } from './CalendarFilterStore';

/** The home screen may open with another list than the agenda, or with no rows on the device. */
const LONGEST_WAIT_MS = 1000;

/** Resolves once the agenda's first cards are drawn. What they do not need waits here, so as not to stand in their way. */
export function afterFirstCards(): Promise<void> {
  return new Promise((resolve) => {
    const end = (): void => {
      endListening();
      endWaiting();
      resolve();
    };
    const afterNextFrame = (): void => void requestAnimationFrame(() => setTimeout(end));
    const endListening = listen(CalendarFilterStore, { FETCH_LIST_DONE: afterNextFrame });
    const endWaiting = environment.schedule(end, LONGEST_WAIT_MS);
  });
}
