import { storedJson, storedNumber } from './LocalStore';

type Id = string | null;
export type Cell = string | number | null;

/** The list row of the assignment that is open: its values as they came, each also as "Table_Column". */
export interface AssignmentSummary extends Partial<Readonly<Record<`${string}_${string}`, Cell>>> {
  readonly serviceAssignmentID?: Id;
  readonly serviceAssignmentElementId?: Id;
  readonly accountID?: Id;
  readonly orderHeadId?: Id;

  /** The order's number, as is `workOrderNo`. */
  readonly serviceAssignment?: Cell;
  readonly workOrderNo?: Cell;
  /** The operation's number, as is `workOrderOperationNo`. */
  readonly serviceAssignmentNumber?: Cell;
  readonly workOrderOperationNo?: Cell;
  readonly internalOrderNumber?: Cell;
  readonly refOrderNumber?: Cell;
  readonly refOrderLineNumber?: Cell;

  /** The status after the latest change, also if that is not sent yet. */
  readonly statusInNumeric?: Cell;
  readonly requestStatus?: Cell;
  readonly noOfTransErrors?: Cell;
  readonly updateStatusErrorMessage?: Cell;
  readonly acceptedStatusDate?: Cell;
  readonly plannedStartDate?: Cell;
  readonly plannedFinishDate?: Cell;

  readonly itemNumber?: Cell;
  readonly serialNumber?: Cell;
  readonly service?: Cell;
  readonly equipmentOriginIdentity?: Cell;

  /** Documents with the signatures. */
  readonly customerGuvIdentifier?: Id;
  readonly techGuvIdentifiter?: Id;
}

const selectMode = storedNumber('KEY_LEFT_PANEL_SELECT_STORAGE', 0);
const serviceAssignmentData = storedJson<AssignmentSummary | null>('KEY_LEFT_PANEL_SA_DATA_STORAGE', null);

export const LeftPanelLocalStorage = {
  /** Which of the panel's cards is chosen. */
  selectMode,
  /** The open assignment's data; null while no assignment is open. */
  serviceAssignmentData,
  clearStorage(): void {
    selectMode.clear();
    serviceAssignmentData.clear();
  },
};
