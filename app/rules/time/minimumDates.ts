import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';

/** Time is reported from the earlier of these on: the planned start, and when the assignment got its status. */
const BOUNDS = ['ServiceAssignment.AssignmentPlannedStartDATE', 'ServiceAssignmentTime.UpdateDATE'];

/** Gives the earliest start in epoch ms, by the form's column, from the row that was opened. Undefined: no limit. */
export function getMinDateValueAllowed(
  list: Partial<LayoutAndContent> | null | undefined,
): Record<string, number> | undefined {
  const row = list?.Content?.FilterRow?.[0];
  return earliestStartOf(BOUNDS.map((column) => getValueFromFilterRow(list?.Layout, row, column)));
}

/** Gives the same from the two times themselves. */
export function earliestStartOf(bounds: readonly unknown[]): Record<string, number> | undefined {
  const times = bounds
    .map((value) => (typeof value === 'string' ? DateUtils.utcDateTimeToEpochTime(value) : Number(value)))
    .filter((time) => time > 0);
  if (!times.length) return undefined;
  const earliest = Math.min(...times);
  const mayReportEarlier =
    IsFeatureEnabled('AllowTechToReportEarlierDatesAndTimes') &&
    SettingsStore.getAllowTechToReportEarlierDatesAndTimes();
  return {
    'ServiceLine.ActualStartDATE': earliest,
    ...(!mayReportEarlier && { 'ServiceAssignmentReportedTime.ActualStartDATE': earliest }),
  };
}
