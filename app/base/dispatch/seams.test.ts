import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { expect, test, vi } from 'vitest';
import { type AppActionHandlers, BaseStore } from './BaseStore';
import { Dispatcher } from './Dispatcher';

/** Mistakes that must not compile. It never runs: `npm run types` fails as soon as one of these mistakes compiles. */
function _mistakes(): unknown {
  // @ts-expect-error a misspelt action
  dispatch('SIGNIN_DOEN');
  // @ts-expect-error wrong data
  dispatch('SIGNIN_TOGGLE_LOADING', 'yes');
  // @ts-expect-error missing data
  dispatch('SIGNIN_FAILED');
  // @ts-expect-error a misspelt action of the application
  Dispatcher.dispatch('QM_SYNC_EROR', true);
  // @ts-expect-error the application's action on the framework's dispatcher
  dispatch('QM_SYNC_ERROR', true);
  // @ts-expect-error a misspelt event
  SigninStore.emit('SIGNIN_FAILD', '');
  // @ts-expect-error an event with wrong data
  SigninStore.emit('SIGNIN_FAILED', 401);
  // @ts-expect-error a misspelt event beside a right one
  listen(SigninStore, { SIGNIN_FAILED: () => undefined, QR_SCAN_EROR: () => undefined });
  // @ts-expect-error an event that is said to be heard by no screen
  listen(SigninStore, { SIGNIN_TOGGLE_LOADING: () => undefined });
  // @ts-expect-error a listener that expects other data
  listen(SigninStore, { SIGNIN_FAILED: (status: number) => status });
  // @ts-expect-error a misspelt feature
  IsFeatureEnabled('EnhancedTimeReportin');
  const records: EntityMap = {};
  // @ts-expect-error a misspelt column
  records.ServiceLine?.Qyt;

  return class extends BaseStore<{ QM_SYNC_ERROR: boolean }> {
    protected override readonly handlers: AppActionHandlers = {
      ...this.relay('QM_SYNC_ERROR'),
      // @ts-expect-error a misspelt handler
      CALENDAR_SHWO: () => undefined,
    };
  };
}

class Notice extends BaseStore<{ QM_SYNC_ERROR: boolean }> {
  readonly state = this.hold(() => ({ isShown: false, seen: new Set<string>() }));

  protected override readonly handlers: AppActionHandlers = {
    ...this.relay('QM_SYNC_ERROR'),
    CALENDAR_SHOW: () => void this.state.seen.add('calendar'),
    SCREEN_LEFT: () => this.state.reset('isShown'),
  };
}

test('a store of the application hears its own actions a tick later, and empties itself at once', async () => {
  const store = new Notice();
  const heard = vi.fn();
  const end = listen(store, { QM_SYNC_ERROR: heard });
  Dispatcher.dispatch('CALENDAR_SHOW');
  Dispatcher.dispatch('QM_SYNC_ERROR', true);
  expect(heard).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith(true));
  end();
  store.emit('QM_SYNC_ERROR', false);
  expect(heard).toHaveBeenCalledOnce();

  store.state.set({ isShown: true });
  dispatch('SCREEN_LEFT', { keepsSearch: true });
  expect([store.state.isShown, store.state.seen.size]).toEqual([false, 1]);
  dispatch('USER_CHANGED');
  expect(store.state.seen.size).toBe(0);
});

test('a change of held state and a handled action redraw; the same value again does not', async () => {
  const store = new Notice();
  const redraw = vi.fn();
  store.subscribe(redraw);
  store.state.set({ isShown: true });
  store.state.set({ isShown: true });
  expect(redraw).toHaveBeenCalledOnce();
  Dispatcher.dispatch('CALENDAR_SHOW');
  await vi.waitFor(() => expect(redraw).toHaveBeenCalledTimes(2));
});

test('a listener that waits for a store by its token finds the action handled', async () => {
  const found = vi.fn();
  Dispatcher.register(({ type }) => {
    if (type !== 'CALENDAR_SHOW') return;
    Dispatcher.waitFor([later.dispatchToken]);
    found([...later.state.seen]);
  });
  const later = new Notice();
  Dispatcher.dispatch('CALENDAR_SHOW');
  await vi.waitFor(() => expect(found).toHaveBeenCalledWith(['calendar']));
});
