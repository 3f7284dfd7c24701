import { getDistance } from '../core/numbers';

/** The pixels that a pointer must move to drag: a hand is never quite still. */
const LEAST_DISTANCE = 3;
/** The pixels that a resting finger may drift before it counts as scrolling. */
const REST_DISTANCE = 10;

export interface PointerWay {
  /** How long the pointer must rest before it drags. One that moves on earlier is left to the browser. */
  holdMs?: number;
  /** Is called when the press has become a drag; false refuses it. */
  start(): boolean;
  /** Is called with the pointer's distance from where it was pressed. */
  move(x: number, y: number, event: PointerEvent): void;
  end(): void;
}

/** Follows a pressed pointer, mouse or finger, until it is released. The result ends that early, without `end`. */
export function followPointer(press: PointerEvent, { holdMs, start, move, end }: PointerWay): () => void {
  const listening = new AbortController();
  const stop = (): void => {
    clearTimeout(hold);
    listening.abort();
  };
  const listen = <K extends keyof DocumentEventMap>(
    type: K,
    handler: (event: DocumentEventMap[K]) => void,
  ): void => document.addEventListener(type, handler, { capture: true, signal: listening.signal });

  let isMoving = false;
  const begin = (): void => {
    isMoving = true;
    if (!start()) stop();
  };
  const hold = holdMs ? setTimeout(begin, holdMs) : undefined;
  listen('pointermove', (event) => {
    if (event.pointerId !== press.pointerId) return;
    const [x, y] = [event.clientX - press.clientX, event.clientY - press.clientY];
    if (!isMoving) {
      if (getDistance([0, 0], [x, y]) < (holdMs ? REST_DISTANCE : LEAST_DISTANCE)) return;
      if (holdMs) stop();
      else begin();
    }
    if (!listening.signal.aborted) move(x, y, event);
  });
  const release = (event: PointerEvent): void => {
    if (event.pointerId !== press.pointerId) return;
    stop();
    if (!isMoving) return;
    swallowClick();
    end();
  };
  listen('pointerup', release);
  listen('pointercancel', release);
  // The browser's own dragging of images, links and marked text would take the pointer away.
  const refuse = (event: Event): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  listen('dragstart', refuse);
  listen('selectstart', refuse);
  // So would the menu that it opens under a resting finger.
  if (holdMs) listen('contextmenu', refuse);
  return stop;
}

/** Swallows the click that the browser reports where a drag ends. */
function swallowClick(): void {
  const swallow = (event: Event): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('click', swallow, { capture: true, once: true });
  setTimeout(() => removeEventListener('click', swallow, { capture: true }));
}

/** A copy of an element that stands exactly over it, in the window. */
export function copyOver(element: JQuery, parent: JQuery): JQuery {
  const { left = 0, top = 0, width = 0, height = 0 } = element[0]?.getBoundingClientRect() ?? {};
  const copy = element.clone().removeAttr('id');
  copy.css({
    position: 'fixed',
    margin: 0,
    pointerEvents: 'none',
    boxSizing: 'border-box',
    left,
    top,
    width,
    height,
  });
  // The cells of a row alone know nothing of their table's columns.
  if (element.is('tr'))
    for (const [index, cell] of element.children().get().entries())
      copy.children().eq(index).outerWidth(cell.offsetWidth);
  return copy.appendTo(parent);
}
