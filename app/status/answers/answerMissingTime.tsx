import { ServiceAssignmentReportedTimeAPI } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import { goToDetail } from '../../base/navigation/goToDetail';
import type { StatusChangeRequest } from '../StatusChange';
import { dropWaitingChange, keepWaitingChange } from '../waitingChange';
import { isSaved } from './answerRefusal';
import { StatusMessage } from './StatusMessage';

/** Opens the form of a new time report from within a record. False: it could not be opened. */
export type OpenTimeReport = (route: DetailRoute) => Promise<boolean>;

const askHowToReport = (isUnread: boolean) =>
  askIn<'zero' | 'by hand'>((answer) => (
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
async function reportByHand(request: StatusChangeRequest, openTimeReport?: OpenTimeReport): Promise<void> {
  const route: DetailRoute = {
    mainTableId: TableIDs.ServiceAssignmentReportedTime,
    filterGroupId: ServiceAssignmentLocalStorage.timeReportFilterGroupId.get() ?? undefined,
    rowLink: RowLinks.timeReport,
    parentQueueId: request.data.parentQueueId,
  };
  keepWaitingChange(request);
  if (!openTimeReport) goToDetail(route, 'list', { parameters: { P0: request.assignmentID } });
  else if (!(await openTimeReport(route))) dropWaitingChange();
}

/** Asks about work that is to be approved without any time. True: zero time is reported, and the change can be made. */
export async function answerMissingTime(
  request: StatusChangeRequest,
  isUnread = false,
  openTimeReport?: OpenTimeReport,
): Promise<boolean> {
  const how = await askHowToReport(isUnread);
  if (how === 'by hand') await reportByHand(request, openTimeReport);
  if (how !== 'zero') return false;
  return isSaved('answerMissingTime - zero time', () =>
    ServiceAssignmentReportedTimeAPI.saveLaborTime(request.assignmentID, 0),
  );
}
