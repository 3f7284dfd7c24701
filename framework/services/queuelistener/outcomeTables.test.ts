/*
 * Checks pairs of an event and an outcome against the two lookups on an event's address:
 * verdictOf, which says what is written, and addressedBy, which says on which records. Each case
 * joins both results into one line of "id status" pairs. The events carry nothing unless a case
 * says so, which sends addressedBy to its table of addresses instead of the list of carried
 * records.
 */
import { expect, test } from 'vitest';
import { TableIDs } from '../../common/constants';
import type { QmEvent } from '../../core/types';
import { type Answered, addressedBy, verdictOf } from './outcomeTables';

const event = (url: string, more: Partial<QmEvent> = {}): QmEvent => ({
  eventId: '1',
  queueId: 'Q',
  dependedQueueId: '',
  type: 'UPDATE',
  url,
  createDate: '',
  delta: '',
  postData: null,
  ajaxOptions: { urlResource: url },
  fileInformation: null,
  carries: [],
  ...more,
});
/**
 * The type matters as much as the body: with UPDATE both lookups would pass over the rows for new
 * assignments, and the outcome would land on Q.
 */
const twoAssignments: Partial<QmEvent> = {
  type: 'CREATE',
  postData: ['A1', 'A2'].map((PrimaryKey) => ({
    TableID: TableIDs.ServiceAssignment,
    Value: { PrimaryKey },
  })),
};
const [sent, refused, timedOut] = [
  'QM_SYNC_WITH_SUCCESS',
  'QM_SYNC_STOPPED_SINCE_ERROR',
  'QM_SYNC_STOPPED_SINCE_TIMEOUT',
];
/**
 * The two addresses part on a timeout: a new order's assignments get CACHED_SERVICE_REPORT_FAILED,
 * while those of the shorter address go back to CACHED.
 */
const ORDER = '/ServiceAssignment/SaveMultiple/WorkOrder?Overwrite=true';
const OPERATION = '/ServiceAssignment/SaveMultiple?Overwrite=true';

test.each<[QmEvent, Answered, string]>([
  [event('/ServiceLine/Remove?ServiceLineID=a%2Fb'), 'SENT', 'a/b GONE'],
  [event('/ServiceLine/Remove?ServiceLineID=L'), 'REFUSED', `L ${refused}`],
  [event('/Transaction/Cancel?ServiceAssignmentID=A'), 'SENT', 'Q GONE'],
  [event(ORDER, twoAssignments), 'SENT', 'A1 CACHED_SERVICE_REPORT, A2 CACHED_SERVICE_REPORT'],
  [
    event(ORDER, twoAssignments),
    'TIMED_OUT',
    'A1 CACHED_SERVICE_REPORT_FAILED, A2 CACHED_SERVICE_REPORT_FAILED',
  ],
  [event(OPERATION, twoAssignments), 'TIMED_OUT', 'A1 CACHED, A2 CACHED'],
  [event(OPERATION), 'TIMED_OUT', `Q ${timedOut}`],
  [event('/ServiceAssignment/Update'), 'SENT', 'Q CACHED_SERVICE_REPORT'],
  [event('/ServiceAssignment/EmptyTransaction?x=1', { queueId: 'L_IGNORE' }), 'REFUSED', `L ${refused}`],
  [event('/EquipmentMeter/Update/Assignment?x=1', { postData: { PrimaryKey: 'M' } }), 'SENT', `M ${sent}`],
  [event('/Print/WorkOrder?ServiceAssignmentID=Q'), 'SENT', `Q_PrintWorkOrder ${sent}`],
  [event('/PurchaseOrderLine/Update'), 'SENT', `Q ${sent}`],
  [
    event('/PurchaseOrderLine/Update', { carries: [{ id: 'P', revision: 1, isLast: true }] }),
    'SENT',
    `P ${sent}`,
  ],
])('an outcome reaches the records that the event has carried (%#)', (queued, outcome, expected) => {
  const verdict = verdictOf(queued, outcome, '');
  // Wrapping and flattening turns a list of ids, or a single word such as CLOSING, into one flat
  // list.
  const effects = [addressedBy(queued)]
    .flat()
    .map((id) => `${id} ${verdict === 'GONE' ? verdict : verdict.status}`);
  expect(effects.join(', ')).toBe(expected);
});
