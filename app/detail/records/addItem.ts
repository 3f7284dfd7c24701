import { announce } from 'tavrin-common/actions/announce';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { DialogService } from 'tavrin-common/services/DialogService';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ServiceAssignmentReportedTimeStore as ReportedTimeStore } from 'tavrin-common/stores/ServiceAssignmentReportedTimeStore';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import { goToDetail, stepToDetail } from '../../base/navigation/goToDetail';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { readRuleSettings } from '../../rules/readRecordCheck';

const alone = oneAtATime(false);

/** Reads the time reports of all the agenda's assignments, which a report by start and stop must not overlap. */
export async function getAllServiceAssignmentReportedTimeEntries(): Promise<void> {
  if (ReportedTimeStore.isFetchingAllServiceAssignmentReportedTimeEntries) return;
  ReportedTimeStore.deleteAllServiceAssignmentReportedTimeEntries();
  const rows = CalendarFilterStore.getFilterListForReportingSetting();
  ReportedTimeStore.setIsFetchingAllServiceAssignmentReportedTimeEntries(Boolean(rows));
  await ServiceAssignmentReportedTimeActionCreator.getServiceAssignmentReportedTimeEntriesAndSave(
    ...(rows ?? []).map(({ PrimaryKey }) => PrimaryKey),
  );
}

/** Asks for the same anew where several operations are controlled. */
export function refreshReportsOfAgenda(): void {
  if (!readRuleSettings().controlsSeveralOperations) return;
  ReportedTimeStore.setIsFetchingAllServiceAssignmentReportedTimeEntries(false);
  void getAllServiceAssignmentReportedTimeEntries();
}

/** A cost needs an agreement, and somebody to bill: the reference order, or the customer of an order made on the device. */
function allowsCosts({ ServiceOrderHead: order, ServiceAssignmentElement: element }: EntityMap): boolean {
  const billed = element?.ElementNumber ? order?.ReferenceOrderNumber : order?.AccountID;
  return billed !== '' && Boolean(order?.AgreementHeaderID);
}

async function refusalOf({ mainTableId, rowLink }: DetailRoute): Promise<string | undefined> {
  const form = await announce('addItem - getDialogTables', () => DialogService.getDialogTables(mainTableId));
  if (!form.ok) return text('Label_NoAccessInThisArea');
  if (rowLink === RowLinks.expense && !allowsCosts(DetailStore.getEntities()))
    return text(
      'MessageBox_MiscCostNotAllowed',
      'Adding a miscellaneous cost line is not allowed for this work order.',
    );
  return undefined;
}

/**
 * Opens the form of a new record beside the assignment's panel. False: it was refused, and the technician was told, or the
 * open record was left meanwhile.
 */
export function openNewRecord(route: DetailRoute): Promise<boolean> {
  return alone(async () => {
    const step = stepToDetail();
    const isOpen = askedIn('record');
    const refusal = await refusalOf(route);
    if (refusal) return isOpen() && tell(refusal).then(() => false);
    if (route.mainTableId.toUpperCase() === TableIDs.ServiceAssignmentReportedTime) refreshReportsOfAgenda();
    return step(route, 'record');
  });
}

/** Answers the add button of a child list. */
export const addItem = (
  from: DetailRoute,
  {
    MainTableID,
    FilterGroupID,
    RowLink,
  }: Pick<FilterLayoutResponse, 'MainTableID' | 'FilterGroupID' | 'RowLink'>,
): Promise<boolean> =>
  openNewRecord({
    mainTableId: MainTableID,
    filterGroupId: FilterGroupID,
    rowLink: RowLink ?? undefined,
    parentQueueId: from.parentQueueId,
  });

/** Opens the form of a further operation of the open assignment's order. */
export const createAssignment = ({ filterGroupId }: DetailRoute): void =>
  goToDetail(
    {
      mainTableId: TableIDs.ServiceAssignment,
      filterGroupId,
      rowLink: RowLinks.createAssignmentFromDetail,
    },
    'record',
  );
