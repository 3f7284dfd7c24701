// The shape of a safety task, whichever side it was read from, and the groups in which the safety check shows tasks.
import { StatusType } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityMap } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { confirmedNotices } from '../../services/assignments/confirmedNotices';
import type { SafetyTask, TasksByElement } from '../../stores/SafetyCheckStore';

export const VALUE = 'ServiceAssignmentElementValue';

export type GroupedTasks = [active: TasksByElement, cancelled: TasksByElement, newVersion: TasksByElement];

/**
 * Whether tasks have remarks. If so, they are the rows of a list that the server defines, and each has a remark
 * beside its value. Until that list is known, the plain tasks are checked.
 */
export const hasRemarks = (): boolean =>
  IsFeatureEnabled('AllowRemarksAgainstSafetyCheckTasks') &&
  ServiceAssignmentLocalStorage.safetyInspectionGroup.get() !== null;

/**
 * A copy of a task's records that may be edited. Some answers spell the result's table "ServiceChecklistResult" and
 * put the skill beside the tables: in a task they are always `ServiceCheckListResult` and `ServiceCheckList`.
 */
export function toTask(records: EntityMap): SafetyTask {
  const { InspectionSkill, InspectionSkillCODE, ServiceChecklistResult, ...tables } =
    structuredClone(records);
  return {
    ...tables,
    [VALUE]: tables[VALUE] ?? {},
    ServiceAssignmentElement: tables.ServiceAssignmentElement ?? {},
    ServiceCheckList: tables.ServiceCheckList ?? { InspectionSkill, InspectionSkillCODE },
    ServiceCheckListResult: tables.ServiceCheckListResult ?? ServiceChecklistResult ?? {},
    ServiceCheckListTask: tables.ServiceCheckListTask ?? {},
  };
}

export const keyOf = (task: SafetyTask): string => String(task[VALUE].PrimaryKey).toUpperCase();
export const elementStatusOf = (task: EntityMap): number =>
  ParseUtils.parseInt(task.ServiceAssignmentElement?.Status);
/** Whether the back office has replaced the task's element. */
const isOfNewVersion = (task: EntityMap | undefined): boolean =>
  ParseUtils.parseInt(task?.ServiceAssignmentElement?.NewVersion) === 1;
/**
 * Whether what was reported for a task no longer counts, since the back office has replaced its element. A value that the device
 * has saved (`own`) with the new version before the technician's eyes is an answer to it. The version is noted, as it was told
 * by an answer that was asked for at `askedAt`.
 */
export function isOutdated(task: SafetyTask, own: EntityMap | undefined, askedAt: number): boolean {
  if (!isOfNewVersion(task)) return false;
  confirmedNotices.hear(String(task.ServiceAssignmentElement?.PrimaryKey), askedAt);
  return !isOfNewVersion(own);
}

function byElement(tasks: readonly SafetyTask[]): TasksByElement {
  const groups: Record<string, SafetyTask[]> = {};
  for (const task of tasks) {
    const key = String(task.ServiceAssignmentElement?.PrimaryKey);
    groups[key] = [...(groups[key] ?? []), task];
  }
  return groups;
}

/** Groups the tasks by element, in their sequence. Those of a new version are among the active ones too. */
export function groupInspectionTasks(tasks: readonly SafetyTask[]): GroupedTasks {
  const sequenceOf = (task: SafetyTask): number => ParseUtils.parseFloat(task[VALUE].SequenceNumber);
  const sorted = tasks.toSorted((one, other) => sequenceOf(one) - sequenceOf(other));
  const isCalledOff = (task: SafetyTask): boolean =>
    elementStatusOf(task) === StatusType.CancelledNotification;
  const active = sorted.filter((task) => !isCalledOff(task));
  return [
    byElement(active),
    byElement(sorted.filter(isCalledOff)),
    byElement(
      active.filter((task) => isOfNewVersion(task) && elementStatusOf(task) !== StatusType.Cancelled),
    ),
  ];
}
