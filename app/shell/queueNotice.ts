import { EntitySyncStatus } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { zelk } from 'tavrin-common/core/zelk';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';

function onStopped(): void {
  if (!CalendarFilterStore.isQMSyncErrorEncounterred())
    CalendarActionCreator.displayQMSyncErrorNotification(true);
}

/** The notice stays while any queue still holds changes. */
async function onSent(): Promise<void> {
  if (!CalendarFilterStore.isQMSyncErrorEncounterred()) return;
  try {
    const waiting = await QmListenerService.getQueueIdForAllNonEmptyQueues();
    if (!waiting.length) CalendarActionCreator.displayQMSyncErrorNotification(false);
  } catch (error) {
    LoggerUtils.error(`[queueNotice] ${error}`);
  }
}

/** Tells the agenda when changes wait for the technician's help to be sent, and when that is over. */
export function followQueues(): void {
  const { qmSyncStoppedSinceError, qmStoppedSinceTimeout, qmEventSyncedWithSuccess } = EntitySyncStatus;
  for (const event of [qmSyncStoppedSinceError, qmStoppedSinceTimeout])
    zelk.eventEmitter.on(event, onStopped);
  zelk.eventEmitter.on(qmEventSyncedWithSuccess, gathered(() => void onSent()).ask);
}
