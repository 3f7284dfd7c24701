import { getDistance } from '../core/numbers';

/** A hand is never quite still: less than that is a tap. In pixels. */
const LEAST_DISTANCE = 3;

export interface PointerWay {
  /** The press has become a drag; false refuses it. */
  start(): boolean;
  /** How far the pointer is from where it was pressed. */
  move(x: number, y: number, event: PointerEvent): void;
  end(): void;
}

/** Follows a pressed pointer, mouse or finger, until it is released. The result ends it before, without a word. */
export function followPointer(press: PointerEvent, { start, move, end }: PointerWay): () => void {
  const listening = new AbortController();
  const stop = (): void => listening.abort();
  const listen = <K extends 'pointermove' | 'pointerup' | 'pointercancel' | 'dragstart' | 'selectstart'>(
    type: K,
    handler: (event: DocumentEventMap[K]) => void,
  ): void => document.addEventListener(type, handler, { capture: true, signal: listening.signal });

  let isMoving = false;
  listen('pointermove', (event) => {
    if (event.pointerId !== press.pointerId) return;
    const [x, y] = [event.clientX - press.clientX, event.clientY - press.clientY];
    if (!isMoving) {
      if (getDistance([0, 0], [x, y]) < LEAST_DISTANCE) return;
      isMoving = true;
      if (!start()) stop();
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
  return stop;
}

/** Where a drag ends, the browser also reports a click. Nobody meant it. */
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
