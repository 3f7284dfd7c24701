import { assignmentOf } from '../../common/cache/jobOf';
import { queueAndMark } from '../../common/cache/queueAndMark';
import type { RefusedRequest } from '../../common/entities/standing';
import type { EntityRecord, EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { requestsOf } from './correctionRequests';

/** What a save corrects. It stands in the record until the next save, so that the next start can queue it. */
interface WaitingCorrection {
  readonly requestId: string;
  /** `Value` of a `TransactionType`. */
  readonly type: string;
  /** The technician's changes, by "Table.Column". Those that the request can't carry follow it. */
  readonly changes: Readonly<EntityRecord>;
  /** What else was refused of the record and is given up with it. */
  readonly overtaken: readonly RefusedRequest[];
}

export const waitingCorrectionOf = ({ linkEntityParams }: EntityUploadRecord) =>
  linkEntityParams.correction as WaitingCorrection | undefined;

/** Saves a change as the correction of a refused request, and queues it. */
export function queueCorrection(change: EntityUpload, correction: WaitingCorrection): Promise<void> {
  const { entityMap = {}, linkEntityParams } = change;
  const [correct, ...following] = requestsOf(
    correction.type,
    correction.requestId,
    { entityMap },
    correction.changes,
  );
  return queueAndMark(
    { ...change, linkEntityParams: { ...linkEntityParams, correction } },
    async (record, write) => {
      for (const { id = '', type = '' } of correction.overtaken)
        await ViewTransactionService.deleteFailedTransaction(id, type, assignmentOf(record));
      return correct(record, write);
    },
    ...following,
  );
}
