import {
  type AssignmentSummary,
  LeftPanelLocalStorage,
} from 'tavrin-common/common/storage/LeftPanelLocalStorage';

export type { AssignmentSummary };

/** What the left panel has stored; undefined while no assignment is open. */
export const readAssignmentSummary = (): AssignmentSummary | undefined =>
  LeftPanelLocalStorage.serviceAssignmentData.get() ?? undefined;
