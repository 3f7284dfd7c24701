import { gatewayClientId, redirectPath } from './gateway';

/**
 * What an administrator would give to all devices: how to reach the gateway. With it, single sign-on works at once.
 * Whoever loads the app can read it, so there is no secret in it.
 */
export function managedConfig(address: string): Readonly<Record<string, string>> {
  const { origin } = new URL(address);
  const gateway = {
    iu: `${origin}/gateway`,
    ci: gatewayClientId,
    ru: `${origin}${redirectPath}`,
    pu: `${origin}/gateway`,
    oa: '/authorize',
    ot: '/token',
    ti: 'demo',
  };
  return { 'Managed Server': JSON.stringify(gateway) };
}
