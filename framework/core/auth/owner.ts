import { serverAddress } from '../net/serverAddress';
import { settings } from '../settings';

const KEY = 'owner';

/** Whose work this is: user and server. Everything unsent and every kept answer carries it. '' before the first sign-in. */
export function currentOwner(): string {
  return settings.peek(KEY) ?? '';
}

export async function setOwner(userId: string, endpointUrl: string): Promise<void> {
  const owner = userId && `${userId.toUpperCase()}@${serverAddress(endpointUrl)}`;
  if (owner !== currentOwner()) await settings.set(KEY, owner);
}
