/** Values that callers compare with. */
export const constants = {
  readModes: {
    onlyFromCache: 'ONLY_FROM_CACHE',
    onlyFromNetwork: 'ONLY_FROM_NETWORK',
    fromNetworkFallbackToCache: 'FROM_NETWORK_FALLBACK_TO_CACHE',
  },
  queue: {
    syncMode: { auto: 'AUTO', manual: 'MANUAL' },
    syncStatus: {
      idle: 'IDLE',
      revertInProgress: 'REVERT_IN_PROGRESS',
      syncInProgress: 'SYNC_IN_PROGRESS',
      syncError: 'SYNC_ERROR',
    },
    eventType: { create: 'CREATE', update: 'UPDATE', delete: 'DELETE' },
  },
} as const;

/** Names of the events on the core's emitter. */
export const events = {
  network: { online: 'online', offline: 'offline', silent: 'SERVER_SILENT', answersAgain: 'SERVER_ANSWERS' },
  reads: { answeredLate: 'READ_ANSWERED_LATE' },
  queue: {
    eventSyncedWithSuccess: 'EVENT_SYNCED_WITH_SUCCESS',
    syncStoppedSinceError: 'SYNC_STOPPED_ON_ERROR',
    syncStoppedSinceTimeout: 'SYNC_STOPPED_ON_TIMEOUT',
  },
  authenticatedRequests: {
    locked: 'AUTHENTICATED_REQUESTS_LOCKED',
    unlocked: 'AUTHENTICATED_REQUESTS_UNLOCKED',
  },
  staticData: {
    staticDataPartialReloadStarted: 'STATICDATA_PARTIAL_RELOAD_STARTED',
    staticDataPartialDeltaReloadStarted: 'STATICDATA_PARTIAL_DELTA_RELOAD_STARTED',
    staticDataInitializing: 'STATICDATA_INITIALIZING',
    staticDataFileStarted: 'STATICDATA_FILE_STARTED',
    staticDataFileDone: 'STATICDATA_FILE_DONE',
    staticDataTableDone: 'STATICDATA_TABLE_DONE',
    staticDataTableSynced: 'STATICDATA_TABLE_SYNCED',
    staticDataClearDone: 'STATICDATA_CLEAR_DONE',
  },
} as const;
