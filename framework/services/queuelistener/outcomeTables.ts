import { TableIDs } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem, EntityRecord, EntityUpload } from '../../common/records/uploads';
import type { QmEvent } from '../../core/types';

export type Outcome = 'SENT' | 'REFUSED' | 'TIMED_OUT';

/** What an outcome does to the pending changes. */
export type Effect =
  | { readonly is: 'REMOVE'; readonly entityId: string }
  | { readonly is: 'WRITE'; readonly record: EntityUpload }
  /** The status changes or the closing of an assignment that the event has carried. */
  | { readonly is: 'WRITE_STATUS_CHANGE'; readonly assignmentId: string; readonly elementStatus: unknown }
  | { readonly is: 'WRITE_CLOSING'; readonly assignmentId: string };

type Concerns = (event: QmEvent, outcome: Outcome) => readonly Effect[];
interface Row {
  /** Part of the event's address. */
  readonly on: RegExp;
  readonly only?: Outcome;
  readonly does: Concerns;
}

export const STATUS = {
  SENT: 'QM_SYNC_WITH_SUCCESS',
  REFUSED: 'QM_SYNC_STOPPED_SINCE_ERROR',
  TIMED_OUT: 'QM_SYNC_STOPPED_SINCE_TIMEOUT',
} as const;

const write = (entityId: string, outcome: Outcome, more: Partial<EntityUpload> = {}): Effect => ({
  is: 'WRITE',
  record: { entityId, status: STATUS[outcome], ...more },
});

const valuesOf = (event: QmEvent, tableId: string): readonly EntityRecord[] =>
  (Array.isArray(event.postData) ? (event.postData as readonly EntityListItem[]) : [])
    .filter(({ TableID }) => TableID.toUpperCase() === tableId)
    .map(({ Value }) => Value);
const keyOf = (record: unknown): string => String((Object(record) as EntityRecord).PrimaryKey ?? '');
/** The first parameter's value. */
const idIn = ({ url }: QmEvent): string => decodeURIComponent(/=([^&=]*)/.exec(url)?.[1] ?? '');

const ofQueue: Concerns = ({ queueId }, outcome) => [write(queueId, outcome)];
const ofBody: Concerns = ({ postData }, outcome) => [write(keyOf(postData), outcome)];

/** An assignment that was made on the device may have a report that still waits. */
const ofNewAssignments: Concerns = (event, outcome) => {
  if (event.type !== 'CREATE') return ofQueue(event, outcome);
  const status = outcome === 'SENT' ? 'CACHED_SERVICE_REPORT' : 'CACHED_SERVICE_REPORT_FAILED';
  return valuesOf(event, TableIDs.ServiceAssignment).map((value) => write(keyOf(value), outcome, { status }));
};
const serviceReport = (serviceErrorReportStatus: string): Partial<EntityUpload> => ({
  linkEntityParams: { params: { serviceErrorReportStatus } },
});

/** The first row that fits an event says whom it concerns. */
const ROWS: readonly Row[] = [
  { on: /\/Transaction\/Cancel/, only: 'SENT', does: ({ queueId }) => [{ is: 'REMOVE', entityId: queueId }] },
  { on: /\/Remove\?/, only: 'SENT', does: (event) => [{ is: 'REMOVE', entityId: idIn(event) }] },
  { on: /\/Remove\?/, does: (event, outcome) => [write(idIn(event), outcome)] },

  {
    on: /^\/ServiceAssignment\/Update$/,
    only: 'SENT',
    does: ({ queueId }, outcome) => [
      write(queueId, outcome, { status: 'CACHED_SERVICE_REPORT', ...serviceReport('Completed') }),
    ],
  },
  {
    on: /^\/ServiceAssignment\/Update$/,
    only: 'REFUSED',
    does: ({ queueId }, outcome) => [write(queueId, outcome, serviceReport('Error'))],
  },
  { on: /\/ServiceAssignment\/SaveMultiple\/Work(Order|Request)/, does: ofNewAssignments },
  {
    on: /\/ServiceAssignment\/SaveMultiple\?Overwrite/,
    only: 'TIMED_OUT',
    does: ({ queueId, type }, outcome) => [
      write(queueId, outcome, type === 'CREATE' ? { status: 'CACHED' } : {}),
    ],
  },
  { on: /\/ServiceAssignment\/SaveMultiple\?Overwrite/, does: ofNewAssignments },
  {
    on: /\/ServiceAssignment\/EmptyTransaction/,
    does: ({ queueId }, outcome) => [write(queueId.replace('_IGNORE', ''), outcome)],
  },
  {
    on: /^\/ServiceAssignment\/UpdateMultiple\/Status$/,
    does: (event) =>
      valuesOf(event, TableIDs.ServiceAssignmentElement)
        .slice(0, 1)
        .map(({ Status }) => ({
          is: 'WRITE_STATUS_CHANGE',
          assignmentId: event.queueId,
          elementStatus: Status,
        })),
  },
  {
    on: /\/ServiceAssignment\/Update\/Complete/,
    does: ({ queueId }) => [{ is: 'WRITE_CLOSING', assignmentId: queueId }],
  },

  {
    on: /^\/ServiceLine\/SaveMultiple\?Overwrite=true$/,
    does: (event, outcome) =>
      valuesOf(event, TableIDs.ServiceLine).map((value) => write(keyOf(value), outcome)),
  },
  {
    on: /^\/(ServiceAssignmentReportedTime\/Save|ServiceAssignmentElementValue\/Update)$|\/EquipmentMeter\/Update\/Assignment/,
    does: ofBody,
  },
  {
    on: /\/ServiceMiscCostLine\/Save/,
    does: (event, outcome) => (IsFeatureEnabled('UseTkw402MiForMiscCost') ? ofBody : ofQueue)(event, outcome),
  },
  {
    on: /\/Print\//,
    does: ({ queueId, url }, outcome) => {
      const entityName = `Print${/\/Print\/([^?]*)/.exec(url)?.[1]}`;
      return [write(`${queueId}_${entityName}`, outcome, { entityName })];
    },
  },
  {
    on: /\/ServiceAssignment\/Update\/ServiceErrorReport\//,
    does: ({ queueId }, outcome) => [write(queueId, outcome, { entityName: 'UpdateServiceReportStatus' })],
  },
  { on: /^/, does: ofQueue },
];

export function effectsOf(event: QmEvent, outcome: Outcome): readonly Effect[] {
  const row = ROWS.find(({ on, only }) => on.test(event.url) && (only ?? outcome) === outcome);
  return row?.does(event, outcome) ?? [];
}
