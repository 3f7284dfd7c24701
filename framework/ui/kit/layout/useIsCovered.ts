import { followSplash, isSplashShown } from 'platform/screen';
import { useSyncExternalStore } from 'react';

/** Whether the splash still covers the app. What only looks good is not worth drawing meanwhile. */
export const useIsCovered = (): boolean => useSyncExternalStore(followSplash, isSplashShown);
