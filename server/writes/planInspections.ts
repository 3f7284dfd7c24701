/*
 * Copies the check lists set up for a work centre into one assignment, as elements of type 5 with
 * one empty result row per task. The assignment's first element serves as the pattern for each new
 * one, so work without elements gets nothing.
 */
import type { Store } from '../store/Store';
import type { StoredRecord } from '../store/Table';

const INSPECTION = 5;
const newKey = (): string => crypto.randomUUID().toUpperCase();

/**
 * Gives work that somebody has asked for the check lists of its work centre, such as the safety check. Work that a technician
 * plans himself brings them along.
 */
export function planInspections(
  { PrimaryKey: ServiceAssignmentID, ServiceCenterID }: StoredRecord,
  store: Store,
): void {
  const elements = store.table('ServiceAssignmentElement');
  const ofWork = elements.where({ ServiceAssignmentID });
  const [main] = ofWork;
  // An inspection already there ends the call, so a second call after one was added doubles
  // nothing. `Number` lets a stored "5" count as 5.
  if (!main || ofWork.some(({ ElementType }) => Number(ElementType) === INSPECTION)) return;
  const inCentre = store.table('ServiceCenterOpElement').where({ ServiceCenterID, ElementType: INSPECTION });
  for (const { ElementNumber, InspectionIdentity } of inCentre) {
    const [checkList] = store.table('ServiceCheckList').where({ InspectionIdentity });
    const tasks = store.table('ServiceCheckListTask').where({ ServiceCheckListID: checkList?.PrimaryKey });
    // The later spread must follow `main`, or the copy would keep the key and type of its pattern.
    const { PrimaryKey: ServiceAssignmentElementID } = elements.save({
      ...main,
      ...{ PrimaryKey: newKey(), ElementType: INSPECTION, ElementNumber, InspectionIdentity },
      Description: tasks[0]?.Description,
    });
    for (const task of tasks)
      store.table('ServiceAssignmentElementValue').save({
        PrimaryKey: newKey(),
        ServiceAssignmentElementID,
        ServiceCheckListTaskID: task.PrimaryKey,
        SequenceNumber: task.LineNumber,
        ResultIdentity: task.ResultIdentity,
        UnitCODE: task.ResultUnitCODE,
        ReportedValue: '',
      });
  }
}
