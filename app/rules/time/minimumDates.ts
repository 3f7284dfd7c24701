import { readStatusHistory } from 'tavrin-common/api/time/statusHistory';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { environment } from 'tavrin-common/core/environment';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';

/** The assignment on which time is reported. */
interface Work {
  readonly assignmentId: string;
  readonly elementId: string;
  /** A UTC text, or epoch ms. */
  readonly plannedStart: unknown;
}

const toEpoch = (time: unknown): number =>
  typeof time === 'string' ? DateUtils.utcDateTimeToEpochTime(time) : Number(time);

/**
 * Gives the earliest time from which work may be reported, in epoch ms: its planned start or the other time, whichever is
 * earlier. A planned start that is still to come is no bound: whoever begins ahead of the plan says since when. Undefined:
 * there is no bound. Each time is a UTC text or epoch ms.
 */
export function earliestOf(
  plannedStart: unknown,
  other: unknown,
  now = environment.now(),
): number | undefined {
  const planned = toEpoch(plannedStart);
  const bounds = [planned <= now ? planned : 0, toEpoch(other)].filter((time) => time > 0);
  return bounds.length ? Math.min(...bounds) : undefined;
}

/**
 * Gives the earliest start that a time report may have in epoch ms, by the form's column. That goes by the planned start and
 * the assignment's first status change. Undefined: no limit. Never rejects.
 */
export async function readEarliestStart({ assignmentId, elementId, plannedStart }: Work) {
  const { records } = await readStatusHistory(assignmentId, elementId);
  return earliestStartOf(plannedStart, records[0]?.UpdateDATE);
}

/** Gives the same from the two times themselves. */
export function earliestStartOf(...times: Parameters<typeof earliestOf>): Record<string, number> | undefined {
  const earliest = earliestOf(...times);
  if (!earliest) return undefined;
  const mayReportEarlier =
    IsFeatureEnabled('AllowTechToReportEarlierDatesAndTimes') &&
    SettingsStore.getAllowTechToReportEarlierDatesAndTimes();
  return {
    'ServiceLine.ActualStartDATE': earliest,
    ...(!mayReportEarlier && { 'ServiceAssignmentReportedTime.ActualStartDATE': earliest }),
  };
}
