// The ways from the agenda to the screen of a job.
import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { LastAssignmentStore } from 'tavrin-common/stores/LastAssignmentStore';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { goToDetail } from '../base/navigation/goToDetail';
import type { AgendaRow } from '../base/state/AgendaList';
import { wayToOrder } from '../detail/notices/orderOffline';
import { cardRecord, textOn } from './cards/cardRecords';
import { closedOrderOf } from './cards/cardStatus';
import { sayError } from './notices';
import { answerNotice, noticeOf } from './takenback/cancelledWork';

export interface Job {
  readonly layout: FilterLayoutResponse;
  readonly row: AgendaRow;
  readonly parentQueueId?: string;
}

function routeOf({ layout, row, parentQueueId }: Job, rowLink = layout.RowLink): DetailRoute {
  const card = cardRecord(layout, row);
  return {
    mainTableId: layout.MainTableID,
    filterGroupId: layout.FilterGroupID,
    rowLink: rowLink || undefined,
    primaryKey: row.PrimaryKey,
    parentQueueId: StringUtils.isNullOrEmptyOrNULLString(parentQueueId) ? undefined : parentQueueId,
    elementId: textOn(card, 'elementId') || undefined,
    equipmentId: textOn(card, 'joinedEquipmentId') || textOn(card, 'equipmentId') || undefined,
  };
}

const markCard = ({ layout, row }: Job): void =>
  FilterSelectedItemLocalStorage.primaryKey(layout.FilterGroupID).set(row.PrimaryKey);

async function pushJob(job: Job, screen: AbortSignal, rowLink?: string): Promise<void> {
  if (screen.aborted) return;
  const { layout, row } = job;
  const parameters = ParamLocalStorage.getAllPrevParams();
  const opened = await DetailDataActionCreator.openDetail({
    primaryKey: row.PrimaryKey,
    filter: { layout, content: row },
  });
  if (!opened.ok) return sayError(text('MessageBox_ErrorEncountered'), opened.error.message);
  if (screen.aborted) return DetailDataActionCreator.closeDetail();
  markCard(job);
  goToDetail(routeOf(job, rowLink), 'list', { layout, row });
  if (!rowLink && !ScreenUtils.isTablet())
    void DetailDataActionCreator.updateFilter(row.PrimaryKey, layout.FilterGroupID, parameters);
}

let lastOpening: Promise<unknown> = Promise.resolve();

/**
 * Opens a job without any check; with a `rowLink`, the form of a batch. Openings take turns, so that one which was
 * given up takes its own row off the stack of open records before the next puts one on.
 */
export function showJob(job: Job, screen: AbortSignal, rowLink?: string): Promise<void> {
  const opening = lastOpening.then(() => pushJob(job, screen, rowLink));
  lastOpening = Promise.allSettled([opening]);
  return opening;
}

/**
 * Settles what the office has done to a job before the technician goes on with it, whichever of its buttons he has tapped:
 * cancelled work and a new version are told first, then a closed order. False: there is nothing to go on with.
 */
export async function settleChanges({ layout, row }: Job, screen: AbortSignal): Promise<boolean> {
  // The operation may be new, and the technician's part of it too.
  for (let notice = await noticeOf(layout, row); notice; notice = await noticeOf(layout, row))
    if (!(await answerNotice(notice, screen))) return false;
  const card = cardRecord(layout, row);
  const closed = closedOrderOf(card);
  if (!closed) return !screen.aborted;
  const { giveUpClosedOrder, opensThoughClosed } = await import('./takenback/closedWorkOrder');
  if (await opensThoughClosed(card, closed)) return !screen.aborted;
  await giveUpClosedOrder(closed, screen);
  return false;
}

/** Answers a tap on a card: the job opens, unless there is nothing to go on with. */
export async function openAssignment(job: Job, screen: AbortSignal): Promise<void> {
  markCard(job);
  if (!(await settleChanges(job, screen))) return;
  // The signs of the cards are not needed any more, and the job's own reads would wait behind them.
  if (IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData'))
    ZelkUtils.zelkAbortOngoingAPIRequest();
  await showJob(job, screen);
}

const NOTICE_MS = 8_000;

export type Creation = 'createWorkOrder' | 'createWorkRequest' | 'createAssignment';

/** Opens the form of a new order, request or operation. */
export function createRecord(kind: Creation, filterGroupId: string): void {
  FilterSelectedItemLocalStorage.clearAll();
  const route = { mainTableId: TableIDs.ServiceAssignment, filterGroupId, rowLink: RowLinks[kind] };
  const today = { parameters: { P8: new Date(DateUtils.todayToEpochTime()).toISOString() } };
  goToDetail(route, 'list', kind === 'createAssignment' ? today : undefined);
  const way = wayToOrder();
  const hasOrder = kind !== 'createAssignment' || LastAssignmentStore.getProposal().ServiceOrderHead;
  if (way && !hasOrder) ToastActionCreator.displayToast(way, NOTICE_MS);
}
