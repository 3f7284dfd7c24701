import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { MultipleSelectionStore } from './MultipleSelectionStore';

export const MultipleSelectionActionCreator = {
  /** Takes the card into the selection, or out of it if it is in. */
  selectAssignment(serviceAssignmentID: string, addressValue?: string, contactNumber?: string): void {
    if (MultipleSelectionStore.containsServiceAssignment(serviceAssignmentID))
      dispatch('REMOVE_SERVICE_ASSIGNMENT', { serviceAssignmentID });
    else dispatch('ADD_SERVICE_ASSIGNMENT', { serviceAssignmentID, addressValue, contactNumber });
  },
  clearSelection: (): void => dispatch('CLEAR_SELECTION'),
};
