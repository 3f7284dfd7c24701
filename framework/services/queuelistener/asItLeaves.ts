import { getString } from '../../common/facts/texts';
import { messageOf } from '../../core/messageOf';
import { isCoreServer } from '../../core/net/serverAddress';
import type { Leaving } from '../../core/queue/hooks';
import { NOT_FOUND } from '../../core/queue/request';
import { keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { isOfReplacedWork } from '../CancelTransactionService';
import { EntityService } from '../EntityService';
import { isWithoutWord, refusalStatus } from '../executor/errorText';
import { toDocumentServer } from '../kabro/leaving';
import { mustFollowCancellation, prepareCancellation } from './cancellations';
import { fitToLine } from './fitToLine';
import { isPatient } from './isPatient';
import { mustFollow } from './mustFollow';
import { leavingOfFinal } from './ofFinal';
import { reportAsItLeaves } from './reportAsItLeaves';
import { isResending, resendingAsItLeaves } from './resending';
import { withoutTakenBack } from './takenBack';

type Fields = Readonly<Record<string, unknown>>;

/** Whether the row holds nothing that somebody has changed: it names itself, and perhaps its job. */
const saysNothing = (row: Fields): boolean =>
  Object.keys(row).every((column) => ['PrimaryKey', 'ServiceAssignmentID'].includes(column));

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
 * Gives a write whose rows hold only what was changed with whole ones. A change of a deleted record is refused, as everywhere
 * else. The first row is the record that the write is about.
 */
async function withWholeRows(options: RequestOptions, event: StoredEvent): Promise<Leaving> {
  const { whole = {} } = options.zelk ?? {};
  const tables = rowsIn(event).map((row) => whole[keyOf(row) ?? '']);
  if (!tables.some(Boolean)) return options;
  const rows = rowsIn({ ...event, postData: options.data }) as readonly Fields[];
  const present = await Promise.all(
    rows.map(async (row, index) => (tables[index] ? withOfficesWord(row, tables[index]) : row)),
  );
  if (!present[0] && rows.every(saysNothing)) return 'NEEDLESS';
  if (rows.some((row, index) => !present[index] && (index === 0 || !saysNothing(row))))
    return { refusal: getString('MessageBox_RecordDeleted', 'The office has deleted this record.') };
  const data = Array.isArray(options.data)
    ? options.data.flatMap((item, index) => (present[index] ? [{ ...item, Value: present[index] }] : []))
    : present[0];
  return { ...options, data };
}

/**
 * Gives null when the server does not say what stands there. One that refuses the question judges the write as it is, but
 * gets none in part that it wants whole: taken at its word, that would empty the rest.
 */
async function toCoreServer(event: StoredEvent): Promise<Leaving> {
  try {
    if ((await mustFollow(event)) || (await mustFollowCancellation(event))) return null;
    if (isOfReplacedWork(event) && !(await prepareCancellation(event))) return 'NEEDLESS';
    if (isResending(event)) return await fitToLine(await resendingAsItLeaves(event));
    const ofFinal = await leavingOfFinal(event);
    if (ofFinal) return ofFinal;
    const renewed = await withoutTakenBack(await reportAsItLeaves(event.ajaxOptions, event), event);
    return await fitToLine(await withWholeRows(renewed, event));
  } catch (error) {
    const mayFollow = refusalStatus(error) === undefined || (isPatient(event) && isWithoutWord(error));
    if (mayFollow) return null;
    const { whole = {} } = event.ajaxOptions.zelk ?? {};
    return Object.keys(whole).length ? { refusal: messageOf(error) } : event.ajaxOptions;
  }
}

/** Gives a queued request as it has to leave now; null while it has to wait. */
export const asItLeaves = (event: StoredEvent): Promise<Leaving> =>
  isCoreServer(event.ajaxOptions.endpointUrl) ? toCoreServer(event) : toDocumentServer(event);
