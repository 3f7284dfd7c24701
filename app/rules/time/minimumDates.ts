import { readStatusHistory } from 'tavrin-common/api/time/statusHistory';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';

/** The assignment on which time is reported. */
interface Work {
  readonly assignmentId: string;
  readonly elementId: string;
  /** A UTC text, or epoch ms. */
  readonly plannedStart: unknown;
}

/**
 * Gives the earliest start that a time report may have in epoch ms, by the form's column. That is the planned start or the
 * assignment's first status change, whichever is earlier. Undefined: no limit. Never rejects.
 */
export async function readEarliestStart({ assignmentId, elementId, plannedStart }: Work) {
  const { records } = await readStatusHistory(assignmentId, elementId);
  return earliestStartOf([plannedStart, records[0]?.UpdateDATE]);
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
