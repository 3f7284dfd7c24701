import { type RefObject, useEffect, useRef } from 'react';

/** A screen reader sends nothing but the click. */
const TOUCHES = ['pointerdown', 'wheel', 'keydown', 'click'] as const;

/** Holds true until the technician first does anything to the page. */
export function useUntouched(): RefObject<boolean> {
  const isUntouched = useRef(true);
  useEffect(() => {
    const touch = (): void => {
      isUntouched.current = false;
    };
    for (const name of TOUCHES) document.addEventListener(name, touch, { capture: true, passive: true });
    return () => {
      for (const name of TOUCHES) document.removeEventListener(name, touch, { capture: true });
    };
  }, []);
  return isUntouched;
}
