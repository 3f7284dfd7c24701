/*
 * Drives the settings dialog in jsdom through clicks and typing, then checks the stores, the saved
 * values and the messages on the page. Saved settings live in a map that stands behind the spied
 * settings.get and settings.set, so each test can seed it before the dialog opens and read it
 * after saving. Feature list, application id and map are shared by the tests and are put back
 * around each one. The jsdom import has to run first, because Testing Library looks for a document
 * body as it loads.
 */
import '../testing/jsdom';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { startMenu } from 'tavrin-server/data/startMenu';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FeatureConstants } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { application } from '../../common/facts/application';
import { features } from '../../common/facts/features';
import { settings } from '../../core/settings';
import { DeviceSettingsStore } from '../../stores/DeviceSettingsStore';
import { UXSettingsStore } from '../../stores/UXSettingsStore';
import { SettingsDialog } from './SettingsDialog';

const stored = new Map<string, string>();
beforeEach(() => {
  stored.clear();
  localStorage.clear();
  features.list = [
    FeatureConstants.NewUiAndEnhancedUxForMobile,
    FeatureConstants.DeviceRegionalSettings,
    FeatureConstants.DeviceTimezoneSettings,
  ].map((FeatureID) => ({ FeatureID, Enabled: true }));
  dispatch('USE_MODERN_UI_CHANGED', true);
  // A key that was not seeded reads as an empty string, not as undefined.
  vi.spyOn(settings, 'get').mockImplementation(async (key) => stored.get(key) ?? '');
  // Values are kept as strings, so a number 30 is compared as "30" below.
  vi.spyOn(settings, 'set').mockImplementation(async (key, value) => void stored.set(key, String(value)));
});
afterEach(() => {
  // Unmounts while the spies are still in place.
  cleanup();
  application.id = 'VOKL';
  vi.restoreAllMocks();
});

const close = vi.fn();
/**
 * The async act lets the promises begun on mounting settle; a form with downloads shows nothing
 * until they have.
 */
const open = () => act(async () => void render(<SettingsDialog onSave={close} onClose={close} />));
const tap = (name: string | RegExp, role = 'button') => fireEvent.click(screen.getByRole(role, { name }));
const save = () => act(async () => tap(/save/i));
/**
 * Each flag is the opposite of its switch: true here means the switch is off.
 */
const inUse = () => [
  UXSettingsStore.useModernUi,
  DeviceSettingsStore.useDeviceRegionalSettings,
  DeviceSettingsStore.useDeviceTimezoneSettings,
];

test('choices hold from the moment they are saved, and not before', async () => {
  await open();
  for (const name of [/classic/i, /locale/, /time zone/, /trace/]) tap(name, 'switch');
  // The mocked close leaves the dialog mounted, so the same unsaved choices can be saved
  // afterwards. Cancel and onSave each count as one call, which makes two.
  tap(/cancel/i);
  expect([inUse(), stored.size]).toEqual([[true, true, true], 0]);
  await save();
  expect(inUse()).toEqual([false, false, false]);
  expect(stored.get('loglevel')).toBe('trace');
  expect(close).toHaveBeenCalledTimes(2);
});

test.each([
  [FeatureConstants.NewUiAndEnhancedUxForMobile, /classic/i],
  [FeatureConstants.DeviceRegionalSettings, /locale/],
  [FeatureConstants.DeviceTimezoneSettings, /time zone/],
])('without %s its choice is not offered', async (feature, name) => {
  features.list = features.list.filter(({ FeatureID }) => FeatureID !== feature);
  await open();
  expect(screen.queryByRole('switch', { name })).toBeNull();
});

test.each([
  ['45', '30', '30', 'More than 30 is not possible'],
  ['0', '1', '1', 'Less than 1 is not possible'],
  ['', '', '7', ''],
])('a log retention of "%s" days shows as "%s" and is kept as %s: "%s"', async (typed, shown, kept, said) => {
  localStorage.setItem('logretentionperiod', '7');
  stored.set('logretentionperiod', '7');
  await open();
  const box = screen.getByLabelText<HTMLInputElement>(/retention/);
  // 45 is cut to 30 and 0 raised to 1 on blur. An empty field stays empty and leaves the stored 7
  // alone.
  fireEvent.change(box, { target: { value: typed } });
  fireEvent.blur(box);
  expect(box.value).toBe(shown);
  await save();
  // With the dialog unmounted, the message must be found outside it.
  cleanup();
  expect(stored.get('logretentionperiod')).toBe(kept);
  expect(document.body.textContent).toContain(said);
});

test('settings with a refused entry stay open', async () => {
  await open();
  // Forgets earlier calls, so that the empty list speaks for this save.
  close.mockClear();
  const box = screen.getByLabelText(/retention/);
  fireEvent.change(box, { target: { value: '1.5' } });
  await save();
  expect([close.mock.calls, document.activeElement, stored.size]).toEqual([[], box, 0]);
});

test('what cannot be stored is said, and the look changes all the same', async () => {
  vi.spyOn(settings, 'set').mockRejectedValue(new Error('The disk is full'));
  await open();
  tap(/classic/i, 'switch');
  await save();
  expect(UXSettingsStore.useModernUi).toBe(false);
  expect(document.body.textContent).toContain('could not be saved');
});

test('the other application chooses which lists it downloads', async () => {
  application.id = 'HUX';
  dispatch('FETCH_START_MENU_DONE', { result: startMenu });
  const id = startMenu[1]?.filter['@attributes'].id.toUpperCase();
  stored.set('huxDateRange', 'TWO_WEEKS');
  await open();
  expect(screen.getByRole('combobox').textContent).toContain('Two weeks');
  expect(screen.queryByText('Customers')).toBeNull();
  tap('Time Log');
  await save();
  // Nothing was selected before, so the tapped menu is the single entry, with its id in upper
  // case.
  expect(JSON.parse(stored.get('huxSelectedStartMenuDownloads') ?? '')).toEqual([id]);
});
