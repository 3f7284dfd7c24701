import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { MenuItemTypes } from 'tavrin-common/common/constants';
import { ServiceAssignmentLocalStorage as Kept } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { Dispatcher } from '../dispatch/Dispatcher';
import { readAssignmentSummary } from '../state/assignmentSummary';
import { type JobPlace, TO_ADD } from '../state/JobPlaceStore';
import { readDetailPath } from './detailRoute';
import { RouterAPI } from './RouterAPI';

interface Job {
  readonly id: string;
  readonly parentQueueId?: string;
}

/** What stands on the tab where each kind of report is entered or corrected: columns, or the id of a list. */
const TABS = {
  report: () => ['ServiceRepairNotebook.TextData', 'ServiceAssignment.ServiceActionCODE'],
  time: () => [Kept.timeReportFilterGroupId.get()],
  costs: () => [Kept.miscCostFilterGroupId.get()],
  newCost: () => [Kept.miscCostFilterGroupId.get(), TO_ADD],
  material: () => [Kept.materialFilterGroupId.get()],
  newMaterial: () => [Kept.materialFilterGroupId.get(), TO_ADD],
  meters: () => [Kept.meterLayout.get()?.FilterGroupID],
  inspection: () => [Kept.inspectionTaskLayout.get()?.FilterGroupID],
  /** The buttons of these two stand in the job's panel. */
  safetyCheck: () => [],
  status: () => [],
} as const satisfies Record<string, () => readonly (string | null | undefined)[]>;
export type JobTab = keyof typeof TABS;

/** Whether the job, one of its records, or something else is open; undefined while a list shows. */
export function isOpen({ id }: Job): boolean | undefined {
  const route = readDetailPath(RouterAPI.history.location.pathname);
  return (
    route &&
    [route.primaryKey, readAssignmentSummary()?.serviceAssignmentID].some((open) =>
      StringUtils.equalsIgnoreCase(open, id),
    )
  );
}

export const placeOf = ({ id, parentQueueId }: Job, ...tabs: readonly (JobTab | undefined)[]): JobPlace => ({
  assignmentId: id,
  parentQueueId,
  places: tabs.flatMap((tab) => (tab ? [TABS[tab]().filter((field) => field != null)] : [])),
});

/** Leads to the first of these tabs of a job, from any screen, and to each other one once the one before is saved. */
export function showInJob(job: Job, ...tabs: readonly (JobTab | undefined)[]): void {
  Dispatcher.dispatch('SHOW_IN_JOB', placeOf(job, ...tabs));
  // Any other job is opened by the agenda.
  const agenda = isOpen(job) ? undefined : NavigationStore.findEntry(MenuItemTypes.calendarfilter);
  if (agenda && NavigationStore.getSelectedStartMenu()?.type !== MenuItemTypes.calendarfilter)
    NavigationActionCreator.setSelectedMenu(agenda);
}
