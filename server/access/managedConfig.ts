import { gatewayClientId, redirectPath } from './gateway';

/** How to reach the gateway, in the short names of the settings that devices are given. */
export const gatewayOf = (origin: string, clientId = gatewayClientId) => ({
  iu: `${origin}/gateway`,
  ci: clientId,
  ru: `${origin}${redirectPath}`,
  pu: `${origin}/gateway`,
  oa: '/authorize',
  ot: '/token',
  ti: 'demo',
});

/**
 * What an administrator would give to all devices. With it, single sign-on works at once. Whoever loads the app can read
 * it, so there is no secret in it.
 */
export const managedConfig = (address: string): Readonly<Record<string, string>> => ({
  'Managed Server': JSON.stringify(gatewayOf(new URL(address).origin)),
});
