import { RequestError } from '../errors';
import { serverAddress } from '../net/serverAddress';
import { settings } from '../settings';

const KEY = 'owner';

/**
 * The owner of new work, as "USER@address of the server"; '' before the first sign-in. Everything unsent and every
 * kept answer carries its owner.
 */
export function currentOwner(): string {
  return settings.peek(KEY) ?? '';
}

/** The server's address in an owner; '' for work from before the first sign-in. */
export const serverOfOwner = (owner: string): string => /@(https?:\/\/.*)/.exec(owner)?.[1] ?? '';

const userPart = (userId: string): string => `${userId.toUpperCase()}@`;
/** Whether the owner is this user, at whatever server. */
export const isOwnedBy = (owner: string, userId: string): boolean => owner.startsWith(userPart(userId));

export async function setOwner(userId: string, endpointUrl: string): Promise<void> {
  const owner = userId && userPart(userId) + serverAddress(endpointUrl);
  if (owner !== currentOwner()) await settings.set(KEY, owner);
}

/**
 * Does work that belongs to the current owner, and rejects when there is another one at its end: neither an answer nor a
 * refusal that was the last user's concerns the next one.
 */
export async function forSameOwner<T>(work: () => Promise<T>): Promise<T> {
  const owner = currentOwner();
  const check = (): void => {
    if (currentOwner() !== owner) throw new RequestError('Another user has signed in meanwhile');
  };
  try {
    const result = await work();
    check();
    return result;
  } catch (error) {
    check();
    throw error;
  }
}
