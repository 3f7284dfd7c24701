// What an outcome writes, and on which records, by the address of its event.
import type { Verdict } from '../../common/cache/recordLife';
import { TableIDs } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem, EntityRecord } from '../../common/records/uploads';
import type { OutcomeKind, QmEvent } from '../../core/types';

/** The outcomes that the server has had a part in. */
export type Answered = Exclude<OutcomeKind, 'GIVEN_UP'>;

/** The status that each of them usually writes, and the name under which screens hear of it. */
export const STATUS = {
  SENT: 'QM_SYNC_WITH_SUCCESS',
  REFUSED: 'QM_SYNC_STOPPED_SINCE_ERROR',
  TIMED_OUT: 'QM_SYNC_STOPPED_SINCE_TIMEOUT',
  LOST: 'QM_SYNC_STOPPED_SINCE_TIMEOUT',
} as const;

export const NEW_ORDER = /\/ServiceAssignment\/SaveMultiple\/Work(Order|Request)/;
export const NEW_ASSIGNMENT = /\/ServiceAssignment\/SaveMultiple\?Overwrite/;
const CANCEL = /\/Transaction\/Cancel/;
const REMOVAL = /\/Remove\?/;
const REPORT = /^\/ServiceAssignment\/Update$/;
const PRINT = /\/Print\/([^?]*)/;

const printName = ({ url }: QmEvent): string => `Print${PRINT.exec(url)?.[1]}`;
const reportIs = (serviceErrorReportStatus: string) => ({
  linkEntityParams: { params: { serviceErrorReportStatus } },
});

interface VerdictRow {
  readonly on: RegExp;
  readonly only?: Answered;
  readonly onlyCreation?: true;
  readonly writes: Partial<Verdict> | 'GONE' | ((event: QmEvent) => Partial<Verdict>);
}

/** The first row that fits says what is written beside the outcome's usual status, or in its place. */
const VERDICTS: readonly VerdictRow[] = [
  { on: CANCEL, only: 'SENT', writes: 'GONE' },
  { on: /\/Remove(ByID)?\?/, only: 'SENT', writes: 'GONE' },
  { on: REPORT, only: 'SENT', writes: { status: 'CACHED_SERVICE_REPORT', ...reportIs('Completed') } },
  { on: REPORT, only: 'REFUSED', writes: reportIs('Error') },
  { on: NEW_ASSIGNMENT, only: 'TIMED_OUT', onlyCreation: true, writes: { status: 'CACHED' } },
  // An assignment that was made on the device may have a report that is still due.
  ...[NEW_ORDER, NEW_ASSIGNMENT].flatMap((on): VerdictRow[] => [
    { on, only: 'SENT', onlyCreation: true, writes: { status: 'CACHED_SERVICE_REPORT' } },
    { on, onlyCreation: true, writes: { status: 'CACHED_SERVICE_REPORT_FAILED' } },
  ]),
  { on: PRINT, writes: (event) => ({ entityName: printName(event) }) },
  {
    on: /\/ServiceAssignment\/Update\/ServiceErrorReport\//,
    writes: { entityName: 'UpdateServiceReportStatus' },
  },
];

export function verdictOf(event: QmEvent, kind: Answered, errorMsg: string): Verdict | 'GONE' {
  const { writes = {} } =
    VERDICTS.find(
      ({ on, only = kind, onlyCreation }) =>
        on.test(event.url) && only === kind && (!onlyCreation || event.type === 'CREATE'),
    ) ?? {};
  if (writes === 'GONE') return writes;
  return { status: STATUS[kind], errorMsg, ...(typeof writes === 'function' ? writes(event) : writes) };
}

/** The records of an event: their ids, or the kind of record that has to be looked up among its assignment's. */
export type Addressed = readonly string[] | 'STATUS_CHANGE' | 'CLOSING';
type Finder = (event: QmEvent) => Addressed;

/** The records of one table in a body that is a list of tables and their records. */
export const recordsIn = ({ postData }: QmEvent, tableId: string): readonly EntityRecord[] =>
  (Array.isArray(postData) ? (postData as readonly Partial<EntityListItem>[]) : [])
    .filter((item) => item?.TableID?.toUpperCase() === tableId)
    .map(({ Value }) => Value ?? {});
const keyOf = (record: unknown): string => String((Object(record) as EntityRecord).PrimaryKey ?? '');

const byQueue: Finder = ({ queueId }) => [queueId];
const byBody: Finder = ({ postData }) => [keyOf(postData)];
const byFirstParameter: Finder = ({ url }) =>
  [...new URLSearchParams(url.split('?')[1]).values()].slice(0, 1);
const byNewAssignments: Finder = (event) =>
  event.type === 'CREATE' ? recordsIn(event, TableIDs.ServiceAssignment).map(keyOf) : byQueue(event);

/** The first row that fits says which records an event concerns that does not name them itself. */
const FINDERS: readonly (readonly [on: RegExp, find: Finder])[] = [
  [REMOVAL, byFirstParameter],
  [NEW_ORDER, byNewAssignments],
  [NEW_ASSIGNMENT, byNewAssignments],
  [/\/ServiceAssignment\/EmptyTransaction/, ({ queueId }) => [queueId.replace('_IGNORE', '')]],
  [/^\/ServiceAssignment\/UpdateMultiple\/Status$/, () => 'STATUS_CHANGE'],
  [/\/ServiceAssignment\/Update\/Complete/, () => 'CLOSING'],
  [
    /^\/ServiceLine\/SaveMultiple\?Overwrite=true$/,
    (event) => recordsIn(event, TableIDs.ServiceLine).map(keyOf),
  ],
  [/^\/(ServiceAssignmentReportedTime\/Save|ServiceAssignmentElementValue\/Update)$/, byBody],
  [/\/EquipmentMeter\/Update\/Assignment/, byBody],
  [
    /\/ServiceMiscCostLine\/Save/,
    (event) => (IsFeatureEnabled('UseTkw402MiForMiscCost') ? byBody : byQueue)(event),
  ],
  [PRINT, (event) => [`${event.queueId}_${printName(event)}`]],
];

export function addressedBy(event: QmEvent): Addressed {
  if (event.carries.length) return event.carries.map(({ id }) => id);
  const [, find = byQueue] = FINDERS.find(([on]) => on.test(event.url)) ?? [];
  return find(event);
}
