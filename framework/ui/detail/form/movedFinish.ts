import { finishFrom } from '../../../common/dates/finishFrom';
import { columnValue } from '../../../common/entities/entityMaps';
import type { EntityMap } from '../../../common/records/uploads';
import { DetailStore } from '../../../stores/DetailStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/** The finish that goes with a start. A form may have no field for it. */
const FINISH_OF: Readonly<Record<string, string>> = {
  'ServiceAssignment.AssignmentPlannedStartDATE': 'ServiceAssignment.AssignmentPlannedFinishDATE',
  'ServiceAssignment.RequestedStartDATE': 'ServiceAssignment.RequestedFinishDATE',
};

/** Gives the finish of work whose start is entered, if that moves it. */
export function movedFinish(start: string, value: unknown, current: EntityMap): ColumnUpdate[] {
  const finish = FINISH_OF[start];
  const time = Number(value);
  if (!finish || !time || !columnValue(current, finish)) return [];
  const timeIn = (column: string): number | undefined =>
    Number(columnValue(DetailStore.getEntities(), column)) || undefined;
  const planned = { start: timeIn(start), finish: timeIn(finish) };
  return [{ ColumnName: finish, Value: finishFrom(time, planned, Number(DetailStore.getEntry(finish))) }];
}
