import { forgetDeletedLines } from '../../api/lines/lineTimes';
import { newWorkIn } from '../../api/newwork/creation';
import { setServiceAssignmentDetails } from '../../api/time/listRows';
import { REPORT } from '../../api/time/readReports';
import { readLogFor, withMended } from '../../api/transactions/failedTransactions';
import { LocalCache } from '../../common/cache/LocalCache';
import { RowLinks, TableIDs, TRANSACTIONS_LIST } from '../../common/constants';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { mergeEntityToFilterLayoutAndContent } from '../../common/entities/mergeRows';
import { IsFeatureEnabled } from '../../common/facts/features';
import type {
  FilterLayoutResponse,
  FilterRequest,
  FilterRow,
  LayoutAndContent,
} from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import type { AssignmentSummary } from '../../common/storage/LeftPanelLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { RequestError } from '../../core/errors';
import { askedAtOf, asOldAs, noteAskedAt } from '../../core/read/answerOrigin';
import { FilterListService } from '../../services/FilterListService';
import { FilterListStore } from '../../stores/FilterListStore';
import { separateCompletedWork } from './completedWork';

/** Where the cache finds the pending changes of a child list. */
interface Place {
  readonly params: ParamMap;
  /** All changes of the list count, whatever their parameters. */
  readonly isWholeGroup?: boolean;
  /** Whether the list, when offline, also shows this equipment's changes made on other assignments. */
  readonly isByEquipment?: boolean;
}

/** The parameters under which a reading of the open assignment's equipment is kept. */
const meterParams = (assignment: AssignmentSummary): ParamMap => ({
  P0: `${assignment.serviceAssignmentID}_${assignment.ServiceAssignment_EquipmentID ?? ''}`,
});

export function placeOf(
  { MainTableID, RowLink }: FilterLayoutResponse,
  { P0, P1, P2 }: ParamMap,
  assignment: AssignmentSummary | null,
): Place {
  const table = MainTableID.toUpperCase();
  const isWholeGroup = RowLink === RowLinks.assignmentMeterReading;
  if (table === TableIDs.Opportunity) return { params: { P1 }, isWholeGroup };
  if (table === TableIDs.EquipmentMeter && assignment)
    return { params: meterParams(assignment), isByEquipment: true };
  if (RowLink === RowLinks.equipmentMeterReading && StringUtils.isNullOrEmpty(P0)) return { params: { P2 } };
  return { params: { P0 }, isWholeGroup };
}

/** Reads the status changes of the open assignment that the server does not list yet. */
function statusTimesOf({ Content }: LayoutAndContent, assignment: AssignmentSummary | null) {
  const user = UserLocalStorage.crmUser.get();
  return LocalCache.getServiceAssignmentTimeAsEntityMap(
    assignment?.serviceAssignmentID ?? null,
    assignment?.serviceAssignmentElementId ?? null,
    user?.PrimaryKey ?? null,
    user?.EmployeeNumber ?? null,
    Content?.FilterRow?.map(({ PrimaryKey }) => PrimaryKey) ?? [],
  );
}

/** What is entered for a job, and nothing else, fills the lists of these tables. */
const OF_JOB: readonly string[] = [
  TableIDs.ServiceAssignmentReportedTime,
  TableIDs.ServiceLine,
  TableIDs.ServiceMiscCostLine,
];
/** Whether the server has nothing for this list yet, since the job, or the order whose notes it has, was made here. */
async function isOnlyHere(
  layout: FilterLayoutResponse,
  assignment: AssignmentSummary | null,
): Promise<boolean> {
  const isOfJob = OF_JOB.includes(layout.MainTableID.toUpperCase());
  const isOfOrder = layout.ColumnList.some(({ ColumnName }) => ColumnName === 'OrderNotes');
  if (!isOfJob && !isOfOrder) return false;
  const job = await LocalCache.getEntityUpload(assignment?.serviceAssignmentID ?? '');
  const made = job && newWorkIn(job);
  return made === 'order' || (isOfJob && made === 'operation');
}

/** A report that was just entered stands where it is seen, the last one first, and not below all earlier ones. */
function ownFirst(rows: readonly FilterRow[]): FilterRow[] {
  const own = rows.filter((row) => row.HasNoFilterContent);
  return [...own.toReversed(), ...rows.filter((row) => !row.HasNoFilterContent)];
}

/** The row of a time report that only this device has, with the numbers of its job. */
function withNumbers(row: FilterRow, layout: FilterLayoutResponse): FilterRow {
  if (!row.HasNoFilterContent) return row;
  const agenda = FilterListStore.getCalendarFilterLayout();
  const jobs = FilterListStore.getCalendarFilterData();
  return asOldAs(row, setServiceAssignmentDetails(row, layout, jobs, agenda));
}

/** Reads the layout and the server's rows of a list within a record. Rejects only when there is no layout. */
export const readChildList = (
  filterGroupId: string,
  params: ParamMap,
  how?: Pick<FilterRequest, 'mode' | 'isBrowsed'>,
): Promise<LayoutAndContent> =>
  FilterListService.getFilterLayoutAndContent(filterGroupId, params, how).catch(() => {
    throw new RequestError(`Error retrieving layout and content for filtergroupID: ${filterGroupId}`);
  });

/**
 * Gives the child list with the changes of this device. Rows that the server refused are a failure. `asksServer`: false
 * for rows that only stand in until the server has answered.
 */
export async function withPendingChanges(
  list: LayoutAndContent,
  filterGroupId: string,
  params: ParamMap,
  assignment: AssignmentSummary | null,
  asksServer = true,
): Promise<LayoutAndContent> {
  const { Layout, Content, error } = list;
  if (!Content && error && ZelkUtils.isServerUsable()) throw new RequestError(error);

  const table = Layout.MainTableID.toUpperCase();
  if (table === TableIDs.ServiceAssignmentTime)
    return mergeEntityToFilterLayoutAndContent(list, await statusTimesOf(list, assignment));

  const separates = IsFeatureEnabled('DisplayCompletedOperations') && table === TableIDs.ServiceAssignment;
  const isShown = separates
    ? await separateCompletedWork(Layout, Content?.FilterRow ?? [], asksServer)
    : undefined;
  const place = placeOf(Layout, params, assignment);
  const changesIn = (group: string) =>
    LocalCache.getCachedFilterEntities(
      group,
      place.params,
      place.isWholeGroup,
      Boolean(place.isByEquipment) && !ZelkUtils.isServerUsable(),
    );
  // A refused report that was corrected to a draft in the transaction manager.
  const isOfTimes = table === TableIDs.ServiceAssignmentReportedTime;
  const drafts = isOfTimes
    ? (await changesIn(TRANSACTIONS_LIST)).filter(({ entityName }) => entityName === REPORT)
    : [];
  const changes = await changesIn(filterGroupId);
  if (Content) await forgetDeletedLines(Content, changes);
  const merged = mergeEntityToFilterLayoutAndContent(list, [...changes, ...drafts]);
  if (!merged.Content) {
    return (await isOnlyHere(Layout, assignment))
      ? { ...merged, Content: { MainTableID: Layout.MainTableID, FilterRow: [] } }
      : merged;
  }
  const mended = await withMended(merged.Content.FilterRow, Layout, askedAtOf(Content));
  if (asksServer) void readLogFor(mended, Layout, assignment);
  const rows = isOfTimes ? ownFirst(mended).map((row) => withNumbers(row, Layout)) : mended;
  // After the merge: a status change that is still kept would bring a completed assignment back as a row of its own.
  const FilterRow = isShown ? rows.filter(isShown) : rows;
  return { ...merged, Content: noteAskedAt({ ...merged.Content, FilterRow }, askedAtOf(Content)) };
}
