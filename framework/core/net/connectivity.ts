import { events } from '../constants';
import { environment } from '../environment';
import { ServerError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { settings } from '../settings';
import { sendRequest } from './http';
import { serverOf } from './serverAddress';
import { silence } from './silence';

const OFFLINE_MODE = 'offlineMode';
const PROBE_TIMEOUT_MS = 10_000;

/** Whether the user has chosen to work offline, whatever network there is. */
export const isOfflineByChoice = (): boolean => settings.isOn(OFFLINE_MODE);

/** Whether the device has a network and the user has not chosen to work offline. See also `isServerUsable`. */
export function isOnline(): boolean {
  return environment.connectionType() !== 'none' && !isOfflineByChoice();
}

/** When the app got the network that it has, in epoch ms; undefined without one. */
let onlineSince: number | undefined;
function noteConnectivity(): void {
  onlineSince = isOnline() ? (onlineSince ?? environment.now()) : undefined;
}
export const onlineForMs = (): number => environment.now() - (onlineSince ?? environment.now());

/** Emits `online` or `offline`, whichever holds now: the switch alone brings no network back. */
function announceConnectivity(): void {
  noteConnectivity();
  silence.forget();
  eventEmitter.emit(isOnline() ? events.network.online : events.network.offline);
}

/** Switches working offline by choice on or off, until the next start. */
export function setOfflineMode(isOffline: boolean): void {
  settings.remember(OFFLINE_MODE, isOffline ? 'TRUE' : 'FALSE');
  announceConnectivity();
}

let isRelaying = false;
export function relayConnectivity(): void {
  if (isRelaying) return;
  isRelaying = true;
  noteConnectivity();
  environment.onConnectionChange(announceConnectivity);
}

/** Asks a server, by default the configured one, for a sign of life. Rejects as `sendRequest` does. */
export async function probe(server?: string): Promise<void> {
  const isConfigured = server === undefined || server === serverOf();
  const endsSession = isConfigured && settings.isOn('setTavrinCoreHeader');
  await sendRequest(
    {
      endpointUrl: server,
      urlResource: '',
      type: 'HEAD',
      dataType: '*',
      timeout: PROBE_TIMEOUT_MS,
      headers: endsSession ? { 'TavrinCore-LogoutSession': 'true' } : {},
    },
    { isOpaque: !isConfigured, isProbe: true },
  );
}

/** Whether the configured server answers at all, be it with a refusal. */
export async function endpointIsReachable(): Promise<boolean> {
  try {
    await probe();
    return true;
  } catch (error) {
    return error instanceof ServerError && [304, 401].includes(error.data.status ?? 0);
  }
}
