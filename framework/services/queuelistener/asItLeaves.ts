import { environment } from '../../core/environment';
import { isCoreServer } from '../../core/net/serverAddress';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { EntityService } from '../EntityService';
import { isWithoutWord, refusalStatus } from '../executor/errorText';
import { toDocumentServer } from '../kabro/leaving';

type Fields = Readonly<Record<string, unknown>>;

/** How long a write waits for a server that is there, and fails when it is asked for the record. It then leaves as it is. */
const PATIENCE_MS = 86_400_000;

/**
 * Gives a write that has to hold a whole record with what the office has changed in it since it was queued. null: the server
 * does not say. One that refuses the question judges the write as it is.
 */
async function withOfficesWord({ ajaxOptions, createDate }: StoredEvent): Promise<RequestOptions | null> {
  const { data, zelk } = ajaxOptions;
  if (!zelk?.asRead) return ajaxOptions;
  const { table, id, columns } = zelk.asRead;
  let present: Fields | undefined;
  try {
    present = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  } catch (error) {
    const isNew = environment.now() - Date.parse(createDate) < PATIENCE_MS;
    const mayFollow = refusalStatus(error) === undefined || (isNew && isWithoutWord(error));
    return mayFollow ? null : ajaxOptions;
  }
  const news = Object.fromEntries(
    Object.entries(present ?? {}).filter(([column]) => columns.includes(column)),
  );
  const renewed = (row: Fields): Fields => (row.PrimaryKey === id ? { ...row, ...news } : row);
  const body = Array.isArray(data)
    ? data.map((item) => ({ ...item, Value: renewed(item.Value) }))
    : renewed(data as Fields);
  return { ...ajaxOptions, data: body };
}

/** Gives a queued request as it has to leave now; null while it has to wait. */
export const asItLeaves = (event: StoredEvent): Promise<RequestOptions | null> =>
  isCoreServer(event.ajaxOptions.endpointUrl) ? withOfficesWord(event) : toDocumentServer(event);
