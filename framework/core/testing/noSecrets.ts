import type { Secrets } from '../environment';

/** A protected store for whoever needs none: it keeps nothing. */
export const noSecrets: Secrets = {
  get: () => null,
  set: async () => undefined,
  remove: async () => undefined,
};
