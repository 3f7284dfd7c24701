// Several people write on a job's service report. What a write of it says of the report's state and of its notes was worked
// out when it was saved, perhaps without a network, and may have passed by the time it leaves.

import { LocalCache } from '../../common/cache/LocalCache';
import { TableIDs } from '../../common/constants';
import { earlierNotesOf, joinNotes } from '../../common/entities/earlierNotes';
import { StringUtils } from '../../common/utils/StringUtils';
import { base64 } from '../../core/codec/base64';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { DialogService } from '../DialogService';
import { EntityService } from '../EntityService';

type Fields = Readonly<Record<string, unknown>>;

/** The report does not go back: one that was printed meanwhile is no draft again. */
async function withoutStepBack(job: Fields): Promise<Fields> {
  const { ServiceReportStatus, ...others } = job;
  if (ServiceReportStatus === undefined) return job;
  const present = await EntityService.get(
    'ServiceAssignment',
    String(job.PrimaryKey),
    false,
    'WAIT_FOR_NETWORK',
  );
  return Number(present?.ServiceReportStatus) > Number(ServiceReportStatus) ? others : job;
}

/** A job has one notebook, also for notes that were begun before it was known here. What others have written there stays. */
async function inNotebookOfJob(notes: Fields, jobId: string): Promise<Fields> {
  const { ServiceAssignment, ServiceRepairNotebook } = TableIDs;
  const asked = [ServiceAssignment, jobId, ServiceRepairNotebook, undefined, 'WAIT_FOR_NETWORK'] as const;
  const present = await DialogService.getSubTableContent(...asked);
  const { PrimaryKey } = present;
  const earlier = earlierNotesOf(await LocalCache.getEntityUpload(jobId));
  const isItsOwn = StringUtils.equalsIgnoreCase(String(PrimaryKey), String(notes.PrimaryKey));
  if (!PrimaryKey || (isItsOwn && !earlier)) return notes;
  if (notes.TextData === undefined) return { ...notes, PrimaryKey };
  const texts = [present.TextData, notes.TextData, earlier?.ofOffice, ...(earlier?.own ?? [])];
  const [now = '', wanted = '', ...before] = texts.map((data) => base64.read(String(data ?? '')));
  const joined = joinNotes(now, wanted, before);
  return { ...notes, PrimaryKey, TextData: joined === wanted ? notes.TextData : base64.encode(joined) };
}

const RENEWED: Readonly<Record<string, (row: Fields, jobId: string) => Promise<Fields>>> = {
  [TableIDs.ServiceAssignment]: withoutStepBack,
  [TableIDs.ServiceRepairNotebook]: inNotebookOfJob,
};
const ONE_RECORD = /^\/(ServiceAssignment|ServiceRepairNotebook)\/(Save|Update)(\?|$)/;
const CORRECTED_NOTES = /^\/Transaction\/UpdateServiceRepairNotebook\/Correction(\?|$)/;
const REPORT = '/ServiceAssignment/UpdateMultiple/ServiceErrorReport';

/** Gives a write of a job's report as the report stands at the office. Others are given as they are. */
export async function reportAsItLeaves(
  options: RequestOptions,
  { url, carries }: StoredEvent,
): Promise<RequestOptions> {
  const renew = async (tableId: string, row: Fields) =>
    RENEWED[tableId]?.(row, String(row.ServiceAssignmentID ?? carries[0]?.id)) ?? row;
  const named = CORRECTED_NOTES.test(url) ? 'ServiceRepairNotebook' : ONE_RECORD.exec(url)?.[1];
  const table = named as keyof typeof TableIDs | undefined;
  if (table) return { ...options, data: await renew(TableIDs[table], options.data as Fields) };
  if (url !== REPORT || !Array.isArray(options.data)) return options;
  const renewed = options.data.map(async (item) => ({
    ...item,
    Value: await renew(item.TableID, item.Value),
  }));
  return { ...options, data: await Promise.all(renewed) };
}
