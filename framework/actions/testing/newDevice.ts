import { createServer } from 'tavrin-server/server';
import { vi } from 'vitest';
import { createDevice } from '../../core/testing/device';

// The first test of a file also loads the whole framework.

export const ENDPOINT = 'https://server.test/REST';

/** Installs a local storage that, like a page's, outlives the app. */
function stubLocalStorage(): void {
  const entries = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    get length() {
      return entries.size;
    },
    key: (index: number) => [...entries.keys()][index] ?? null,
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, text: string) => entries.set(key, text),
    removeItem: (key: string) => entries.delete(key),
  });
}

/** A device on which nobody has signed in yet, and the demo server. `start` opens the app, also again. */
export async function newDevice() {
  stubLocalStorage();
  const device = await createDevice();
  const server = createServer({
    forTests: true,
    clock: {
      now: () => device.now,
      wait: (ms) => new Promise((resolve) => setTimeout(resolve, ms)),
    },
  });
  device.fetch = server.fetch;

  /** Time goes on while the app works, as it does for its user. */
  async function during<T>(work: Promise<T>, ms = 1_000): Promise<T> {
    let hasEnded = false;
    const end = () => {
      hasEnded = true;
    };
    work.then(end, end);
    for (let passed = 0; !hasEnded && passed < 200_000; passed += ms) await device.advance(ms);
    return work;
  }

  const start = (before?: () => Promise<void>) =>
    device.start(async () => {
      await before?.();
      const { ApplicationActionCreator } = await import('../ApplicationActionCreator');
      const { resultOf } = await import('../announce');
      const { signinActionCreator } = await import('../signinActionCreator');
      const { BaseDataLoadingActionCreator } = await import('../BaseDataLoadingActionCreator');
      const { CommonDispatcher } = await import('../../common/dispatch/CommonDispatcher');
      const { SigninStore } = await import('../../stores/SigninStore');
      const { zelk } = await import('../../core/zelk');
      /** What the screens hear of signing in and out. */
      const heard: string[] = [];
      CommonDispatcher.register(({ type, data }) => {
        if (!/^SIGN|^USER_NOT/.test(type)) return;
        const { error } = Object(data);
        heard.push(error ? `${type}: ${error}` : type);
      });
      resultOf(
        await during(ApplicationActionCreator.initializeApp({ applicationId: 'VOKL', formFactor: '2' })),
      );
      const signIn = async (user = 'mlind', password = 'demo') => {
        heard.length = 0;
        await during(signinActionCreator.signin(user, password, ENDPOINT));
        return heard.at(-1);
      };
      const verify = async () => {
        heard.length = 0;
        await during(signinActionCreator.verifySignInStatus());
        return heard.at(-1);
      };
      const loadBaseData = async () => {
        const user = SigninStore.getCurrentUser()?.user;
        if (user) await during(BaseDataLoadingActionCreator.fetchOrReloadBaseData(user, 'VOKL'));
      };
      return { signIn, verify, loadBaseData, heard, zelk, SigninStore, signinActionCreator };
    });
  return { device, server, during, start };
}
