import type { Page } from 'playwright';
import { DemoServers, type ServerOptions } from './DemoServers';
import { Device, type DeviceOptions } from './Device';
import { chooseServer, expectHome, signIn } from './signIn';

export interface Story {
  readonly page: Page;
  readonly device: Device;
  readonly servers: DemoServers;
}
type Options = DeviceOptions & ServerOptions;

/** Begins a story at the sign-in screen of an empty device, with servers of its own. Both end with the test. */
export async function newDevice({ screen, look, ...switches }: Options = {}): Promise<Story> {
  const servers = await DemoServers.start(switches);
  const device = await Device.unpack(servers.address, { screen, look });
  return { page: await device.openApp(), device, servers };
}

/** Begins a story at the home screen, with the app installed so that it starts without a network. */
export async function signedIn({ user, ...options }: Options & { user?: string } = {}): Promise<Story> {
  const story = await newDevice(options);
  await chooseServer(story.page);
  await signIn(story.page, user);
  await expectHome(story.page);
  await story.page.evaluate(async () => void (await navigator.serviceWorker.ready));
  // Only a page that was loaded after the installation gets its further screens without a network.
  await story.page.reload();
  await expectHome(story.page);
  return story;
}
