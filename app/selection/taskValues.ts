// Which task of which assignment gets which of the values that were entered in the first assignment's list.
import { changeOfTask } from 'tavrin-common/api/safety/taskChange';
import { recordsOfRow, withEpochTimes } from 'tavrin-common/api/safety/taskRows';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { ServiceAssignmentDetail } from './Batch';

export interface TaskList {
  readonly assignment: ServiceAssignmentDetail;
  readonly filterGroupId: string;
  readonly layout: FilterLayoutResponse;
  readonly rows: readonly FilterRow[];
}
/** What was entered for one task, as its value record. */
export interface EnteredValue {
  readonly PrimaryKey: string;
  readonly ReportedValue: unknown;
  readonly ServiceAssignmentElementID: unknown;
  readonly ResultIdentity: unknown;
  readonly SequenceNumber: unknown;
}

const recordsAt = ({ rows, layout }: TaskList, place: number): EntityMap => {
  const row = rows[place];
  return row ? recordsOfRow(withEpochTimes(row, layout), layout) : {};
};

/** The change takes along what its row shows, so that it can be read without the list. */
const changeAt = (list: TaskList, place: number, value: EnteredValue): EntityUpload =>
  changeOfTask(mergeEntityMaps(recordsAt(list, place), { [VALUE]: { ...value } }), {
    assignmentId: String(list.assignment.ServiceAssignmentID),
    filterGroupId: list.filterGroupId,
  });

/** The value for the task at the same place of another list. That task stays in its own element and sequence. */
function copyTo(list: TaskList, place: number, entered: EnteredValue): EntityUpload[] {
  const row = list.rows[place];
  if (!row) return [];
  const { [VALUE]: own, ServiceAssignmentElement: element } = recordsAt(list, place);
  const value = {
    ...entered,
    PrimaryKey: row.PrimaryKey,
    ServiceAssignmentElementID:
      own?.ServiceAssignmentElementID ?? element?.PrimaryKey ?? list.assignment.ServiceAssignmentElementID,
    SequenceNumber: own?.SequenceNumber ?? entered.SequenceNumber,
  };
  return [changeAt(list, place, value)];
}

/** Gives the changes of the first list, then those of each further one in the order of its rows. */
export function changesOfLists(
  values: readonly EnteredValue[],
  first: TaskList,
  further: readonly TaskList[],
): EntityUpload[] {
  const placed = values.map((value) => ({
    value,
    place: first.rows.findIndex(({ PrimaryKey }) =>
      StringUtils.equalsIgnoreCase(PrimaryKey, value.PrimaryKey),
    ),
  }));
  if (further.length && placed.some(({ place }) => place < 0))
    throw new Error('A task that was reported is no longer in its list');
  const inRowOrder = placed.toSorted((one, other) => one.place - other.place);
  return [
    ...placed.map(({ value, place }) => changeAt(first, place, value)),
    ...further.flatMap((list) => inRowOrder.flatMap(({ value, place }) => copyTo(list, place, value))),
  ];
}
