/*
 * Checks the two answers that depend on the device, the return address of the sign-in and the
 * expiry of a token, by stubbing the user agent for each platform.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Office365Service } from './Office365Service';

const USER_AGENTS = { Android: 'Android', iOS: 'iPhone', windows: 'Windows' };
const useDevice = (platform: keyof typeof USER_AGENTS) =>
  vi.stubGlobal('navigator', { userAgent: USER_AGENTS[platform] });
afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['Android', 'msauth://com.example.app/a%2Bb%2F'],
  ['iOS', 'x-msauth-com-example-app://com.example.app'],
] as const)('on %s the sign-in returns to %s', (platform, uri) => {
  useDevice(platform);
  const identity = { packageId: 'com.example.app', keyHash: 'a+b/' };
  expect(Office365Service.getRedirectURIForO365Authentication(identity)).toBe(uri);
});

// On iOS 32,000,000,000 is read as seconds and lies centuries ahead; on Android it is read as
// milliseconds and falls in January 1971. A token without "exp" counts as expired.
test.each([
  ['iOS', 'exp', 32_000_000_000, true],
  ['iOS', 'exp', 1_000_000_000, false],
  ['Android', 'exp', 32_000_000_000, false],
  ['Android', 'exp', '2999-01-01T00:00:00Z', true],
  ['Android', 'iat', '2999-01-01T00:00:00Z', false],
] as const)('on %s a token with the claim %s = %s is valid: %s', (platform, key, value, isValid) => {
  useDevice(platform);
  expect(Office365Service.isAccessTokenValid({ account: { claims: [{ key, value }] } })).toBe(isValid);
});
