import type { Page, Route } from 'playwright';

/** The device says that it is online, and no request arrives or fails. Gives what ends that: all that was sent is lost. */
export async function silenceServers(page: Page): Promise<() => Promise<void>> {
  let held: Route[] | undefined = [];
  await page.context().route(/\/(REST|kabro)\b/, (route) => (held ? held.push(route) : route.continue()));
  return async () => {
    const lost = held ?? [];
    held = undefined;
    await Promise.allSettled(lost.map((route) => route.abort('timedout')));
  };
}
