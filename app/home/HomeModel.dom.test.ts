/*
 * Drives a started HomeModel with network changes, dispatched actions and a clock that the tests
 * move by hand, then reads its public state. No component is rendered.
 */
import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { expect, test } from 'vitest';

const MINUTE_MS = 60_000;

/**
 * The imports wait until the device has started; at the top of the file they would load the
 * model's modules before it exists. The model is already listening when this returns, and `end`
 * stops it.
 */
async function openHome() {
  const { device, start } = await newDevice();
  const app = await start();
  const { HomeModel } = await import('./HomeModel');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  const model = new HomeModel();
  return { device, ...app, dispatch, model, end: model.start() };
}

test('the menu shows how the base data stands, and as coming for a minute at most', async () => {
  const { device, zelk, dispatch, model, end } = await openHome();
  expect(model.syncStatus).toBe('Syncing data'); // no load has ended yet
  zelk.setOfflineMode(true);
  expect(model.syncStatus).toBe('System offline');

  // Being offline outranks a running load, so the wait of 60,000 ms starts only when the network
  // is back.
  dispatch('FETCH_BASE_DATA_AS_DELTA');
  zelk.setOfflineMode(false);
  await device.advance(MINUTE_MS - 1);
  expect(model.syncStatus).toBe('Syncing data');
  // This restarts the wait, so the status still reads as syncing after 59,999 + 59,999 ms, and one
  // more millisecond ends it.
  zelk.setOfflineMode(false); // the network comes and goes: the minute begins anew
  await device.advance(MINUTE_MS - 1);
  expect(model.syncStatus).toBe('Syncing data');
  await device.advance(1);
  expect(model.syncStatus).toBe('Data sync cancelled');
  // Cancelled is only what is shown: a load that ends later still counts as synced.
  dispatch('FETCH_BASE_DATA_DONE', {});
  expect(model.syncStatus).toBe('Data synced');

  // Once ended, the model no longer hears the stores, so a new load leaves the last status
  // standing.
  end();
  dispatch('FETCH_BASE_DATA_AS_DELTA');
  expect(model.syncStatus).toBe('Data synced');
});

test('another look closes the menu and covers the screen for a moment', async () => {
  const { device, dispatch, model } = await openHome();
  model.set({ isMenuOpen: true });
  dispatch('USE_MODERN_UI_CHANGED', true);
  expect(model).toMatchObject({ isMenuOpen: false, isCovered: true });
  // The cover lasts exactly 500 ms, so this step just reaches its end.
  await device.advance(500);
  expect(model.isCovered).toBe(false);
});

test('the back button ends the selection of jobs first, then asks about signing out', async () => {
  const { model } = await openHome();
  model.set({ isSelecting: true });
  model.back();
  expect(model).toMatchObject({ isSelecting: false, isSignOutAsked: false });
  model.back();
  expect(model.isSignOutAsked).toBe(true);
});
