declare global {
  interface DocumentEventMap {
    /** The device's back button, or the gesture that stands for it. It never leaves the page by itself. */
    backbutton: Event;
  }
  interface WindowEventMap {
    backbutton: Event;
  }
}

let isWatching = false;

/**
 * The browser's history holds two entries of ours and the page stands on the second. A press goes back to
 * the first, is told to the page, and the page steps forward again. Pushing a new entry each time would not
 * do: browsers pass over entries that were made without a tap.
 */
export function watchBackButton(): void {
  if (isWatching) return;
  isWatching = true;
  const guard = (history.state as { guard?: unknown } | null)?.guard; // still there after a reload
  if (guard === undefined) history.replaceState({ guard: 0 }, '');
  if (guard !== 1) history.pushState({ guard: 1 }, '');
  addEventListener('popstate', (event) => {
    if ((event.state as { guard?: unknown } | null)?.guard !== 0) return;
    history.forward();
    document.dispatchEvent(new Event('backbutton', { cancelable: true }));
  });
}
