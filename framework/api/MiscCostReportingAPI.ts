import { ServiceLineMiscCostStatuses as Statuses, TransactionType } from '../common/constants';
import { getString } from '../common/facts/texts';
import type { EntityRecord } from '../common/records/uploads';
import { codeWithName } from '../common/utils/codeWithName';
import { ParseUtils } from '../common/utils/ParseUtils';
import { MiscCostService } from '../services/MiscCostService';
import type { TransactionsOfOperation } from '../services/ViewTransactionService';
import { type CostLines, submitCosts, withPendingCosts } from './costs/costApproval';
import { readCostServiceLines } from './costs/readCosts';
import { hasFailedTransaction } from './transactions/failedTransactions';

const { AddMiscCost, ChangeMiscCost, DeleteMiscCost } = TransactionType;

const STATUS_TEXTS: Readonly<Record<number, readonly [key: string, english: string]>> = {
  [Statuses.Draft]: ['Label_Draft', 'Draft'],
  [Statuses.Preliminary]: ['MiscCostStatus_10', 'Preliminary'],
  [Statuses.Reversed]: ['MiscCostStatus_15', 'Reversed'],
  [Statuses.SubmittedForApproval]: ['MiscCostStatus_20', 'Submitted for approval'],
  [Statuses.Submitted]: ['MiscCostStatus_30', 'Submitted'],
  [Statuses.Invoiced]: ['MiscCostStatus_90', 'Invoiced'],
};

/** The status in words; empty for one without a name. */
export function costStatusName(status: unknown): string {
  const text = STATUS_TEXTS[ParseUtils.parseWithDefault(status, -1)];
  return text ? getString(...text) : '';
}

/** Miscellaneous costs that are kept as service lines, and what holds for all costs. */
export const MiscCostReportingAPI = {
  /** `widen`: lines that wait for approval are pending too. Never rejects. */
  fetchPendingServiceLineEntries: async (assignmentId: string, widen = false): Promise<CostLines> =>
    withPendingCosts((await readCostServiceLines(assignmentId)).records, widen),
  submitServiceLineMiscCostForApproval: (lines: readonly EntityRecord[] = []): Promise<void> =>
    submitCosts('ServiceLine', lines),

  hasFailedMiscCostTransaction: (query: TransactionsOfOperation): Promise<boolean> =>
    hasFailedTransaction([AddMiscCost, ChangeMiscCost, DeleteMiscCost], query),

  /** Gives how many decimals a quantity of the product may have; null when the server does not say. */
  getNumberOfDecimals: async (productNo: string): Promise<number | null> =>
    ParseUtils.parseWithDefault(await MiscCostService.getNumberOfDecimals(productNo), null),

  /** "10 - Preliminary"; a status without a name stays as it is. */
  getCorrespondingMiscCostStatusText: (status: unknown): string =>
    codeWithName(status, costStatusName(status)),
};
