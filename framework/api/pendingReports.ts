import { LocalCache } from '../common/cache/LocalCache';
import { isUnsent } from '../common/cache/recordLife';
import { isTimeLineType } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityRecord } from '../common/records/uploads';
import { ParseUtils } from '../common/utils/ParseUtils';
import type { Reading } from './assignmentRecords';
import { withPendingCosts } from './costs/costApproval';
import { readCostRecords, readCostServiceLines } from './costs/readCosts';
import { pendingAmong, readReports, withoutSubmitted } from './time/readReports';

/** Whether approved work stays on the agenda until the office has accepted its time and costs. */
export const waitsForPendingReports = (): boolean =>
  IsFeatureEnabled('RetainCompletedWOWithPendingTimeReportsInAgendaList') ||
  IsFeatureEnabled('FlagMiscCostsStatus10And20AsPending');

/**
 * Reads the pending costs. Without the feature that goes by their status, every cost line that is not closed is
 * pending.
 */
async function readPendingCosts(assignmentId: string): Promise<Reading<EntityRecord>> {
  if (!IsFeatureEnabled('FlagMiscCostsStatus10And20AsPending')) return readCostServiceLines(assignmentId);
  const read = IsFeatureEnabled('UseTkw402MiForMiscCost') ? readCostRecords : readCostServiceLines;
  const { records, isCertain } = await read(assignmentId);
  const [, pending] = withPendingCosts(records, true);
  return { records: pending, isCertain };
}

/** Whether labour or travel that was entered as lines waits on this device. Sent, it is closed. */
const hasUnsentTimeLines = async (assignmentId: string): Promise<boolean> =>
  (await LocalCache.getServiceLines(assignmentId)).some(
    (record) =>
      isUnsent(record) && isTimeLineType(ParseUtils.parseInt(record.entityMap.ServiceLine?.LineType)),
  );

/** Who has to see to the time reports and costs of an assignment next. */
export type ReportsAt = 'NOBODY' | 'TECHNICIAN' | 'OFFICE';

/**
 * Finds who has pending time reports or costs: the technician, until each of them is handed in, and then the office. That
 * nobody has any lets an assignment leave the agenda for good, so only the server's own answer gives it, and no read that
 * fails or is answered from the device. Never rejects.
 */
export async function findPendingReports(assignmentId: string): Promise<ReportsAt> {
  try {
    const [time, costs, hasTimeLines] = await Promise.all([
      readReports(assignmentId),
      readPendingCosts(assignmentId),
      hasUnsentTimeLines(assignmentId),
    ]);
    const [, ownCosts] = withPendingCosts(costs.records, false);
    const ownReports = await withoutSubmitted(assignmentId, pendingAmong(time.records, false));
    if (hasTimeLines || ownCosts.length || ownReports.length) return 'TECHNICIAN';
    const isAnyPending = pendingAmong(time.records, true).length > 0 || costs.records.length > 0;
    return time.isCertain && costs.isCertain && !isAnyPending ? 'NOBODY' : 'OFFICE';
  } catch (error) {
    LoggerUtils.logZelkError('hasNoPendingMiscCostAndTimeReport fails:', error);
    return 'OFFICE';
  }
}

/** Whether no time report and no cost of the assignment is pending. */
export const hasNoPendingMiscCostAndTimeReport = async (assignmentId: string): Promise<boolean> =>
  (await findPendingReports(assignmentId)) === 'NOBODY';
