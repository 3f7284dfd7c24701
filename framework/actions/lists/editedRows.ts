// What was typed into the rows of a child list, as changes of their records.
import { MeterAPI } from '../../api/MeterAPI';
import { ServiceLineAPI } from '../../api/ServiceLineAPI';
import { ServiceMiscCostLineAPI } from '../../api/ServiceMiscCostLineAPI';
import { LocalCache } from '../../common/cache/LocalCache';
import { isDateField } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import {
  convertIfColumnNameIsPrimaryKey,
  convertMapToEntityAll,
  mergeEntityMaps,
} from '../../common/entities/entityMaps';
import { mapFilterRowValues } from '../../common/lists/rowValues';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import type { AssignmentSummary } from '../../common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from '../../common/storage/ParamLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import type { ChildList } from '../../stores/detail/ChildLists';
import type { EditedItem } from '../../stores/EditableFilterStore';
import { placeOf } from './childList';

interface Kind {
  /** The table of the rows' records. */
  readonly table: string;
  /** The name under which their changes are kept, if that is not the table's. */
  readonly entityName?: string;
  /** True when the record names its assignment. */
  readonly isOfAssignment?: boolean;
  send(change: EntityUpload, assignmentId: string): Promise<void>;
}

/** The kinds of editable list. Meters go by the table of the form in which their list stands. */
const KINDS = {
  ServiceLine: {
    table: 'ServiceLine',
    isOfAssignment: true,
    send: (change) =>
      change.status === 'CACHED_NEW'
        ? ServiceLineAPI.saveEntity(change)
        : ServiceLineAPI.updateEntity(change),
  },
  ServiceMiscCostLine: {
    table: 'ServiceMiscCostLine',
    isOfAssignment: true,
    send: (change) => ServiceMiscCostLineAPI.saveEntity(change),
  },
  Equipment: { table: 'EquipmentMeter', send: (change) => MeterAPI.updateEquipmentMeterEntity(change) },
  ServiceAssignment: {
    table: 'EquipmentMeter',
    entityName: 'AssignmentMeter',
    send: (change, assignmentId) => MeterAPI.updateAssignmentMeterEntity(assignmentId, change),
  },
  AsBuiltStructureMeters: {
    table: 'AsBuiltStructureMeters',
    send: (change, assignmentId) => MeterAPI.updateAsBuiltMeterEntity(assignmentId, change),
  },
} as const satisfies Record<string, Kind>;
export type EditableTable = keyof typeof KINDS;

/** The list that is being saved. */
export interface EditedList extends Required<Pick<ChildList, 'layout' | 'content'>> {
  readonly tableName: EditableTable;
  readonly filterGroupId: string;
  readonly assignment: AssignmentSummary | null;
}

/** Gives the records as the row shows them. Dates stay out: a list has them as text, a record as numbers. */
function shownRecords(
  { layout, content }: EditedList,
  { primaryKey, row: typedInto }: EditedItem,
): EntityMap {
  const shown = content?.FilterRow.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(PrimaryKey, primaryKey),
  );
  const row = shown ?? typedInto;
  const ColumnList = layout.ColumnList.filter(({ FilterFieldType }) => !isDateField(FilterFieldType));
  const cells = Object.entries(mapFilterRowValues({ ColumnList }, row)).filter(([, value]) => value !== null);
  return convertMapToEntityAll(
    Object.fromEntries(cells.map(([name, value]) => [convertIfColumnNameIsPrimaryKey(name), value])),
  );
}

/** Dates a meter's new reading now, unless its date was entered as well: that of the earlier reading would stay. */
export const withReadingDate = (
  table: string,
  values: EditedItem['reportValues'],
): EditedItem['reportValues'] =>
  `${table}.LastMeterReadingValue` in values
    ? { [`${table}.LastMeterReadingDATE`]: DateUtils.nowToEpochTime(), ...values }
    : values;

/**
 * Keeps what was typed into a row, and with `sends` queues it too. The change is made from the row alone, so that saving
 * never waits for the server and works for a record that was never opened.
 */
export async function saveEditedRow(list: EditedList, item: EditedItem, sends: boolean): Promise<void> {
  const { table, entityName = table, isOfAssignment, send }: Kind = KINDS[list.tableName];
  const { primaryKey: PrimaryKey, reportValues } = item;
  const params = ParamLocalStorage.getAllParams();
  const assignmentId = String(list.assignment?.serviceAssignmentID ?? params.P0 ?? '');
  const stored = await LocalCache.getEntityUpload(PrimaryKey);

  const keys = { [table]: { PrimaryKey, ...(isOfAssignment && { ServiceAssignmentID: assignmentId }) } };
  const shown = mergeEntityMaps(keys, shownRecords(list, item));
  const typed = convertMapToEntityAll(withReadingDate(table, reportValues));
  const change: EntityUpload = {
    entityId: PrimaryKey,
    queueId: PrimaryKey,
    entityName,
    entityMap: mergeEntityMaps(shown, typed),
    status: stored && stored.serverHasIt !== 'YES' ? 'CACHED_NEW' : 'CACHED',
    filterGroupId: list.filterGroupId,
    childFilterParams: placeOf(list.layout, params, list.assignment).params,
  };
  if (sends) await send(change, assignmentId);
  else await LocalCache.upsertEntityAndMergeEntityMap(change);
}
