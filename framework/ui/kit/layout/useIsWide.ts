import { useSyncExternalStore } from 'react';
import { ScreenUtils } from '../../../common/device/ScreenUtils';

function subscribe(listener: () => void): () => void {
  addEventListener('resize', listener);
  return () => removeEventListener('resize', listener);
}
/** Whether the window has room for a list and its record side by side. Draws again when that changes. */
export const useIsWide = (): boolean => useSyncExternalStore(subscribe, ScreenUtils.isWide);
