import { assignmentOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { isNumbered } from '../../common/entities/isNumbered';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { isPatient } from '../queuelistener/isPatient';
import { ServiceAssignmentService } from '../ServiceAssignmentService';
import { toPresentServer } from './requests';

/** The attributes by which a document is found among those of its job. */
const NUMBERS = ['WO_Number', 'WO_OpNum'] as const;

interface Upload {
  readonly item?: {
    readonly attrs?: { readonly attr: readonly { readonly name: string; readonly value: unknown }[] };
  };
}

/** The numbers that the office has given a job; undefined while it lacks one. */
async function numbersOf(assignmentId: string): Promise<Readonly<Record<string, unknown>> | undefined> {
  const job = await ServiceAssignmentService.getServiceAssignment(assignmentId);
  const order = job && (await ServiceAssignmentService.getWorkOrder(String(job.ServiceOrderHeadID)));
  const numbers: Record<(typeof NUMBERS)[number], unknown> = {
    WO_Number: order?.OrderNumber,
    WO_OpNum: job?.ServiceAssignmentNumber,
  };
  return Object.values(numbers).every(isNumbered) ? numbers : undefined;
}

/** Files a document under its job's numbers, which new work has not had yet when it was signed. null: it still has none. */
async function numbered(event: StoredEvent): Promise<RequestOptions | null> {
  const { ajaxOptions } = event;
  const { item, ...rest } = (ajaxOptions.data ?? {}) as Upload;
  const attributes = item?.attrs?.attr ?? [];
  const isMissing = attributes.some(
    ({ name, value }) => NUMBERS.some((number) => number === name) && !isNumbered(value),
  );
  const [record] = isMissing ? await unsentRecordsOf(event) : [];
  const assignmentId = record && assignmentOf(record);
  if (!item || !assignmentId) return ajaxOptions;
  const numbers = await numbersOf(assignmentId).catch(() => undefined);
  // After a day it leaves as it is: the office knows its job all the same.
  if (!numbers) return isPatient(event) ? null : ajaxOptions;
  const attr = attributes.map((one) => ({ ...one, value: numbers[one.name] ?? one.value }));
  return { ...ajaxOptions, data: { ...rest, item: { ...item, attrs: { attr } } } };
}

/** Gives a queued request to the document server as it has to leave now; null while it has to wait. */
export async function toDocumentServer(event: StoredEvent): Promise<RequestOptions | null> {
  const options = await numbered(event);
  return options && toPresentServer(options);
}
