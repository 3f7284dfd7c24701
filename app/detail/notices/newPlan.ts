import { DateMeasurements } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ListedJobsLocalStorage, type Plan } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';

/** What the notice says of each part of the plan that has changed. */
const CHANGES = [
  ['start', 'Label_NewPlannedStart', 'Planned start: {0}, instead of {1}'],
  ['finish', 'Label_NewPlannedFinish', 'Planned finish: {0}, instead of {1}'],
  ['address', 'Label_NewAddress', 'Address: {0}, instead of {1}'],
] as const;

type PlanToTell = Readonly<Record<keyof Plan, unknown>>;
const secondsOf = ({ start, finish }: PlanToTell): number | null =>
  DateUtils.getEpochDifference(start as string, finish as string, DateMeasurements.Seconds);
const dateText = (date: unknown): string =>
  date ? String(DateUtils.utcDateTimeToLocalDateTime(date as string | number, 1)) : '';
const inWords = ({ start, finish, address }: PlanToTell): Plan => ({
  start: dateText(start),
  finish: dateText(finish),
  address: String(address ?? ''),
});

/**
 * Says what the office has changed of a job that it has planned anew, against what its card showed before. Where this device
 * has never shown another plan, it says when the job starts.
 */
export function newPlan(assignmentId: string, plan: PlanToTell): string[] {
  const jobs = ListedJobsLocalStorage.ofUser(UserLocalStorage.getCrmUserId()).get();
  const job = jobs.find((each) => StringUtils.equalsIgnoreCase(each.assignmentId, assignmentId));
  // The job's own record may tell of the new plan before the list does.
  const known = job?.planBefore === undefined ? job?.plan : job.planBefore;
  const now = inWords(plan);
  if (!known) return now.start ? [text('Label_PlannedStart', 'Planned start: {0}', now.start)] : [];
  const before = inWords(known);
  // A job that is only moved finishes later by as much as it starts later.
  const parts =
    secondsOf(plan) === secondsOf(known) ? CHANGES.filter(([part]) => part !== 'finish') : CHANGES;
  const changes = parts
    .filter(([part]) => now[part] && now[part] !== before[part])
    .map(([part, key, fallback]) => text(key, fallback, now[part], before[part] || '-'));
  return changes.length ? changes : [text('Label_SamePlan', 'Its time and place are as before.')];
}
