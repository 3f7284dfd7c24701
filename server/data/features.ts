import { FeatureConstants as known } from 'tavrin-common/common/constants/FeatureConstants';
import type { Feature } from 'tavrin-common/common/records/session';

const switchedOn: ReadonlySet<string> = new Set([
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
]);

export const features: readonly Feature[] = Object.values(known).map((FeatureID) => ({
  FeatureID,
  Enabled: switchedOn.has(FeatureID),
  ParentFeatureID: null,
}));
