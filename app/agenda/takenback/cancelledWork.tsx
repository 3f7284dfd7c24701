// Operations and elements that the office has cancelled, or replaced by a new version.
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { AgendaRow } from '../../base/state/AgendaList';
import { AssignmentNotice } from '../../detail/notices/AssignmentNotice';
import { confirmNotice, findNotice, type Notice } from '../../detail/notices/assignmentNotices';
import { askWhile } from '../askWhile';
import { COLUMN } from '../columns';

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
