import { carryThrough } from './carryThrough';
import { closeAssignment } from './changeStatus';
import type { StatusChoice } from './gates/StatusChoice';
import { passGates } from './gates/StatusGates';
import { statusRequest } from './statusRecords';

export { keepChange } from 'tavrin-common/api/time/keepReport';
export { stopOtherOperations } from './gates/parallelOperations';

/** Takes a chosen status through the gates and makes the change. Gives the choice as it was made, or nothing. */
export async function followChoice(chosen: StatusChoice): Promise<StatusChoice | undefined> {
  const choice = await passGates(chosen);
  if (!choice) return undefined;
  if (choice.newStatus === 'OperationClosed') {
    closeAssignment(choice.assignment.id);
    return choice;
  }
  const end = await carryThrough(statusRequest(choice), choice.isChecked);
  return end === 'done' ? choice : undefined;
}
