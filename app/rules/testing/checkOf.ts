import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { readPartUse } from 'tavrin-common/common/validation/usedQuantity';
import type { RecordCheck, RuleSettings } from '../RecordCheck';

/** An hour of 12 May 2026 in epoch ms. The rules are asked at noon. */
export const at = (hour: number): number => Date.UTC(2026, 4, 12) + hour * 3_600_000;

export type Given = Partial<Omit<RecordCheck, 'settings'> & RuleSettings>;

const columnsOf = (entities: EntityMap) =>
  Object.entries(entities).flatMap(([table, record = {}]) =>
    Object.entries(record).map(([column, value]) => [`${table}.${column}`, value]),
  );

/**
 * A form into which these records were entered, every setting off but those given. A column's label is its name. All that the
 * office has heard of a part is booked.
 */
export const checkOf = (table: string, current: EntityMap, given: Given = {}): RecordCheck => ({
  table,
  current,
  loaded: {},
  changes: Object.fromEntries(columnsOf(current)),
  hasNotebookField: false,
  otherLineTimes: [],
  otherReports: [],
  reportsOfAgenda: [],
  use: readPartUse(null, null, { ReportedQty: current.ServiceLine?.ReportedQty }),
  now: at(12),
  labelOf: (_, column) => column,
  settings: {
    keepsCostsApart: false,
    limitsCostDecimals: false,
    allowsZeroHours: false,
    reportsTimeAutomatically: false,
    draftsFutureTime: false,
    controlsSeveralOperations: false,
    ...given,
  },
  ...given,
});
