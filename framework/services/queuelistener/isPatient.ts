import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';

const PATIENCE_MS = 86_400_000;

/** Whether a change may wait for more than its turn, such as a number or the server's word on its record: for a day. */
export const isPatient = ({ createDate }: Pick<StoredEvent, 'createDate'>): boolean =>
  environment.now() - Date.parse(createDate) < PATIENCE_MS;
