// Operations and elements that the office has cancelled, or replaced by a new version.
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { environment } from 'tavrin-common/core/environment';
import { messageOf } from 'tavrin-common/core/messageOf';
import { CancelEntityStore } from 'tavrin-common/stores/CancelEntityStore';
import { TransactionStore } from 'tavrin-common/stores/TransactionStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import type { AgendaRow } from '../../base/state/AgendaList';
import { AssignmentNotice } from '../../detail/notices/AssignmentNotice';
import { confirmNotice, findNotice, type Notice } from '../../detail/notices/assignmentNotices';
import { askWhile } from '../askWhile';
import { COLUMN } from '../columns';

const TOAST_MS = 2_000;
/** How long the server is given to hear of a cancellation before the list is loaded again. */
const RELOAD_AFTER_MS = 1_000;

/** Says how a cancellation has ended; by default, that it is done. */
export const toast = (
  message = text('WorkOrderOperation_Cancelled', 'Work Order Operation Cancelled'),
): void => ToastActionCreator.displayToast(message, TOAST_MS);

/** Gives the notice that is due before a row's job opens. The server's status counts before a changed cell. */
export function noticeOf(layout: FilterLayoutResponse, row: AgendaRow): Promise<Notice | undefined> {
  const cell = (column: ColumnName) => getValueFromFilterRow(layout, row, column);
  return findNotice({
    ServiceAssignment: {
      PrimaryKey: String(cell(COLUMN.assignmentId) || row.PrimaryKey),
      Status: row.ServiceAssignmentStatus || cell(COLUMN.operationStatus),
      ServiceAssignmentNumber: cell(COLUMN.operationNumber),
      Description: cell(COLUMN.description),
      AssignmentPlannedStartDATE: cell(COLUMN.plannedStart),
      AssignmentPlannedFinishDATE: cell(COLUMN.plannedFinish),
      NewVersion: cell(COLUMN.newAssignment),
    },
    ServiceAssignmentElement: {
      PrimaryKey: String(cell(COLUMN.elementId)),
      Status: cell(COLUMN.status),
      ElementNumber: cell('ServiceAssignmentElement.ElementNumber'),
      NewVersion: cell(COLUMN.newElement),
    },
    ServiceOrderHead: { OrderNumber: cell(COLUMN.orderNumber) },
    ServiceOrderHeadAddress: { Address: cell(COLUMN.address) },
  });
}

/** Shows a notice and gives up the changes that it names. True: the technician has the job, in its new version. */
export async function answerNotice(notice: Notice, screen: AbortSignal): Promise<boolean> {
  const isConfirmed = await askWhile<boolean>(screen, (answer) => (
    <AssignmentNotice notice={notice} onConfirm={() => answer(true)} />
  ));
  return isConfirmed === true && (await confirmNotice(notice)).ok && notice.kind === 'newVersion';
}

/** Reloads the list after every cancellation, whoever began it. Gives the function that ends that. */
export function followCancellations(reload: () => void): () => void {
  let endOfWait = (): void => undefined;
  function reloadSoon(): void {
    endOfWait();
    endOfWait = environment.schedule(reload, RELOAD_AFTER_MS);
  }
  const ends = [
    listen(CancelEntityStore, {
      CANCEL_ENTITY_SUCCESS(result) {
        reloadSoon();
        if (result && !result.IsInspection) toast();
      },
      CANCEL_ENTITY_FAILED: () => toast(text('MessageBox_ErrorEncountered')),
      REVERT_ENTITY_SUCCESS: reload,
    }),
    listen(TransactionStore, {
      SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED: reloadSoon,
      SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED: (error) => toast(messageOf(error)),
    }),
    () => endOfWait(),
  ];
  return () => {
    for (const end of ends) end();
  };
}
