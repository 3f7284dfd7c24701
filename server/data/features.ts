import { FeatureConstants as known } from 'tavrin-common/common/constants/FeatureConstants';

/** The features that are on unless somebody switches them off. */
export const usualFeatures: ReadonlySet<string> = new Set([
  known.EnhancedTimeReporting,
  known.MiscCostReporting,
  known.DisplayCompletedOperations,
  known.RetainCompletedWOWithPendingTimeReportsInAgendaList,
  known.MandatoryMeterReading,
  known.AsBuiltRemoveAndInstall,
  known.HandleCreateEventsWithExistingEntities,
  known.HandleCompletedWOInK8,
  known.HandlingNormalOrders,
  known.HandlingFutureTimeInterval,
  known.TimeLogSummaryScreen,
  known.EditEditableTimeSummaryScreen,
  known.ControlToStartOrReportTimeForMultipleOperations,
  known.EnhancedItemSearch,
  known.CachedTransactionsCount,
  known.OptimizedViewingOfTransactionManagerInMobile,
  known.HandleFailedCreateWOOrWRTransactions,
  known.NewUiAndEnhancedUxForMobile,
  known.NewShortcutsMenu,
  known.DeviceRegionalSettings,
  known.DeviceTimezoneSettings,
  known.DisplayPlantSiteBrowser,
  known.DispatchPositionBasedServicesInVokl,
  known.DispatchEquipmentBasedServicesInVokl,
]);
