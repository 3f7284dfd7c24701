// A work order that the office has closed while the technician still has one of its operations.
import { announce } from 'tavrin-common/actions/announce';
import { TransactionActionCreator } from 'tavrin-common/actions/TransactionActionCreator';
import { isApproved } from 'tavrin-common/api/approvedWork';
import { hasNoPendingMiscCostAndTimeReport, waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { jobOnAgenda, refusalsOfJob } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isOrderClosed } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { offerServiceReport } from '../../documents/print/offerServiceReport';
import { askWhile } from '../askWhile';
import type { AgendaCard } from '../cards/AgendaCard';
import { textOn } from '../cards/cardRecords';
import type { ClosedOrder } from '../cards/cardStatus';
import { sayError } from '../notices';
import { CancelClosedWODialog } from './CancelClosedWODialog';
import { toast } from './followCancellations';

/** Whether something of the job can't leave any more: it waits here, or the office has refused it. */
async function isAnyStuck({ PrimaryKey }: AgendaCard): Promise<boolean> {
  const [unsent] = await LocalCache.getCachedTransactionsCountByAssignmentIDs([PrimaryKey]);
  return Boolean(unsent) || (await refusalsOfJob(jobOnAgenda(PrimaryKey))).length > 0;
}

/**
 * Whether the card of a closed order opens all the same. Its time and costs may still need the technician; and of work that
 * he has completed himself, what the office is still booking is not his to give up.
 */
export async function opensThoughClosed(
  card: AgendaCard,
  { closedWorkOrderStatus, isOperationCompleted }: ClosedOrder,
): Promise<boolean> {
  if (!isOrderClosed(closedWorkOrderStatus)) return true; // what waits or was refused can still be seen to
  const isDone = isApproved(textOn(card, 'status'));
  // Nobody withdraws a completed operation: the technician's part of it ends by its own steps, and by what they ask for.
  if (isOperationCompleted && !isDone) return true;
  if (isDone && !(await isAnyStuck(card))) return true;
  if (!IsFeatureEnabled('HandleCompletedWOInK8')) return false;
  const hasIncomplete = CalendarFilterStore.getWithIncompleteAndPendingTransactions().some(
    (work) =>
      work.HasIncompletedTransaction &&
      StringUtils.equalsIgnoreCase(work.ServiceAssignmentID, card.PrimaryKey),
  );
  if (waitsForPendingReports() && isDone && !hasIncomplete) return true;
  return !(await hasNoPendingMiscCostAndTimeReport(card.PrimaryKey));
}

/** Asks, cancels the operation's transactions, and where the office completes orders offers the report and rescinds it. */
export async function giveUpClosedOrder(order: ClosedOrder, screen: AbortSignal): Promise<void> {
  const {
    closedPrimaryKey: id,
    closedWorkOrderNo: orderNumber,
    closeWOAssingmentNo: operationNumber,
  } = order;
  const isAgreed = await askWhile<boolean>(screen, (answer) => (
    <CancelClosedWODialog
      workOrderNumber={orderNumber}
      onDialogClose={() => answer(false)}
      onProceedToCancel={() => answer(true)}
    />
  ));
  if (!isAgreed) return;

  const cancelled = await TransactionActionCreator.cancelServiceAssignmentTransactions(id);
  if (cancelled.ok)
    toast(
      orderNumber && operationNumber
        ? text('TransactionStatus_Cancelled', undefined, orderNumber, operationNumber)
        : undefined,
    );
  if (!IsFeatureEnabled('HandleCompletedWOInK8')) return;
  await offerServiceReport({ id }, order.closedAccountID);
  if (order.isOperationCompleted) return; // nobody withdraws what is done
  const rescinded = await announce('closedWorkOrder - rescindAssignment', () =>
    ServiceAssignmentService.rescindAssignment(id),
  );
  if (!rescinded.ok) await sayError(text('MessageBox_ErrorEncountered'), rescinded.error.message);
}
