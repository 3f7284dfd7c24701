import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { toWallTime } from 'tavrin-common/common/dates/displayZone';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { AgendaRow, GroupByColumn } from './AgendaList';

export const PLANNED_START = 'ServiceAssignment.AssignmentPlannedStartDATE';
/** Columns in which each job has a value of its own: nothing to group by. */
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

/** Gives the day of a UTC text in the display zone as "YYYY-MM-DD", or '' for what is no date. */
export function dayOf(value: unknown): string {
  const instant = DateUtils.utcDateTimeToEpochTime(String(value));
  return Number.isNaN(instant) ? '' : new Date(toWallTime(instant)).toISOString().slice(0, 10);
}

/** Midnights on the device's own clocks, as its date pickers know them, of the days on which work is planned to start. */
export function daysWithWork(
  layout: FilterLayoutResponse | null | undefined,
  rows: readonly AgendaRow[] | null | undefined,
): Date[] {
  const days = (rows ?? []).map((row) => dayOf(getValueFromFilterRow(layout, row, PLANNED_START)));
  return [...new Set(days)].filter(Boolean).map((day) => new Date(`${day}T00:00`));
}
