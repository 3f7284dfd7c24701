import { ScreenTypes } from '../constants';
import { storedJson } from './LocalStore';

interface CurrentScreen {
  readonly screenType: ScreenTypes;
  readonly screenId: string | null;
}

const screen = storedJson<CurrentScreen>('CURRENT_SCREEN_STORAGE', {
  screenType: ScreenTypes.SCREEN_NOT_DEFINED,
  screenId: null,
});

export const CurrentScreenLocalStorage = {
  getCurrentScreen: (): ScreenTypes => screen.get().screenType,
  getCurrentScreenId: (): string | null => screen.get().screenId,
  setCurrentScreen: (screenType: ScreenTypes): void => screen.set({ ...screen.get(), screenType }),
  setCurrentScreenId: (screenId: string | null): void => screen.set({ ...screen.get(), screenId }),
};
