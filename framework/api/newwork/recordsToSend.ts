// The records that a creation sends, as plain functions of the form's records and the base data.

import { StatusType, TableIDs } from '../../common/constants';
import type { EntityListItem, EntityMap, EntityRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { environment } from '../../core/environment';
import type { AllocatedAssignment } from '../../services/ServiceAssignmentService';
import { CRMUserStore } from '../../stores/CRMUserStore';
import { entityListOf, recordsOf } from '../entityLists';
import { LIMIT_COLUMNS, type WorkCenterTask } from '../workCenterData';

const INSPECTION = '5';

/** A new assignment with the element that says who does it. */
export interface Operation {
  readonly assignment: EntityRecord;
  readonly element: EntityRecord;
}
export interface Inspections {
  /** Each inspection element, followed by its values. */
  readonly list: readonly EntityListItem[];
  /** Each value with its element and what its check list says. The latter is shown and never sent. */
  readonly tasks: readonly EntityMap[];
}

export const item = (table: keyof typeof TableIDs, Value: EntityRecord): EntityListItem => ({
  TableID: TableIDs[table],
  Value,
});
export const itemsOf = ({ assignment, element }: Operation): EntityListItem[] => [
  item('ServiceAssignment', assignment),
  item('ServiceAssignmentElement', element),
];

/** Gives the number by which lists decide whose work it is. Only base data know that of a colleague. */
function employeeNumberOf(userId: unknown): EntityRecord {
  const own = UserLocalStorage.crmUser.get();
  const isSelf = StringUtils.equalsIgnoreCase(String(userId), own?.PrimaryKey);
  const user = isSelf ? own : CRMUserStore.getCRMUser(String(userId));
  return user?.EmployeeNumber ? { EmployeeNumber: user.EmployeeNumber } : {};
}

/** Gives the form's assignment and its main element. */
export function operationOf(entities: readonly EntityListItem[]): Operation {
  const [assignment] = recordsOf(entities, 'ServiceAssignment');
  const element = recordsOf(entities, 'ServiceAssignmentElement').find(
    ({ ElementType }) => String(ElementType) !== INSPECTION,
  );
  if (!assignment?.PrimaryKey || !element?.PrimaryKey) throw new Error('Incorrect arguments');
  const { EmployeeNumber: _, ...others } = element; // that of whoever has opened the form
  const link = { ServiceAssignmentID: assignment.PrimaryKey };
  return { assignment, element: { ...others, ...employeeNumberOf(element.CRMUserID), ...link } };
}

export const isOwn = ({ element }: Operation): boolean =>
  StringUtils.equalsIgnoreCase(String(element.CRMUserID), UserLocalStorage.getCrmUserId());

/** The technician's own work is assigned from the start; work for somebody else waits to be handed over. */
export const allocated = (operation: Operation, ElementNumber: number): Operation => ({
  ...operation,
  element: {
    ...operation.element,
    ElementNumber,
    Status: isOwn(operation) ? StatusType.Assigned : StatusType.ToBeReasigned,
  },
});

/** The form's equipment is taken for the item that has failed, until the service report says otherwise. */
export const withFailedItem = ({ assignment, element }: Operation, form: EntityMap): Operation => ({
  element,
  assignment: {
    ...assignment,
    ItemCausingFailureProductNo: form.Product?.ProductNo ?? null,
    ItemCausingFailureSerialNumber: form.ServiceAssignment?.EquipmentSerialNumber ?? null,
    PlannedCompletionTime: assignment.PlannedCompletionTime ?? null,
  },
});

export const firstStatusOf = (
  { assignment, element }: Operation,
  place: Pick<AllocatedAssignment, 'filterGroupId' | 'parentQueueId'>,
): AllocatedAssignment => ({
  ...place,
  assignmentId: String(assignment.PrimaryKey),
  queueId: String(assignment.PrimaryKey),
  elementId: String(element.PrimaryKey),
  elementUserId: element.CRMUserID ? String(element.CRMUserID) : null,
  status: Number(element.Status),
  date: Number(element.StatusChangeDATE) || environment.now(),
});

function taskOf(element: EntityRecord, template: EntityRecord, task: WorkCenterTask): EntityMap {
  return {
    ServiceAssignmentElement: element,
    ServiceAssignmentElementValue: {
      ...template,
      PrimaryKey: UuidGenerator.generateUUID(),
      ServiceAssignmentElementID: element.PrimaryKey,
      ServiceCheckListTaskID: task.ServiceCheckListTask_PrimaryKey,
      SequenceNumber: task.ServiceCheckListTask_LineNumber,
      ResultIdentity: task.ServiceCheckListTask_ResultIdentity,
      UnitCODE: task.ServiceCheckListTask_ResultUnitCODE,
    },
    ServiceCheckList: {
      InspectionSkill: task.Code_Description,
      InspectionSkillCODE: task.ServiceCheckList_InspectionSkillCODE,
    },
    ServiceCheckListResult: {
      PrimaryKey: task.ServiceCheckListResult_PrimaryKey,
      ResultIdentity: task.ServiceCheckListTask_ResultIdentity,
      Description: task.ServiceCheckListResult_Description,
      ResultType: task.ServiceCheckListResult_ResultType,
      NoOfDecimals: task.ServiceCheckListResult_NoOfDecimals,
    },
    ServiceCheckListTask: {
      PrimaryKey: task.ServiceCheckListTask_PrimaryKey,
      Description: task.ServiceCheckListTask_Description,
      UnitCODE: task.ServiceCheckListTask_ResultUnitCODE,
      ...Object.fromEntries(LIMIT_COLUMNS.map((column) => [column, task[column]])),
    },
  };
}

/**
 * Makes one inspection element for each operation and element number of the work centre's tasks, and a value for each task.
 */
export function inspectionsOf(
  operations: readonly Operation[],
  valueTemplate: EntityRecord | undefined,
  tasks: readonly WorkCenterTask[],
): Inspections {
  const numberOf = (task: WorkCenterTask): number => Number(task.ServiceCenterOpElement_ElementNumber);
  const named = tasks.filter((task) => numberOf(task) && task.ServiceCheckList_InspectionIdentity);
  const firsts = named.filter((task) => named.find((one) => numberOf(one) === numberOf(task)) === task);
  const places = operations.flatMap(({ element }) => firsts.map((first) => ({ element, first })));
  const inspections = places.map(({ element, first }) => {
    const inspection = {
      ...element,
      PrimaryKey: UuidGenerator.generateUUID(),
      ElementType: Number(INSPECTION),
      ElementNumber: numberOf(first),
      Description: first.ServiceCheckListTask_Description,
      InspectionIdentity: first.ServiceCheckList_InspectionIdentity,
    };
    const own = tasks.filter((task) => numberOf(task) === numberOf(first));
    return { inspection, own: own.map((task) => taskOf(inspection, valueTemplate ?? {}, task)) };
  });
  return {
    list: inspections.flatMap(({ inspection, own }) => [
      item('ServiceAssignmentElement', inspection),
      ...own.flatMap((task) => entityListOf(task, 'ServiceAssignmentElementValue')),
    ]),
    tasks: inspections.flatMap(({ own }) => own),
  };
}
