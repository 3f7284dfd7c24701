// A work order that the office has closed while the technician still has one of its operations.
import { announce } from 'tavrin-common/actions/announce';
import { TransactionActionCreator } from 'tavrin-common/actions/TransactionActionCreator';
import { hasNoPendingMiscCostAndTimeReport, waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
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
import { toast } from './cancelledWork';

/** Whether the card of a closed order opens all the same: its time and costs may still need the technician. */
export async function opensThoughClosed(card: AgendaCard): Promise<boolean> {
  if (!IsFeatureEnabled('HandleCompletedWOInK8')) return false;
  const isApproved = ParseUtils.parseInt(textOn(card, 'status')) === StatusType.WorkApprovedByCustomer;
  const hasIncomplete = CalendarFilterStore.getWithIncompleteAndPendingTransactions().some(
    (work) =>
      work.HasIncompletedTransaction &&
      StringUtils.equalsIgnoreCase(work.ServiceAssignmentID, card.PrimaryKey),
  );
  if (waitsForPendingReports() && isApproved && !hasIncomplete) return true;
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
  await offerServiceReport(id, order.closedAccountID);
  const rescinded = await announce('closedWorkOrder - rescindAssignment', () =>
    ServiceAssignmentService.rescindAssignment(id),
  );
  if (!rescinded.ok) await sayError(text('MessageBox_ErrorEncountered'), rescinded.error.message);
}
