/*
 * Settles the case where work is to be approved without any time. The answer either saves a report
 * of zero time, after which the caller may write the change, or keeps the request as the waiting
 * change and leads to where time is entered. The second path gives false just like a dismissed
 * question, so the caller stops and the approval is made later, by whoever completes the waiting
 * change.
 */
import { ServiceAssignmentReportedTimeAPI } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { text } from 'tavrin-common/ui/kit/text';
import { askAbout, type JobInQuestion } from '../../base/dialogs/askAbout';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import { goToDetail } from '../../base/navigation/goToDetail';
import { isOpen } from '../../base/navigation/showInJob';
import type { StatusChangeRequest } from '../StatusChange';
import { keepWaitingChange } from '../waitingChange';
import { isSaved } from './answerRefusal';
import { StatusMessage } from './StatusMessage';

const askHowToReport = (job: JobInQuestion, isUnread: boolean) =>
  askAbout<'zero' | 'by hand'>(job, (answer) => (
    <StatusMessage
      type="error"
      message={
        isUnread
          ? text(
              'MessageBox_TimeReportsNotRead',
              'The time reports could not be read. Do you want to report zero time if there are none?',
            )
          : text(
              'MessageBox_NoTimeEntriesReportZeroTime',
              'No time entries found. Do you want to report zero time for this work order operation?',
            )
      }
      buttons={[
        { text: text('Button_ReportTimeManually', 'Report time manually'), click: () => answer('by hand') },
        {
          text: text('Button_ReportZeroTime', 'Report zero time'),
          isPrimary: true,
          click: () => answer('zero'),
        },
      ]}
      onDismiss={() => answer()}
    />
  ));

/** Lets the change wait, and opens the form whose save goes on with it. */
function reportByHand(request: StatusChangeRequest): void {
  const { job } = request;
  const route: DetailRoute = {
    mainTableId: TableIDs.ServiceAssignmentReportedTime,
    filterGroupId: ServiceAssignmentLocalStorage.timeReportFilterGroupId.get() ?? undefined,
    rowLink: RowLinks.timeReport,
    parentQueueId: job.parentQueueId,
  };
  // No status is written here. The request is kept until the report is saved, and the next status
  // change that is asked for drops it.
  keepWaitingChange(request);
  if (isOpen(job)) goToDetail(route, 'record');
  else goToDetail(route, 'list', { parameters: { P0: job.id } });
}

/** Asks about work that is to be approved without any time. True: zero time is reported, and the change can be made. */
export async function answerMissingTime(request: StatusChangeRequest, isUnread = false): Promise<boolean> {
  const how = await askHowToReport(request.job, isUnread);
  if (how === 'by hand') reportByHand(request);
  if (how !== 'zero') return false;
  // A failed save is shown by isSaved itself and gives false, so the approval is written only once
  // the zero report is stored. A dismissed question has answered undefined and has already
  // returned above.
  return isSaved(request.job, 'answerMissingTime - zero time', () =>
    ServiceAssignmentReportedTimeAPI.saveLaborTime(request.assignmentID, 0),
  );
}
