import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ServiceAssignmentReportedTimeStore as ReportedTimeStore } from 'tavrin-common/stores/ServiceAssignmentReportedTimeStore';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { isTimedReport, REPORT } from '../../rules/time/reportedTime';
import { controlsSeveralOperations } from '../../rules/time/severalOperations';

/** Reads the time reports of all the agenda's assignments, which a report by start and stop must not overlap. */
export async function getAllServiceAssignmentReportedTimeEntries(): Promise<void> {
  if (ReportedTimeStore.isFetchingAllServiceAssignmentReportedTimeEntries) return;
  ReportedTimeStore.deleteAllServiceAssignmentReportedTimeEntries();
  const rows = CalendarFilterStore.getFilterListForReportingSetting();
  ReportedTimeStore.setIsFetchingAllServiceAssignmentReportedTimeEntries(Boolean(rows));
  await ServiceAssignmentReportedTimeActionCreator.getServiceAssignmentReportedTimeEntriesAndSave(
    ...(rows ?? []).map(({ PrimaryKey }) => PrimaryKey),
  );
}

const isTimedReportEdited = (): boolean =>
  DetailStore.isEditMode() &&
  DetailStore.getMainTableName() === REPORT &&
  isTimedReport(DetailStore.getCurrentEntities(true));

/**
 * Where several operations are controlled, reads the same anew each time that a report by start and stop begins to be
 * edited, or becomes one. Gives what ends this.
 */
export function readReportsForEdits(): () => void {
  let wasEdited = false;
  return DetailStore.subscribe(() => {
    const isEdited = isTimedReportEdited();
    if (isEdited && !wasEdited && controlsSeveralOperations()) {
      ReportedTimeStore.setIsFetchingAllServiceAssignmentReportedTimeEntries(false);
      void getAllServiceAssignmentReportedTimeEntries();
    }
    wasEdited = isEdited;
  });
}
