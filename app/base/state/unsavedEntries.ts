import { InspectionTaskActionCreator } from 'tavrin-common/actions/InspectionTaskActionCreator';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { EditableFilterStore, isTypedInto } from 'tavrin-common/stores/EditableFilterStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';

/** Whether fields or inspection tasks of the open record have values that are not saved. */
export const hasUnsavedValues = (): boolean =>
  DetailStore.isEntitiesChanged() || Object.keys(InspectionTaskStore.getChangedInspectionItems()).length > 0;

/** Whether an edit is open that a save would not leave as it is: in its fields, or in the rows of its list. */
export const hasUnsavedEntries = (): boolean =>
  DetailStore.isEditMode() &&
  (hasUnsavedValues() || Object.values(EditableFilterStore.getEditedItems()).some(isTypedInto));

/** Drops all that is typed into the open record and not saved. */
export function dropEntries(): void {
  if (Object.keys(InspectionTaskStore.getChangedInspectionItems()).length)
    InspectionTaskActionCreator.removeUpdatedInspectionValues();
  EditableFilterStore.clearEditedItems();
  DetailStore.clearDeltaEntityValueMap();
}
