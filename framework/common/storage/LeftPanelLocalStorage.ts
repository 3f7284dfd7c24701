import type { EntityRecord } from '../records/uploads';
import { storedJson, storedNumber } from './LocalStore';

const selectMode = storedNumber('KEY_LEFT_PANEL_SELECT_STORAGE', 0);
const serviceAssignmentData = storedJson<EntityRecord | null>('KEY_LEFT_PANEL_SA_DATA_STORAGE', null);

export const LeftPanelLocalStorage = {
  selectMode,
  serviceAssignmentData,
  clearStorage(): void {
    selectMode.clear();
    serviceAssignmentData.clear();
  },
};
