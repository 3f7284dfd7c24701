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
import { pendingAmong, readReports } from './time/readReports';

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

/**
 * Whether no time report and no cost of the assignment is pending. True lets an assignment leave the agenda for good,
 * so only the server's own answer gives it: a read that fails, or a kept answer, gives false. Never rejects.
 */
export async function hasNoPendingMiscCostAndTimeReport(assignmentId: string): Promise<boolean> {
  try {
    const [time, costs, hasTimeLines] = await Promise.all([
      readReports(assignmentId),
      readPendingCosts(assignmentId),
      hasUnsentTimeLines(assignmentId),
    ]);
    const isAnyPending =
      hasTimeLines || pendingAmong(time.records, true).length > 0 || costs.records.length > 0;
    return time.isCertain && costs.isCertain && !isAnyPending;
  } catch (error) {
    LoggerUtils.logZelkError('hasNoPendingMiscCostAndTimeReport fails:', error);
    return false;
  }
}
