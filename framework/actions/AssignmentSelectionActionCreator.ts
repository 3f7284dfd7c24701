import { dispatch } from '../common/dispatch/CommonDispatcher';

/** Carries the agenda's range of dates, and the wish to download assignments, to the screens that do the work. */
export const AssignmentSelectionActionCreator = {
  onDateRangeChanged: (start: string, end: string): void =>
    dispatch('DATE_RANGE_CHANGED', { dateRange: { start, end } }),
  startDownloading: (assignmentFilterGroupId: string): void =>
    dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS', { assignmentFilterGroupId }),
  downloadingAssignmentsDone: (isComplete: boolean): void =>
    dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete }),
};
