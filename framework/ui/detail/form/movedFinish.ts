import { movedPlan, type Plan } from '../../../common/dates/movedPlan';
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
  const planIn = (entities: EntityMap): Plan => ({
    start: Number(columnValue(entities, start)) || undefined,
    finish: Number(columnValue(entities, finish)) || undefined,
  });
  const moved = movedPlan(planIn(current), 'start', time, planIn(DetailStore.getEntities()));
  return [{ ColumnName: finish, Value: moved.finish }];
}
