import { hideSplash } from 'platform/screen';
import { useLayoutEffect } from 'react';

/** Takes the splash away before what stands behind this is laid out. */
export function SplashEnd(): null {
  useLayoutEffect(hideSplash, []);
  return null;
}
