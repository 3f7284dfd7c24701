import { StatusType } from 'tavrin-common/common/constants';
import { StatusFlowLocalStorage } from '../base/state/StatusFlowLocalStorage';

/** Whether a job in this status can be signed: its work is done, or the customer's approval may come next. */
export function isSignable(status: number): boolean {
  const { getStatusNames, retrieveStatusFlowStorage } = StatusFlowLocalStorage;
  const next = retrieveStatusFlowStorage()?.[getStatusNames()[status] ?? ''] ?? [];
  return (
    status === StatusType.WorkCompleted ||
    status === StatusType.ArrivedOnDepot ||
    next.includes('WorkApprovedByCustomer')
  );
}
