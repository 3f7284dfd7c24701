/*
 * Checks that the short date needs both the application 'HUX' and its enabled feature; 'VOKL'
 * ignores the feature. The browser's language is fixed, since the device's locale shapes the text,
 * and noon keeps clear of midnight.
 */
import { expect, test, vi } from 'vitest';
import { FilterFieldTypes } from '../constants';
import { application } from '../facts/application';
import { features } from '../facts/features';
import { cardViewTextConversion } from './cardText';

test.each([
  ['HUX', true, '05/12/2026'],
  ['HUX', false, 'May 12, 2026'],
  ['VOKL', true, 'May 12, 2026'],
] as const)('%s with its localization settings: %s writes a date as %s', (id, Enabled, text) => {
  vi.stubGlobal('navigator', { language: 'en-US' });
  application.id = id;
  features.list = [{ FeatureID: 'LocalizationSettings', Enabled }];
  const noon = new Date(2026, 4, 12, 12).getTime();
  expect(cardViewTextConversion('T.DueDATE', FilterFieldTypes.date, noon)).toBe(text);
});
