import { topLayer } from './popups/topLayer';

const CONTROLS = 'button, a[href], [tabindex="0"]';
const TYPED_IN = 'input, textarea, select, [contenteditable]';
const ROW = '[data-row], [data-key]';
const UNFINISHED = 'ul[aria-busy=true]';
const TITLE = 'h1[tabindex]';
const TAB = '[role=tabpanel][tabindex]';
/** Screens that change take a moment, and some things that appear take the focus by themselves. */
const SETTLE_MS = 100;

/** How to find a control again once its row is drawn anew. */
interface InRow {
  /** Which control of its row it is. */
  readonly index: number;
  /** The keys of its row, of those behind it, and of those before it. */
  readonly rows: readonly string[];
}
/** What had the focus. */
interface Place extends InRow {
  readonly control: HTMLElement;
}

const keyOf = (row: Element): string =>
  (row as HTMLElement).dataset.row || (row as HTMLElement).dataset.key || '';

function placeOf(control: HTMLElement): Place {
  const row = control.closest(ROW);
  if (!row) return { control, index: 0, rows: [] };
  const all = [...(row.parentElement?.children ?? [])];
  const at = all.indexOf(row);
  return {
    control,
    index: [...row.querySelectorAll(CONTROLS)].indexOf(control),
    rows: [...all.slice(at), ...all.slice(0, at).reverse()].map(keyOf).filter(Boolean),
  };
}

const isInSight = (element: HTMLElement | undefined): boolean => Boolean(element?.getClientRects().length);
const canHaveFocus = (element: HTMLElement | undefined): boolean =>
  isInSight(element) && !element?.matches(':disabled');

/** Gives the control of that place again, or the next row if its own has gone. */
function findAgain({ index, rows }: InRow, layer: HTMLElement): HTMLElement | undefined {
  if (!rows.length) return undefined;
  const standing = new Map([...layer.querySelectorAll<HTMLElement>(ROW)].map((row) => [keyOf(row), row]));
  const key = rows.find((each) => standing.has(each));
  const row = key && standing.get(key);
  if (!row || !isInSight(row)) return undefined;
  const control = row.querySelectorAll<HTMLElement>(CONTROLS)[key === rows[0] ? index : 0];
  if (control && canHaveFocus(control)) return control;
  row.tabIndex = -1;
  return row;
}

/**
 * Owns the page's focus, as long as the page runs. A browser drops it when what had it leaves the page or is disabled, and
 * whoever works by keyboard or ear would start from the top again. It goes on to the first of these that stands:
 *
 *   the same control ─► its row, or the next one ─► the row that was opened, on the way back
 *     ─► the title of a new screen ─► the open tab
 *
 * A text field gets it only back, never anew, or phones would open their keyboard.
 */
export function keepFocus(): void {
  /** Where the focus was last, in the page and in each dialog. */
  const places = new WeakMap<HTMLElement, Place>();
  /** The rows that were left for another screen, the latest last. Their elements would keep the whole screen alive. */
  const left: InRow[] = [];
  /** What has the focus until something better stands. */
  let stopgap: HTMLElement | undefined;
  /** A tap on plain text takes the focus from everything, which is meant. */
  let isLetGo = false;
  let title: Element | null = null;
  let isSettling = false;

  function remember({ target, type }: Event): void {
    if (!(target instanceof Element) || target.closest('.toasts')) return; // a notice goes by itself
    const control = target.closest<HTMLElement>(`${CONTROLS}, ${TYPED_IN}`);
    if (type === 'click') isLetGo = !control;
    // What lies in a control that can have the focus may have it alone.
    if (control && (type === 'click' || control === target))
      places.set(control.closest('dialog') ?? document.body, placeOf(control));
  }

  function heir(layer: HTMLElement): HTMLElement | undefined {
    const last = places.get(layer);
    if (last && canHaveFocus(last.control)) return last.control;
    const again = last && findAgain(last, layer);
    if (again) return again;
    // A phone hides a list under the record that was opened from it.
    if (last && !(last.rows.length ? isInSight(last.control) : last.control.isConnected)) {
      places.delete(layer);
      if (last.rows.length) left.push({ index: last.index, rows: last.rows });
    }
    for (const place of left.toReversed()) {
      const row = findAgain(place, layer);
      if (row) {
        left.splice(left.indexOf(place));
        return row;
      }
    }
    return undefined;
  }

  function settle(): void {
    isSettling = false;
    const { activeElement: active } = document;
    if (active && active !== document.body && active !== stopgap) return;
    if (document.querySelector(UNFINISHED)) return; // the row may be among those that come, and they call again
    const heading = document.querySelector<HTMLElement>(TITLE);
    const isNewScreen = heading !== title;
    title = heading;
    if (isLetGo && !isNewScreen) return;
    isLetGo = false;

    const layer = topLayer();
    const place = layer.matches('dialog')
      ? layer
      : (!isNewScreen && document.querySelector<HTMLElement>(TAB)) || heading;
    const next = heir(layer) ?? (active === stopgap ? stopgap : place);
    if (!next || next === active) return;
    stopgap = next.tabIndex < 0 ? next : undefined;
    next.focus({ preventScroll: true });
  }

  // Until a key is pressed nobody needs to see what has the focus.
  const { classList } = document.documentElement;
  classList.add('is-tapped');
  for (const sign of ['pointerdown', 'keydown'])
    addEventListener(sign, () => classList.toggle('is-tapped', sign === 'pointerdown'), true);
  addEventListener('focusin', remember);
  addEventListener('click', remember, { capture: true });
  new MutationObserver(() => {
    if (!isSettling) setTimeout(settle, SETTLE_MS);
    isSettling = true;
  }).observe(document.body, { subtree: true, childList: true, attributeFilter: ['disabled'] });
}
