import { changeRecords } from '../../common/cache/changeRecords';
import { inTurn } from '../../common/cache/inTurn';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { getString } from '../../common/facts/texts';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { messageOf } from '../../core/messageOf';
import { isCoreServer } from '../../core/net/serverAddress';
import type { Leaving } from '../../core/queue/hooks';
import { keyOf } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { isOfReplacedWork } from '../CancelTransactionService';
import { isWithoutWord, refusalStatus } from '../executor/errorText';
import { toDocumentServer } from '../kabro/leaving';
import { prepareCancellation } from './cancellations';
import {
  type Departure,
  isCorrection,
  lookAt,
  type Rule,
  requestOf,
  saysNothing,
  type Verdict,
} from './departure';
import { noStepBack, notBookedTwice } from './fitToLine';
import { isPatient } from './isPatient';
import { notesAsTheyStand } from './notesAsTheyLeave';
import { finalAtOffice, handedInNoMore } from './ofFinal';
import { isResending, resendingAsItLeaves } from './resending';

/** The office has deleted a record that its address wants whole: one beside the first may be missing if it says nothing. */
const notDeleted: Rule = ({ rows }) => {
  const left = rows.filter(({ isWhole, present }) => !isWhole || present);
  if (left.length === rows.length) return {};
  if (left[0] !== rows[0] && rows.every(saysNothing)) return { ends: 'NEEDLESS' };
  if (left[0] === rows[0] && rows.every((row) => left.includes(row) || saysNothing(row)))
    return { rows: left };
  return {
    ends: { refusal: getString('MessageBox_RecordDeleted', 'The office has deleted this record.') },
  };
};

/** What the office's rows make of a request, in this order. */
const RULES: readonly Rule[] = [
  finalAtOffice, // first: nothing else counts then
  notesAsTheyStand,
  handedInNoMore,
  notDeleted, // after the notes have found their notebook
  noStepBack,
  notBookedTwice, // last: what is left of a quantity may end the request
];

function judged(departure: Departure): NonNullable<Verdict['ends']> | RequestOptions {
  let { rows } = departure;
  for (const rule of RULES) {
    const verdict = rule({ ...departure, rows });
    if (verdict.ends) return verdict.ends;
    rows = verdict.rows ?? rows;
  }
  // A correction leaves all the same: it settles the refused request.
  const isEmptied = rows.every(saysNothing) && !departure.rows.every(saysNothing);
  return isEmptied && !isCorrection(departure.request) ? 'NEEDLESS' : requestOf({ ...departure, rows });
}

/** Shows a record again that the technician has deleted and the office keeps, and tells him. */
async function keepRecord({ event, rows: [row] }: Departure): Promise<void> {
  dispatch('DELETION_DROPPED');
  const entityId = keyOf(row?.change) ?? '';
  const keep = (_: unknown, stored?: EntityUploadRecord) => stored && { ...stored, isRemoved: false };
  await inTurn([entityId], () => changeRecords(event.owner, [{ entityId }], keep));
}

/**
 * Gives null when the server does not say what stands there. One that refuses the question judges the write as it is, but
 * gets none in part that it wants whole: taken at its word, that would empty the rest.
 */
async function toCoreServer(event: StoredEvent): Promise<Leaving> {
  try {
    if (isOfReplacedWork(event) && !(await prepareCancellation(event))) return 'NEEDLESS';
    const request = isResending(event) ? await resendingAsItLeaves(event) : event.ajaxOptions;
    if (request === 'NEEDLESS') return request;
    // The office has nothing of new work yet.
    if (request.urlResource.startsWith('/ServiceAssignment/SaveMultiple')) return request;
    const departure = await lookAt(event, request);
    const leaving = judged(departure);
    if (leaving !== 'NOT_DELETED') return leaving;
    await keepRecord(departure);
    return 'NEEDLESS';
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
