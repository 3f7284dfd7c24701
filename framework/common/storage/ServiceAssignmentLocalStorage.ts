/*
 * Gathers the stored entries that concern service assignments: lists of ids, the current id,
 * layouts, filter group ids and the safety inspection group. Their keys are fixed, so a layout or
 * group id is not kept per assignment, and a new value replaces the last. Each entry is read, set
 * and cleared on its own.
 */
import type { FilterLayoutResponse } from '../records/lists';
import { storedIdList, storedJson, storedText } from './LocalStore';

export interface SafetyInspectionGroup {
  readonly DialogGroupID: string;
  readonly FieldAttributes: unknown;
  readonly FilterGroupID: string;
}

/**
 * With null as the absent value, any JSON object or list is accepted; its fields are not checked.
 */
const layout = (key: string) => storedJson<FilterLayoutResponse | null>(key, null);

export const ServiceAssignmentLocalStorage = {
  assignmentIds: storedIdList('KEY_ASSIGNMENT_IDS_STORAGE'),
  completedAssignmentIds: storedIdList('KEY_COMPLETED_ASSIGNMENT_IDS_STORAGE'),
  currentAssignmentId: storedText('KEY_CURRENT_SELECTED_ASSIGNMENT_ID_STORAGE'),

  inspectionTaskLayout: layout('KEY_INSPECTION_TASK_FILTER_LAYOUT_STORAGE'),
  meterLayout: layout('KEY_METER_FILTER_LAYOUT_STORAGE'),
  materialLayout: layout('KEY_MATERIAL_FILTER_LAYOUT_STORAGE'),
  miscCostLayout: layout('KEY_MISC_COST_FILTER_LAYOUT_STORAGE'),

  materialFilterGroupId: storedText('KEY_MATERIAL_FILTER_GROUP_ID_STORAGE'),
  miscCostFilterGroupId: storedText('KEY_MISC_COST_FILTER_GROUP_ID_STORAGE'),
  timeReportFilterGroupId: storedText('KEY_TIME_REPORT_FILTER_GROUP_ID_STORAGE'),

  safetyInspectionGroup: storedJson<SafetyInspectionGroup | null>(
    'KEY_SAFETY_INSPECTION_TASK_FILTER_GROUP_STORAGE',
    null,
  ),
};
