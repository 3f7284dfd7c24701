// A double tap means one thing. What has come to lie under the finger since its first half is not meant.

const SOON_MS = 500;
const SPOT_PX = 24;

let last: PointerEvent | undefined;
let isAgain = false;

// Node, where rules are tested, has no such function.
globalThis.addEventListener?.(
  'pointerdown',
  (event) => {
    isAgain =
      event.pointerType !== 'mouse' &&
      last !== undefined &&
      event.timeStamp - last.timeStamp < SOON_MS &&
      Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY) < SPOT_PX;
    last = event;
  },
  { capture: true },
);

/**
 * Whether the click that is being handled is the second half of a double tap. Browsers count the clicks of a mouse
 * (`detail`), but of fingers only the fastest taps, or none.
 */
export const isSecondTap = ({ detail }: Pick<MouseEvent, 'detail'>): boolean =>
  detail > 1 || (detail > 0 && isAgain);
