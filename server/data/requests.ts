import { TableIDs } from 'tavrin-common/common/constants/ids';
import { StatusType } from 'tavrin-common/common/constants/statuses';
import { assignment, element, line, request, timeReport } from './keys';
import { statusTimes } from './reports';
import { type Ago, type At, rows, type Tables } from './rows';

/** When job 3 came to a status, and the office was told. */
const toldAt = (status: number, ago: Ago): unknown =>
  statusTimes(ago).find((time) => time.ServiceAssignmentID === assignment(3) && time.Status === status)
    ?.UpdateDATE;

/** What the back office has said so far: types as in `TransactionType`, states as in `TransactionStatus`. */
export const requests = (at: At, ago: Ago): Tables => ({
  ORREXRequestTable: rows(
    'PrimaryKey TransactionType TableID Key ServiceAssignmentID ElementID RequestStatus ResponseErrorMessage CreateDATE ElementStatus',
    [
      request(1),
      36,
      TableIDs.ServiceAssignmentReportedTime,
      timeReport(5),
      assignment(6),
      element(6),
      4,
      'The office was closing the month. Save this once more.',
      at(-1, '15:02'),
      null,
    ],
    [
      request(2),
      2,
      TableIDs.ServiceLine,
      line(301),
      assignment(3),
      element(3),
      4,
      'The van was being counted. Save this once more.',
      ago(170),
      null,
    ],
    [request(3), 4, TableIDs.ServiceLine, line(401), assignment(4), element(4), 3, '', ago(115), null],
    [
      request(4),
      12,
      TableIDs.ServiceAssignmentElement,
      element(3),
      assignment(3),
      element(3),
      3,
      '',
      toldAt(StatusType.WorkStarted, ago),
      StatusType.WorkStarted,
    ],
    [
      request(5),
      12,
      TableIDs.ServiceAssignmentElement,
      element(3),
      assignment(3),
      element(3),
      3,
      '',
      toldAt(StatusType.ArrivedOnSite, ago),
      StatusType.ArrivedOnSite,
    ],
  ),
});
