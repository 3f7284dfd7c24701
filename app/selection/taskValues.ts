// Which task of which assignment gets which of the values that were entered in the first assignment's list.
import { changeOfTask, type EnteredValue } from 'tavrin-common/api/safety/taskChange';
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
  /** The keys of the safety check's tasks, which are reported before the work. */
  readonly ofSafety: ReadonlySet<string>;
}

const recordsOf = ({ layout }: TaskList, row: FilterRow): EntityMap =>
  recordsOfRow(withEpochTimes(row, layout), layout);

/** The change takes along what its row shows, so that it can be read without the list. */
const changeOfRow = (list: TaskList, row: FilterRow | undefined, value: EnteredValue): EntityUpload =>
  changeOfTask(mergeEntityMaps(row ? recordsOf(list, row) : {}, { [VALUE]: { ...value } }), {
    assignmentId: String(list.assignment.ServiceAssignmentID),
    filterGroupId: list.filterGroupId,
  });

/** The value for the same task of another list, which stays in its own element and sequence. */
function copyTo(list: TaskList, row: FilterRow, entered: EnteredValue): EntityUpload {
  const { [VALUE]: own, ServiceAssignmentElement: element } = recordsOf(list, row);
  return changeOfRow(list, row, {
    ...entered,
    PrimaryKey: row.PrimaryKey,
    ServiceAssignmentElementID:
      own?.ServiceAssignmentElementID ?? element?.PrimaryKey ?? list.assignment.ServiceAssignmentElementID,
    SequenceNumber: own?.SequenceNumber ?? entered.SequenceNumber,
  });
}

/**
 * The rows of a list by what they ask for: check list, task and result. Assignments have the same check lists, but not in
 * the same order. A question that is asked several times is numbered.
 */
function byQuestion(list: TaskList): Map<string, FilterRow> {
  const rows = new Map<string, FilterRow>();
  for (const row of list.rows) {
    const {
      ServiceAssignmentElement: element,
      ServiceCheckListTask: task,
      [VALUE]: value,
    } = recordsOf(list, row);
    const question = [element?.InspectionIdentity, task?.Description, value?.ResultIdentity];
    let number = 0;
    while (rows.has(JSON.stringify([...question, number]))) number++;
    rows.set(JSON.stringify([...question, number]), row);
  }
  return rows;
}

/**
 * Gives the changes of the first list, then those of each further one in the order of the first one's rows. Two kinds of
 * assignments get no values: `unlike` ones, in whose lists a question is missing, and `reported` ones, which have a result
 * that is neither the form's own nor the safety check's.
 */
export function changesOfLists(
  values: readonly EnteredValue[],
  first: TaskList,
  further: readonly TaskList[],
  isOwn: (valueId: string) => boolean,
): Record<'unlike' | 'reported', ServiceAssignmentDetail[]> & { changes: EntityUpload[] } {
  const isFor = (row: FilterRow, { PrimaryKey }: EnteredValue): boolean =>
    StringUtils.equalsIgnoreCase(row.PrimaryKey, PrimaryKey);
  const answers = [...byQuestion(first)].flatMap(([question, row]) => {
    const value = values.find((one) => isFor(row, one));
    return value ? { question, value } : [];
  });
  if (further.length && answers.length < values.length)
    throw new Error('A task that was reported is no longer in its list');

  const isReported = (list: TaskList): boolean =>
    list.rows.some(
      (row) =>
        recordsOf(list, row)[VALUE]?.ReportedValue &&
        !isOwn(row.PrimaryKey) &&
        !list.ofSafety.has(row.PrimaryKey.toUpperCase()),
    );
  const reported = [first, ...further].filter(isReported);
  const ofFirst = values.map((value) => {
    const row = first.rows.find((one) => isFor(one, value));
    return changeOfRow(first, row, value);
  });
  const changes = reported.includes(first) ? [] : ofFirst;
  const unlike: ServiceAssignmentDetail[] = [];
  /** A safety check that was made stays as it is. */
  const isMade = (list: TaskList, row: FilterRow): boolean =>
    list.ofSafety.has(row.PrimaryKey.toUpperCase()) && Boolean(recordsOf(list, row)[VALUE]?.ReportedValue);
  for (const list of further.filter((each) => !reported.includes(each))) {
    const rows = byQuestion(list);
    const copies = answers.flatMap(({ question, value }) => {
      const row = rows.get(question);
      return row && !isMade(list, row) ? copyTo(list, row, value) : [];
    });
    if (!answers.every(({ question }) => rows.has(question))) unlike.push(list.assignment);
    else changes.push(...copies);
  }
  return { changes, unlike, reported: reported.map(({ assignment }) => assignment) };
}
