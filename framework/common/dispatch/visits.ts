import { CommonDispatcher } from './CommonDispatcher';

/** Where somebody asks from: his sign-in, a screen of the menu, an open record with what belongs to it. */
export type Place = 'user' | 'screen' | 'record';

/** How often each place has been left. */
const left: Record<Place, number> = { user: 0, screen: 0, record: 0 };

function leave(...places: readonly Place[]): void {
  for (const place of places) left[place]++;
}

/**
 * Begins a question from this place, and gives the test of whether the asker is still there. An answer that comes later
 * belongs to nobody: it must not show beside the next record, or reach the next user.
 */
export function askedIn(place: Place): () => boolean {
  const visit = left[place];
  return () => left[place] === visit;
}

// The same actions empty the stores.
CommonDispatcher.register(({ type, data }) => {
  if (type === 'USER_CHANGED') leave('user', 'screen', 'record');
  else if (type === 'PREFETCH_STARTED' || type === 'SCREEN_LEFT') leave('screen', 'record');
  else if (type === 'DETAIL_LEFT') leave('record');
  // A record that is added has no row of its own, and belongs to the one that it is added to.
  else if (type === 'GO_TO_DETAIL' && (data.from === 'list' || data.row)) leave('record');
});
