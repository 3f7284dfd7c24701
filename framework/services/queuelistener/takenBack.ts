import { unsentRecordsOf } from '../../common/cache/overtaking';
import { asksForApproval } from '../../common/constants';
import { isRecord } from '../../core/isRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';

/**
 * Gives a write of hours as one that hands nothing in, once the technician has taken that back. The save that said so may
 * leave too late: the office would have them by then.
 */
export async function withoutTakenBack(options: RequestOptions, event: StoredEvent): Promise<RequestOptions> {
  const { data } = options;
  if (!isRecord(data) || Number(data.ForApproval) !== 1) return options;
  const [own] = await unsentRecordsOf(event);
  const report = own?.entityMap.ServiceAssignmentReportedTime;
  return !report || asksForApproval(report) ? options : { ...options, data: { ...data, ForApproval: 0 } };
}
