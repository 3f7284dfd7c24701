import type { CoreRow } from '../database/rows';
import type { Carried, FileInformation, QmEvent } from '../types';

type Row = CoreRow<'QueueEvent'>;

/** An event and what only the core needs to know of it; `database/queueSchema` explains the fields. */
export interface StoredEvent
  extends QmEvent,
    Pick<Row, 'owner' | 'state' | 'stoppedBy' | 'openPosts' | 'inheritedPosts'> {
  /** Id of the server's transaction; '' until the server has taken the event. */
  transactionId: string;
  /** What is wrong with the stored row. */
  fault?: string;
}

/** Whether the server may have applied the event, or one whose place it has taken. */
export const mayHaveArrived = ({ openPosts, inheritedPosts }: StoredEvent): boolean =>
  openPosts + inheritedPosts > 0;

/** Whether nothing of the event is under way: it rests after a refusal, or no post of it is open. */
export const isRefusedOrUnposted = ({ state, stoppedBy, openPosts }: StoredEvent): boolean =>
  openPosts === 0 || (state === 'STOPPED' && stoppedBy === 'REFUSED');

/** Whether the server has refused the event, and it is not under way again. */
export const isRefused = (event: StoredEvent): boolean =>
  event.stoppedBy === 'REFUSED' && isRefusedOrUnposted(event);

/** Whether a queue that holds these events waits for the technician. */
export const hasStopped = (held: readonly StoredEvent[]): boolean =>
  held.find(({ state }) => state !== 'UNREADABLE')?.state !== 'WAITING';

/** Reads a row. A broken text stays as it is, so that its owner still sees what can be seen; `fault` names it. */
export function eventOf(row: Row): StoredEvent {
  const { eventId, queueId, url } = row;
  let fault: string | undefined;
  const parse = (column: 'postData' | 'ajaxOptions' | 'fileInformation' | 'carries'): unknown => {
    const text = row[column];
    if (text === null) return undefined;
    try {
      return JSON.parse(text);
    } catch {
      fault ??= `Change ${eventId} (${url}) in queue ${queueId} cannot be sent: its stored ${column} is broken`;
      return text;
    }
  };
  const postData = parse('postData');
  const options = parse('ajaxOptions');
  const fileInformation = parse('fileInformation') ?? null;
  const carries = parse('carries');
  return {
    ...row,
    eventId: String(eventId),
    postData,
    ajaxOptions: {
      urlResource: url,
      ...(typeof options === 'object' && options),
      ...(postData === undefined ? {} : { data: postData }),
    },
    fileInformation: fileInformation as FileInformation | null,
    carries: Array.isArray(carries) ? (carries as Carried[]) : [],
    transactionId: row.transactionId ?? '',
    fault,
  };
}
