// Several people write on a job's service report. What a write of it says of the report's state and of its notes was worked
// out when it was saved, perhaps without a network, and may have passed by the time it leaves.

import { LocalCache } from '../../common/cache/LocalCache';
import { TableIDs } from '../../common/constants';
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

/**
 * Adds notes below others. Those that are there already, with the last of their earlier words that has arrived, get the new
 * ones. Where the others end with what the notes begin with, as after a lost answer, that stands once.
 */
export function addBelow(present: string, notes: string, earlier: readonly string[] = []): string {
  for (const words of earlier.toReversed()) {
    const start = words ? `\n${present}\n`.lastIndexOf(`\n${words}\n`) : -1;
    if (start >= 0) return present.slice(0, start) + notes + present.slice(start + words.length);
  }
  const lines = present ? present.split('\n') : [];
  const own = lines.findIndex((_, index) => `${notes}\n`.startsWith(`${lines.slice(index).join('\n')}\n`));
  return [...lines.slice(0, own < 0 ? undefined : own), notes].join('\n');
}

/**
 * Notes the words with which notes leave for somebody else's notebook, in the job's record, and gives all that have left for it
 * so far. Nobody knows yet which of them arrive.
 */
async function noteWords(jobId: string, own: string): Promise<readonly string[]> {
  const record = await LocalCache.getEntityUpload(jobId);
  const before = (record?.linkEntityParams.wordsThatLeft ?? []) as readonly string[];
  if (before.at(-1) === own) return before;
  const wordsThatLeft = [...before, own];
  if (record) await LocalCache.amendEntityUpload({ entityId: jobId, linkEntityParams: { wordsThatLeft } });
  return wordsThatLeft;
}

/** A job has one notebook. Notes that were begun before it was known here go into it, below what others have written. */
async function inNotebookOfJob(notes: Fields, jobId: string): Promise<Fields> {
  const { ServiceAssignment, ServiceRepairNotebook } = TableIDs;
  const asked = [ServiceAssignment, jobId, ServiceRepairNotebook, undefined, 'WAIT_FOR_NETWORK'] as const;
  const present = await DialogService.getSubTableContent(...asked);
  const { PrimaryKey } = present ?? {};
  if (!PrimaryKey || StringUtils.equalsIgnoreCase(String(PrimaryKey), String(notes.PrimaryKey))) return notes;
  const { TextData, ...others } = notes;
  if (!TextData) return { ...others, PrimaryKey };
  const [before = '', own = ''] = [present?.TextData, TextData].map((data) =>
    base64.read(String(data ?? '')),
  );
  const together = addBelow(before, own, await noteWords(jobId, own));
  return { ...others, PrimaryKey, TextData: base64.encode(together) };
}

const RENEWED: Readonly<Record<string, (row: Fields, jobId: string) => Promise<Fields>>> = {
  [TableIDs.ServiceAssignment]: withoutStepBack,
  [TableIDs.ServiceRepairNotebook]: inNotebookOfJob,
};
const ONE_RECORD = /^\/(ServiceAssignment|ServiceRepairNotebook)\/(Save|Update)(\?|$)/;
const REPORT = '/ServiceAssignment/UpdateMultiple/ServiceErrorReport';

/** Gives a write of a job's report as the report stands at the office. Others are given as they are. */
export async function reportAsItLeaves(
  options: RequestOptions,
  { url, carries }: StoredEvent,
): Promise<RequestOptions> {
  const renew = async (tableId: string, row: Fields) =>
    RENEWED[tableId]?.(row, String(row.ServiceAssignmentID ?? carries[0]?.id)) ?? row;
  const table = ONE_RECORD.exec(url)?.[1] as keyof typeof TableIDs | undefined;
  if (table) return { ...options, data: await renew(TableIDs[table], options.data as Fields) };
  if (url !== REPORT || !Array.isArray(options.data)) return options;
  const renewed = options.data.map(async (item) => ({
    ...item,
    Value: await renew(item.TableID, item.Value),
  }));
  return { ...options, data: await Promise.all(renewed) };
}
