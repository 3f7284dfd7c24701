import { requestWord } from 'tavrin-common/api/transactions/requestWord';
import { StatusType, TransactionType } from 'tavrin-common/common/constants';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { NO_STATUS, statusActionText, statusNameOf } from '../status/statusNames';

/** Deferred work has a kind of its own while it waits. At the office that is only its new time, which names no status. */
const STATUS_CHANGES: readonly string[] = [
  TransactionType.ChangeStatus.Name,
  TransactionType.RescheduleOperation.Name,
];
/** What the technician has done: a change of status by the words of its button, where the row knows which it was. */
export function requestText({ Request, ElementStatus }: TransactionRow): string {
  const status = STATUS_CHANGES.includes(Request) ? statusNameOf(ElementStatus) : NO_STATUS;
  // The app sends this one by itself for each new job.
  if (status !== NO_STATUS && ParseUtils.parseInt(ElementStatus) === StatusType.Assigned)
    return requestWord('Job received');
  return status === NO_STATUS ? requestWord(Request) : statusActionText(status);
}
