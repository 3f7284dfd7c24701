import { ServiceAssignmentLocalStorage as Kept } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { Dispatcher } from '../../base/dispatch/Dispatcher';

/** What stands on the tab where each kind of report is entered or corrected: columns, or the id of a list. */
const TABS = {
  report: () => ['ServiceRepairNotebook.TextData', 'ServiceAssignment.ServiceActionCODE'],
  time: () => [Kept.timeReportFilterGroupId.get()],
  costs: () => [Kept.miscCostFilterGroupId.get()],
  material: () => [Kept.materialFilterGroupId.get()],
  meters: () => [Kept.meterLayout.get()?.FilterGroupID],
  inspection: () => [Kept.inspectionTaskLayout.get()?.FilterGroupID],
  /** The buttons of these two stand in the job's panel. */
  safetyCheck: () => [],
  status: () => [],
} as const satisfies Record<string, () => readonly (string | null | undefined)[]>;
export type JobTab = keyof typeof TABS;

/** Leads to that tab of a job. */
export const showInJob = (tab: JobTab, assignmentId: string, parentQueueId?: string): void =>
  Dispatcher.dispatch('SHOW_IN_JOB', {
    assignmentId,
    parentQueueId,
    fields: TABS[tab]().filter((field) => field != null),
  });
