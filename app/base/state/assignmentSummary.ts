import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';

type Cell = string | number | null;
type Named =
  | 'serviceAssignmentID'
  | 'serviceAssignment'
  | 'serviceAssignmentNumber'
  | 'serviceAssignmentElementId'
  | 'workOrderNo'
  | 'workOrderOperationNo'
  | 'customerGuvIdentifier'
  | 'techGuvIdentifiter'
  | 'noOfTransErrors'
  | 'requestStatus'
  | 'updateStatusErrorMessage'
  | 'itemNumber'
  | 'serialNumber'
  | 'service'
  | 'refOrderNumber'
  | 'refOrderLineNumber'
  | 'equipmentOriginIdentity'
  | 'plannedStartDate'
  | 'plannedFinishDate'
  | 'accountID'
  | 'internalOrderNumber'
  | 'orderHeadId'
  | 'acceptedStatusDate';

/** The open assignment's list row: its values as they came, each also as "Table_Column". */
export interface AssignmentSummary extends Record<Named, Cell>, Partial<Record<`${string}_${string}`, Cell>> {
  /** The latest one, also if not yet sent. */
  statusInNumeric: Cell;
}

/** What the left panel has stored; undefined while no assignment is open. */
export const readAssignmentSummary = (): AssignmentSummary | undefined =>
  (LeftPanelLocalStorage.serviceAssignmentData.get() as AssignmentSummary | null) ?? undefined;
