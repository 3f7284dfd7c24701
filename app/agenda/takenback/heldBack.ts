import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { takenAway } from 'tavrin-common/services/assignments/takenAway';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { readDetailPath } from '../../base/navigation/detailRoute';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { leaveDetail } from '../../detail/records/leaveDetail';
import { ListActionCreator } from '../ListActionCreator';
import { answerNotice, noticeOf } from './cancelledWork';
import { settleFoundWork } from './deallocatedWork';

/**
 * Follows up a status that was not sent, since the office has done something to its job meanwhile: the agenda is read anew,
 * and the technician is told.
 */
export async function followHeldBack(assignmentId: string): Promise<void> {
  const agenda = CalendarFilterStore.getFilterLayoutForTimeLogSummary()?.FilterGroupID;
  if (!agenda) return;
  const loaded = await ListActionCreator.fetchCalendarFilterList(agenda);
  const { layout, rows = [] } = (loaded.ok && loaded.result) || {};
  const row = rows.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, assignmentId));
  const notice = layout && row && (await noticeOf(layout, row));
  const screen = new AbortController().signal; // whatever screen he is on
  if (notice?.kind === 'cancelled') await answerNotice(notice, screen);
  await settleFoundWork(screen);
  const open = readDetailPath(RouterAPI.history.location.pathname)?.primaryKey;
  const isOpen = StringUtils.equalsIgnoreCase(open, assignmentId) && !DetailStore.isEditMode();
  if (isOpen && takenAway.has(assignmentId)) leaveDetail();
}
