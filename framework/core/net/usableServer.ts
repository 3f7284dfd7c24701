import { oauth2 } from '../auth/oauth2';
import { settings } from '../settings';
import type { RequestOptions } from '../types';
import { isOnline } from './connectivity';
import { serverOf } from './serverAddress';
import { silence } from './silence';
import { unlessSilent } from './silenceWatch';

/** The servers that must answer for a request: its own, and the gateway's token endpoint while a token is due. */
export function serversNeeded({ endpointUrl, zelk }: Pick<RequestOptions, 'endpointUrl' | 'zelk'>): string[] {
  const usesGateway = zelk?.authType === oauth2.type || settings.isOn('isORREXAPI');
  const tokenEndpoint = usesGateway ? oauth2.awaitedEndpoint() : undefined;
  return [serverOf(endpointUrl), tokenEndpoint].filter((server) => server !== undefined);
}

/**
 * Whether it is worth asking the server now: the device is online, and the server is not silent. Whoever chooses
 * between the server and the device's own data asks this. Without an address it is about the configured server.
 */
export function isServerUsable(endpointUrl?: string): boolean {
  return isOnline() && !serversNeeded({ endpointUrl }).some(silence.isSilent);
}

/** Waits for work that keeps its own time limits, but only until the server is silent. Gives whether it has ended. */
export const unlessServerSilent = (work: Promise<unknown>): Promise<boolean> =>
  unlessSilent(serversNeeded({}), work);
