import { getString } from '../../common/facts/texts';
import { environment } from '../../core/environment';
import { isCoreServer } from '../../core/net/serverAddress';
import type { Leaving } from '../../core/queue/hooks';
import { NOT_FOUND } from '../../core/queue/request';
import { keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { EntityService } from '../EntityService';
import { isWithoutWord, refusalStatus } from '../executor/errorText';
import { toDocumentServer } from '../kabro/leaving';
import { fitToLine } from './fitToLine';
import { reportAsItLeaves } from './reportAsItLeaves';

type Fields = Readonly<Record<string, unknown>>;

/** How long a write waits for a server that is there, and fails when it is asked for the record. It then leaves as it is. */
const PATIENCE_MS = 86_400_000;

/** Gives the row with all else as the server has it now; undefined for one that the server lacks. */
async function withOfficesWord(row: Fields, table: string): Promise<Fields | undefined> {
  try {
    const present = await EntityService.get(table, String(row.PrimaryKey), false, 'WAIT_FOR_NETWORK');
    return present && { ...present, ...row };
  } catch (error) {
    if (refusalStatus(error) === NOT_FOUND) return undefined;
    throw error;
  }
}

/**
 * Gives a write whose rows hold only what was changed with whole ones. Its first row is the record that the write is about:
 * without that it is refused, as any change of a deleted record is. Another one is new, or says nothing and stays out.
 */
async function withWholeRows(event: StoredEvent): Promise<NonNullable<Leaving>> {
  const { ajaxOptions, postData } = event;
  const { whole = {} } = ajaxOptions.zelk ?? {};
  const rows = rowsIn(event) as readonly Fields[];
  const tables = rows.map((row) => whole[keyOf(row) ?? '']);
  if (!tables.some(Boolean)) return ajaxOptions;
  const present = await Promise.all(
    rows.map(async (row, index) => (tables[index] ? withOfficesWord(row, tables[index]) : row)),
  );
  if (!present[0])
    return { refusal: getString('MessageBox_RecordDeleted', 'The office has deleted this record.') };
  if (!Array.isArray(postData)) return { ...ajaxOptions, data: present[0] };
  const data = postData.flatMap((item, index) => {
    const Value = present[index] ?? item.Value;
    return present[index] || Object.keys(Value).length > 1 ? [{ ...item, Value }] : [];
  });
  return { ...ajaxOptions, data };
}

/** Gives null when the server does not say what stands there. One that refuses the question judges the write as it is. */
async function toCoreServer(event: StoredEvent): Promise<Leaving> {
  try {
    const whole = await withWholeRows(event);
    return 'refusal' in whole ? whole : await reportAsItLeaves(whole, event);
  } catch (error) {
    const isNew = environment.now() - Date.parse(event.createDate) < PATIENCE_MS;
    const mayFollow = refusalStatus(error) === undefined || (isNew && isWithoutWord(error));
    return mayFollow ? null : event.ajaxOptions;
  }
}

/** Gives a queued request as it has to leave now; null while it has to wait. */
export const asItLeaves = async (event: StoredEvent): Promise<Leaving> =>
  isCoreServer(event.ajaxOptions.endpointUrl)
    ? fitToLine(await toCoreServer(event))
    : toDocumentServer(event);
