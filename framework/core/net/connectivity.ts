import { events } from '../constants';
import { environment } from '../environment';
import { ServerError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { settings } from '../settings';
import { sendRequest } from './http';

const OFFLINE_MODE = 'offlineMode';
const REACHABILITY_TIMEOUT_MS = 10_000;

export function isOnline(): boolean {
  return environment.connectionType() !== 'none' && !settings.isOn(OFFLINE_MODE);
}

/** Says what holds now: the switch alone brings no network back. */
function announce(): void {
  eventEmitter.emit(isOnline() ? events.network.online : events.network.offline);
}

/** Until the next start. */
export function setOfflineMode(isOffline: boolean): void {
  settings.remember(OFFLINE_MODE, isOffline ? 'TRUE' : 'FALSE');
  announce();
}

let isRelaying = false;
export function relayConnectivity(): void {
  if (!isRelaying) environment.onConnectionChange(announce);
  isRelaying = true;
}

/** Whether the configured server answers at all, be it with a refusal. */
export async function endpointIsReachable(): Promise<boolean> {
  try {
    await sendRequest({
      urlResource: '',
      type: 'HEAD',
      dataType: '*',
      timeout: REACHABILITY_TIMEOUT_MS,
      headers: settings.isOn('setTavrinCoreHeader') ? { 'TavrinCore-LogoutSession': 'true' } : {},
    });
    return true;
  } catch (error) {
    return error instanceof ServerError && [304, 401].includes(error.data.status ?? 0);
  }
}
