/*
 * Compares converted colours and theme modes with the expected texts; the conversions run while
 * the table is built, so the test body merely compares two values.
 */
import { expect, test } from 'vitest';
import { decimal2rgb, getThemeMode, rgb2hex } from './palette';

test.each([
  [decimal2rgb(255), 'rgb(255, 0, 0)'],
  [decimal2rgb(0x1ff0000), 'rgb(0, 0, 255)'],
  [decimal2rgb('red'), 'red'],
  [rgb2hex('rgb(255, 0, 10)'), '#ff000a'],
  [rgb2hex('rgba(1, 2, 3, 1)'), '#010203'],
  [rgb2hex('rgba(0, 0, 0, 0)'), 'transparent'],
  [rgb2hex('rgb(1, 2)'), 'rgb(1, 2)'],
  [getThemeMode('theme-new-contrast'), 'contrast'],
  [getThemeMode('plain'), 'light'],
])('%s is %s', (written, expected) => expect(written).toBe(expected));
