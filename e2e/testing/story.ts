import type { Page } from 'playwright';
import { workByKeyboard } from './byKeyboard';
import { DemoServers, type ServerOptions } from './DemoServers';
import { Device, type DeviceOptions } from './Device';
import { chooseServer, expectHome, signIn } from './signIn';

export interface Story {
  /** The app's window. It is another one after `killAndReopen`. */
  page: Page;
  readonly device: Device;
  readonly servers: DemoServers;
}
type Options = DeviceOptions & ServerOptions;

/** Begins a story at the sign-in screen of an empty device, with servers of its own. Both end with the test. */
export async function newDevice({ screen, look, isWatched, ...switches }: Options = {}): Promise<Story> {
  const servers = await DemoServers.start(switches);
  const device = await Device.unpack(servers.address, { screen, look, isWatched });
  return { page: await device.openApp(), device, servers };
}

/** Begins a story at the home screen, in the window that has signed in and installed the app. */
export async function firstSignIn({
  user,
  isByKeyboard = false,
  ...options
}: Options & { user?: string; isByKeyboard?: boolean } = {}): Promise<Story> {
  const story = await newDevice(options);
  if (isByKeyboard) workByKeyboard(story.page);
  await chooseServer(story.page);
  await signIn(story.page, user);
  await expectHome(story.page);
  await story.page.evaluate(async () => void (await navigator.serviceWorker.ready));
  return story;
}

/** Begins a story at the home screen of an app that has started from its kept sign-in. */
export async function signedIn(options: Options & { user?: string } = {}): Promise<Story> {
  const story = await firstSignIn(options);
  await story.page.reload();
  await expectHome(story.page);
  return story;
}

/** The system kills the app, and the technician opens it again. */
export async function killAndReopen(story: Story): Promise<void> {
  await story.device.kill();
  story.page = await story.device.openApp();
  await expectHome(story.page);
}
