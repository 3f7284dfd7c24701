import { DialogGroupIDs, TableIDs } from '../constants';
import { appDoes } from '../facts/application';
import { IsFeatureEnabled } from '../facts/features';
import type { DialogDefinition, DialogGroup, DialogTriggeredMap } from '../records/dialogs';
import { ServiceAssignmentLocalStorage } from '../storage/ServiceAssignmentLocalStorage';

/** The tabs of a form, in its order; the stored tab index counts these. */
export function visibleGroups(
  dialog: DialogDefinition | null | undefined,
  map: DialogTriggeredMap | null | undefined,
): DialogGroup[] {
  const hidden = new Set(map?.group.filter(({ visible }) => !visible).map(({ id }) => id));
  return (dialog?.groups.group ?? []).filter((group) => {
    const id = group['@attributes'].id.toUpperCase();
    return !group.hidden && !hidden.has(id) && !isApart(id, dialog);
  });
}

/** The sections of a tab that no trigger hides. */
export function visibleSections(
  group: DialogGroup | undefined,
  map: DialogTriggeredMap | null | undefined,
): DialogGroup['section'] {
  const hidden = new Set(map?.section.filter(({ visible }) => !visible).map(({ id }) => id));
  return (group?.section ?? []).filter((section) => !hidden.has(section['@attributes'].id.toUpperCase()));
}

/** Safety checks with remarks have a screen of their own, and their tasks a form that shows nothing else. */
function isApart(groupId: string, dialog: DialogDefinition | null | undefined): boolean {
  if (!appDoes('hasSafetyCheckApart') || !IsFeatureEnabled('AllowRemarksAgainstSafetyCheckTasks'))
    return false;
  const tableId = dialog?.maintables.table['@attributes'].tableid.toUpperCase();
  if (tableId === TableIDs.ServiceAssignmentElementValue) return groupId !== DialogGroupIDs.INSPECTION_TASKS;
  const safetyCheck = ServiceAssignmentLocalStorage.safetyInspectionGroup.get();
  return tableId === TableIDs.ServiceAssignment && groupId === safetyCheck?.DialogGroupID.toUpperCase();
}
