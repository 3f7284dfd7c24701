import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { type KnownJob, whoseJob } from 'tavrin-common/services/assignments/whoseJob';
import type { AgendaLoad } from './AgendaLoad';

/**
 * Gives the office's status of an element by its record, behind which the list may lag; 0 as long as the server doesn't say
 * it. Where it refuses to, or the job is not the technician's, the list's status counts.
 */
export async function statusOnRecord(load: AgendaLoad, job: KnownJob, ofList: number): Promise<number> {
  const whose = await whoseJob(job, load.listed);
  if (whose.is === 'NOT_KNOWN') return 0;
  return (whose.is === 'HIS' && ParseUtils.parseInt(whose.status)) || ofList;
}
