import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';

const written = (start: unknown): string =>
  start ? String(DateUtils.utcDateTimeToLocalDateTime(start as string | number, 1)) : '';

/**
 * Says what the office has changed of a job that it has planned anew, against what its card showed before. Where this device
 * has never shown another plan, it says when the job starts.
 */
export function newPlan(assignmentId: string, newStart: unknown): string[] {
  const jobs = ListedJobsLocalStorage.ofUser(UserLocalStorage.getCrmUserId()).get();
  const job = jobs.find((each) => StringUtils.equalsIgnoreCase(each.assignmentId, assignmentId));
  const [start, address, before] = [written(newStart), job?.plan?.address, job?.planBefore];
  if (!before) return start ? [text('Label_PlannedStart', 'Planned start: {0}', start)] : [];
  const startBefore = written(before.start);
  const changes = [
    start && start !== startBefore
      ? text('Label_NewPlannedStart', 'Planned start: {0}, before: {1}', start, startBefore)
      : '',
    address && address !== before.address
      ? text('Label_NewAddress', 'Address: {0}, before: {1}', address, before.address)
      : '',
  ].filter(Boolean);
  return changes.length ? changes : [text('Label_SamePlan', 'Its time and place are as before.')];
}
