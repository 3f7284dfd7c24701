/*
 * Puts made-up `navigator` and `screen` globals under the getters of `device`, which read both
 * anew on each access.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { device } from './device';

afterEach(() => vi.unstubAllGlobals());

// The same Macintosh agent gives iOS with 5 touch points and windows with 0. 1024 by 640 counts as
// a tablet, since the shorter side, 640, reaches 600.
test.each([
  ['Linux; Android 14; Pixel 7', 5, [412, 915], 'Android', false],
  ['Linux; Android 13; SM-X710', 5, [1024, 640], 'Android', true],
  ['iPhone; CPU iPhone OS 17_0 like Mac OS X', 5, [393, 852], 'iOS', false],
  ['Macintosh; Intel Mac OS X 10_15_7', 5, [834, 1194], 'iOS', true], // a tablet
  ['Macintosh; Intel Mac OS X 10_15_7', 0, [1728, 1117], 'windows', true],
  ['X11; Linux x86_64', 0, [1280, 720], 'windows', true],
])('%s with %i touch points', (system, maxTouchPoints, [width, height], platform, isTablet) => {
  vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (${system})`, maxTouchPoints });
  vi.stubGlobal('screen', { width, height });
  expect([device.platform, device.isTablet]).toEqual([platform, isTablet]);
});
