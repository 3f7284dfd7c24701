/** Where a record's last change is on its way to the server. */
export const EntitySyncStatus = {
  noEntityStatus: 'NO_ENTITY_STATUS',
  cachedWithoutStatusDisplay: 'CACHED_WITHOUT_STATUS_DISPLAY',
  cached: 'CACHED',
  cachedNew: 'CACHED_NEW',
  cachedServiceReport: 'CACHED_SERVICE_REPORT',
  cachedServiceReportFailed: 'CACHED_SERVICE_REPORT_FAILED',
  qmSyncInProgress: 'QM_SYNC_IN_PROGRESS',
  qmEventSyncedWithSuccess: 'QM_SYNC_WITH_SUCCESS',
  qmSyncStoppedSinceError: 'QM_SYNC_STOPPED_SINCE_ERROR',
  qmStoppedSinceTimeout: 'QM_SYNC_STOPPED_SINCE_TIMEOUT',
} as const;
export type EntitySyncStatus = (typeof EntitySyncStatus)[keyof typeof EntitySyncStatus];
