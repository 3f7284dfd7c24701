import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { AgendaRow, GroupByColumn } from './AgendaList';

const PLANNED_START = 'ServiceAssignment.AssignmentPlannedStartDATE';
/** Each job has its own: nothing to group by. */
const NUMBERS = [
  'ServiceAssignment.ServiceAssignmentNumber',
  'ServiceAssignment.InternalAssignmentNumber',
  'ServiceAssignmentElement.ElementNumber',
];

/** What the cards show, in their order; the planned start comes first. */
export function groupByChoices({ ColumnList }: Pick<FilterLayoutResponse, 'ColumnList'>): GroupByColumn[] {
  const shown = ColumnList.filter(
    ({ CardViewIndex, ColumnName }) => CardViewIndex > -1 && !NUMBERS.includes(ColumnName),
  );
  const place = ({ ColumnName, CardViewIndex }: GroupByColumn): number =>
    ColumnName === PLANNED_START ? -1 : CardViewIndex;
  return shown
    .map(({ CardViewIndex, Caption, ColumnName }) => ({ CardViewIndex, Description: Caption, ColumnName }))
    .sort((one, other) => place(one) - place(other));
}

/** Midnights on the device's own clocks, as its date pickers know them, of the days on which work is planned to start. */
export function daysWithWork(
  layout: FilterLayoutResponse | null | undefined,
  rows: readonly AgendaRow[] | null | undefined,
): Date[] {
  const days = (rows ?? []).flatMap((row) => {
    const planned = getValueFromFilterRow(layout, row, PLANNED_START);
    const start = planned ? DateUtils.utcDateTimeToEpochTime(String(planned)) : Number.NaN;
    return Number.isNaN(start)
      ? []
      : new Date(start + DateUtils.getOffsetInEpochTime(false, start)).setHours(0, 0, 0, 0);
  });
  return [...new Set(days)].map((day) => new Date(day));
}
