import { device } from 'platform/device';

export const ScreenUtils = {
  isTablet: (): boolean => device.isTablet,

  // This app uses nothing of what follows.
  isPopupDisplayed: (): boolean => document.getElementById('popup-container') !== null,
};
