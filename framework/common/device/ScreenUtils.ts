import { device } from 'platform/device';

export const ScreenUtils = {
  isTablet: (): boolean => device.isTablet,
  isPopupDisplayed: (): boolean => document.getElementById('popup-container') !== null,
};
