import { device } from 'platform/device';

/** The least width for two panes: that of the smallest tablet. Turning one changes nothing. */
const TWO_PANES_PX = 600;

export const ScreenUtils = {
  /** The device itself, by which some rules judge. */
  isTablet: (): boolean => device.isTablet,
  /**
   * Whether the window shows a list and its record side by side. A tablet may show the app in a narrow part of its
   * screen, and change that part at any time: screens follow it with `useIsWide`.
   */
  isWide: (): boolean => ScreenUtils.isTablet() && innerWidth >= TWO_PANES_PX,

  // This app uses nothing of what follows.
  isPopupDisplayed: (): boolean => document.getElementById('popup-container') !== null,
};
