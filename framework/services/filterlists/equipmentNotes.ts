import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { FilterContentResponse, FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import { DetailStore } from '../../stores/DetailStore';
import { currentAuthorization } from '../executor/tokenRefresh';
import { WebAPIExecutor } from '../WebAPIExecutor';

type Noted = 'Equipment' | 'EquipmentAttribute';

/** Has the server fetch the notes that were written in another system. It is tried once, and a 401 signs nobody out. */
export function fetchForeignNotes(entity: Noted, id: string): Promise<unknown> {
  const token = currentAuthorization();
  return WebAPIExecutor.getRawRequest({
    type: 'POST',
    urlResource: `/${entity}/SyncNote?${entity}ID=${encodeURIComponent(id)}`,
    headers: {
      'Content-Type': 'application/json; charset=utf-8',
      Accept: 'application/json',
      ...(token && { Authorization: token }),
    },
    zelk: { mode: 'ONLY_FROM_NETWORK' },
  });
}

/** Fetches foreign notes before a list shows them. Never fails. */
async function synchronise(entity: Noted, id: string): Promise<void> {
  try {
    await fetchForeignNotes(entity, id);
  } catch (error) {
    LoggerUtils.logZelkError(`[equipmentNotes - synchronise] ${entity} ${id}:`, error); // the list has older notes
  }
}

export const getEquipmentNotes = (equipmentId: string): Promise<void> =>
  synchronise('Equipment', equipmentId);
export const getEquipmentAttributeNotes = (attributeId: string): Promise<void> =>
  synchronise('EquipmentAttribute', attributeId);

/** Does what a list of notes needs before its rows are read, and gives the parameters to read them with. */
export async function prepareNotes(
  { ColumnList }: FilterLayoutResponse,
  params: ParamMap,
): Promise<{ params: ParamMap; areAttributeNotes: boolean }> {
  const has = (name: string): boolean => Boolean(ColumnList?.some(({ ColumnName }) => ColumnName === name));
  const unchanged = { params, areAttributeNotes: false };
  if (!params.P2) return unchanged;
  if (has('EquipmentNotes')) {
    await getEquipmentNotes(String(params.P2));
    return unchanged;
  }
  const attributeId = DetailStore.getEntities().EquipmentAttribute?.PrimaryKey;
  if (!attributeId || !has('EquipmentAttributeNotes')) return unchanged;
  await getEquipmentAttributeNotes(String(attributeId));
  return { params: { ...params, P2: attributeId }, areAttributeNotes: true };
}

const TEXT = 1;
const NOTE = 3;
const cell = (row: FilterRow, index: number): string => String(row.Row[index]?.Value ?? '');

/** Joins neighbouring rows of the same note into one: the server gives each line of a note as a row of its own. */
export function processFiltersForEquipmentAttributeNotes(
  content: FilterContentResponse,
): FilterContentResponse {
  if (!content.FilterRow) return content;
  const rows: FilterRow[] = [];
  for (const row of content.FilterRow) {
    const last = rows.at(-1);
    if (!last || cell(last, NOTE) !== cell(row, NOTE)) {
      rows.push(row);
      continue;
    }
    const Value = `${cell(last, TEXT)}\n${cell(row, TEXT)}`;
    const Row = last.Row.map((one, index) => (index === TEXT ? { ...one, Value } : one));
    rows.splice(-1, 1, { ...last, Row });
  }
  return { MainTableID: content.MainTableID, FilterRow: rows };
}
