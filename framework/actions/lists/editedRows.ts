// What was typed into the rows of a child list, as changes of their records.
import { correctedBy } from '../../api/transactions/corrections';
import { refusalsOf } from '../../api/transactions/failedTransactions';
import { sendingAtOnce } from '../../api/upload/senders';
import { sendOtherSaveFirst } from '../../api/upload/sendOtherSaveFirst';
import { LocalCache } from '../../common/cache/LocalCache';
import { isDateField, RowLinks } from '../../common/constants';
import {
  convertIfColumnNameIsPrimaryKey,
  convertMapToEntityAll,
  mergeEntityMaps,
  withoutColumns,
} from '../../common/entities/entityMaps';
import { mapFilterRowValues } from '../../common/lists/rowValues';
import { refusedIn } from '../../common/lists/transactionStatus';
import type { FilterRow } from '../../common/records/lists';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import type { AssignmentSummary } from '../../common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from '../../common/storage/ParamLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { readPartUse, reportOfUse } from '../../common/validation/usedQuantity';
import type { ChildList } from '../../stores/detail/ChildLists';
import { EditableFilterStore, type EditedItem } from '../../stores/EditableFilterStore';
import { resultOf } from '../announce';
import { editTransaction } from '../transactions/transactionRepairs';
import { placeOf } from './childList';

const USED = 'ServiceLine.UsedQty';

interface Kind {
  /** The table of the rows' records. */
  readonly table: string;
  /** The name under which their changes are kept, if that is not the table's. */
  readonly entityName?: string;
  /** True when the record names its assignment. */
  readonly isOfAssignment?: boolean;
}

/** The kinds of editable list. Meters go by the table of the form in which their list stands. */
const KINDS = {
  ServiceLine: { table: 'ServiceLine', isOfAssignment: true },
  ServiceMiscCostLine: { table: 'ServiceMiscCostLine', isOfAssignment: true },
  Equipment: { table: 'EquipmentMeter' },
  ServiceAssignment: { table: 'EquipmentMeter', entityName: 'AssignmentMeter' },
  AsBuiltStructureMeters: { table: 'AsBuiltStructureMeters' },
} as const satisfies Record<string, Kind>;
export type EditableTable = keyof typeof KINDS;

/** The list that is being saved. */
export interface EditedList extends Required<Pick<ChildList, 'layout' | 'content'>> {
  readonly tableName: EditableTable;
  readonly filterGroupId: string;
  readonly assignment: AssignmentSummary | null;
}

const rowOf = ({ content }: EditedList, { primaryKey, row }: EditedItem): FilterRow | undefined =>
  content?.FilterRow.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, primaryKey)) ?? row;

/**
 * Gives the records as the row shows them. Dates stay out: a list has them as text, a record as numbers. So does what
 * became of the line's last request, which the row would go on showing after the next one.
 */
function shownRecords({ layout }: EditedList, row: FilterRow | undefined): EntityMap {
  const ColumnList = layout.ColumnList.filter(({ FilterFieldType }) => !isDateField(FilterFieldType));
  const cells = Object.entries(mapFilterRowValues({ ColumnList }, row)).filter(
    ([name, value]) => value !== null && !name.startsWith('ORREX'),
  );
  return convertMapToEntityAll(
    Object.fromEntries(cells.map(([name, value]) => [convertIfColumnNameIsPrimaryKey(name), value])),
  );
}

/** Sends the change as the correction of a failed request of its record. False: there is nothing to correct. */
async function correct(
  { layout, assignment }: EditedList,
  row: FilterRow | undefined,
  change: EntityUpload,
): Promise<boolean> {
  const request = correctedBy(change, await refusalsOf(change.entityId, refusedIn(layout, row), assignment));
  if (request)
    resultOf(await editTransaction(request.id, request.type, change, undefined, request.overtaken));
  return request !== undefined;
}

/** What was typed, and what a used quantity among that takes the place of, by the row over which it was typed. */
function reportIn({ layout }: EditedList, { row, reportValues }: EditedItem) {
  if (layout.RowLink !== RowLinks.material || !(USED in reportValues)) return { values: reportValues };
  const { [USED]: entered } = reportValues;
  const { used, replaced } = reportOfUse(Number(entered), readPartUse(layout, row));
  return {
    values: { ...reportValues, [USED]: entered && used },
    linkEntityParams: { replacedUse: replaced },
  };
}

/**
 * Keeps what was typed into a row, and with `sends` queues it too. The change is made from the row alone, so that saving
 * never waits for the server and works for a record that was never opened.
 */
export async function saveEditedRow(list: EditedList, item: EditedItem, sends: boolean): Promise<void> {
  const { table, entityName = table, isOfAssignment }: Kind = KINDS[list.tableName];
  const { primaryKey: PrimaryKey } = item;
  const { values, linkEntityParams } = reportIn(list, item);
  const params = ParamLocalStorage.getAllParams();
  const ServiceAssignmentID = String(list.assignment?.serviceAssignmentID ?? params.P0 ?? '');
  const stored = await LocalCache.getEntityUpload(PrimaryKey);
  const row = rowOf(list, item);

  const keys = { [table]: { PrimaryKey, ...(isOfAssignment && { ServiceAssignmentID }) } };
  const shown = mergeEntityMaps(keys, shownRecords(list, row));
  const typed = convertMapToEntityAll(values);
  const isNew = stored !== null && stored.serverHasIt !== 'YES';
  const change: EntityUpload = {
    entityId: PrimaryKey,
    queueId: PrimaryKey,
    entityName,
    entityMap: mergeEntityMaps(shown, typed),
    // What was typed is sent, also where it repeats the last quantity.
    known: isNew ? undefined : withoutColumns(shown, Object.keys(values)),
    status: isNew ? 'CACHED_NEW' : 'CACHED',
    filterGroupId: list.filterGroupId,
    typed: EditableFilterStore.typedOf(item),
    linkEntityParams,
    childFilterParams: placeOf(list.layout, params, list.assignment).params,
  };
  if (await correct(list, row, change)) return;
  await sendOtherSaveFirst(change);
  const send = sends && sendingAtOnce(change);
  if (send) await send();
  else await LocalCache.upsertEntityAndMergeEntityMap(change);
}
