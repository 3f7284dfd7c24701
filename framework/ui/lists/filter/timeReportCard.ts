/*
 * Decides when time reports are shown in short and builds the short card of one row. The total is
 * worked out first, from cells found by their column's name. `cardLines` then asks `textOf` for
 * the text of the columns, and those calls also use up the total and find out whether the report
 * is a draft.
 */
import { ServiceAssignmentReportedTimeAPI } from '../../../api/ServiceAssignmentReportedTimeAPI';
import type { FlatRow } from '../../../common/cache/filterRows';
import {
  isByHours,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ScreenTypes,
  ServiceAssignmentReportedTimeStatus,
} from '../../../common/constants';
import { lengthOfTime } from '../../../common/dates/lengthOfTime';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { FilterColumn, FilterLayoutResponse } from '../../../common/records/lists';
import { CurrentScreenLocalStorage } from '../../../common/storage/CurrentScreenLocalStorage';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { FilterListStore } from '../../../stores/FilterListStore';
import { cardFrom, cardLines, cellText, flatCells, lineOf } from '../cards/cardOf';
import { isTimeReportList } from '../cards/timeReportTotals';
import type { Card, CardTexts } from '../rowTypes';

const REPORT = 'ServiceAssignmentReportedTime.';

/** Whether the screen is the time log of a tablet, whose narrow list shows its reports in short. */
export const showsShortTimeReports = (): boolean =>
  (IsFeatureEnabled('TimeLogSummaryScreen') || IsFeatureEnabled('CacheAndDraftsInTimeLogSummaryScreen')) &&
  CurrentScreenLocalStorage.getCurrentScreen() === ScreenTypes.GENERIC_FILTER_TABLET_SCREEN &&
  isTimeReportList(FilterListStore.getLayout(CurrentScreenLocalStorage.getCurrentScreenId() ?? ''));

/** The short card of a time report: one total for its hours, no times where none were taken, a mark for a draft. */
export function timeReportCard(
  { ColumnList }: FilterLayoutResponse,
  row: FlatRow,
  texts: CardTexts,
): Card & { readonly isDraft: boolean } {
  const columnOf = (name: string) => ColumnList.find(({ ColumnName }) => ColumnName === REPORT + name);
  // The layout ties a name to a place: a column with `ColumnOrder` 3 has its value in the row's
  // `ColumnOrder3`.
  const read = (name: string) =>
    row[`ColumnOrder${columnOf(name)?.ColumnOrder ?? 0}`] as string | number | undefined;
  const lineType = ParseUtils.parseInt(read('TimeReportLineType'));
  // Every line type but labour by hours reads the travel hours, those with start and stop times
  // included.
  const hours = read(lineType === LineTypes.LaborByHours ? 'LaborRunTimeHrs' : 'TravelTimeHrs');
  const { getTotalTimeInMins } = ServiceAssignmentReportedTimeAPI;
  const minutes = getTotalTimeInMins(lineType, hours, read('ActualStartDATE'), read('ActualFinishDATE'));

  // Zero, a negative number and NaN all fail the comparison and leave the total blank.
  let total = minutes > 0 ? lengthOfTime(minutes) : '';
  let isDraft = false;
  function textOf(column: FilterColumn): string {
    const usual = (): string => cellText(column, flatCells(row)(column), texts);
    // For a column that is not on the card the value is `false`, which matches no case. A hidden
    // hours column thus cannot use up the total, nor a hidden status mark a draft.
    switch (lineOf(column) > 0 && column.ColumnName) {
      case `${REPORT}ActualStartDATE`:
      case `${REPORT}ActualFinishDATE`:
        return isByHours(lineType) ? '' : usual();
      case `${REPORT}LaborRunTimeHrs`:
      case `${REPORT}TravelTimeHrs`: {
        // Labour and travel hours share one total: the first of the two columns on the card takes
        // it, and the other gets an empty text.
        const once = total;
        total = '';
        return once;
      }
      case `${REPORT}Status`:
        // Compares the raw cell, since the usual text is made for display. A draft shows no status
        // text, only the mark.
        isDraft = Number.parseInt(String(read('Status')), 10) === ServiceAssignmentReportedTimeStatus.Draft;
        return isDraft ? '' : usual();
      default:
        return usual();
    }
  }
  // Must run before `isDraft` is returned, because `textOf` sets it during this call.
  const card = cardFrom(row.PrimaryKey, cardLines(ColumnList, textOf));
  return { ...card, isDraft };
}
