import { environment } from '../../core/environment';
import { onlineForMs } from '../../core/net/connectivity';
import type { StoredEvent } from '../../core/queue/storedEvent';

const HOUR_MS = 3_600_000;

/**
 * Whether a change may wait for more than its turn, such as a number or the server's word on its record: for a day, and for an
 * hour once there is a network. After a weekend without one, all that it waits for is just about to leave.
 */
export const isPatient = ({ createDate }: Pick<StoredEvent, 'createDate'>): boolean =>
  environment.now() - Date.parse(createDate) < 24 * HOUR_MS || onlineForMs() < HOUR_MS;
