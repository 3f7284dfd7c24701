import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { FilterContentResponse, FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import { DetailStore } from '../../stores/DetailStore';
import { WebAPIExecutor } from '../WebAPIExecutor';

type Noted = 'Equipment' | 'EquipmentAttribute';

/** Has the server fetch the notes that were written in another system. */
export const fetchForeignNotes = (entity: Noted, id: string): Promise<unknown> =>
  WebAPIExecutor.getRequest({
    type: 'POST',
    urlResource: `/${entity}/SyncNote?${entity}ID=${encodeURIComponent(id)}`,
    zelk: { mode: 'ONLY_FROM_NETWORK' },
  });

/** Before notes are listed. */
async function synchronise(entity: Noted, id: string): Promise<void> {
  try {
    await fetchForeignNotes(entity, id);
  } catch (error) {
    LoggerUtils.logZelkError(`[equipmentNotes - synchronise] ${entity} ${id}:`, error); // the list has older notes
  }
}

/** Does what a list of notes needs before its rows are read, and gives the parameters to read them with. */
export async function prepareNotes(
  { ColumnList }: FilterLayoutResponse,
  params: ParamMap,
): Promise<{ params: ParamMap; areAttributeNotes: boolean }> {
  const has = (name: string): boolean => Boolean(ColumnList?.some(({ ColumnName }) => ColumnName === name));
  const unchanged = { params, areAttributeNotes: false };
  if (!params.P2) return unchanged;
  if (has('EquipmentNotes')) {
    await synchronise('Equipment', String(params.P2));
    return unchanged;
  }
  const attributeId = DetailStore.getEntities().EquipmentAttribute?.PrimaryKey;
  if (!attributeId || !has('EquipmentAttributeNotes')) return unchanged;
  await synchronise('EquipmentAttribute', String(attributeId));
  return { params: { ...params, P2: attributeId }, areAttributeNotes: true };
}

const TEXT = 1;
const NOTE = 3;
const cell = (row: FilterRow, index: number): string => String(row.Row[index]?.Value ?? '');

/** The server gives each line of a note as a row of its own; neighbours of the same note become one. */
export function joinNoteLines(content: FilterContentResponse): FilterContentResponse {
  const rows: FilterRow[] = [];
  for (const row of content.FilterRow ?? []) {
    const last = rows.at(-1);
    if (!last || cell(last, NOTE) !== cell(row, NOTE)) {
      rows.push(row);
      continue;
    }
    const Value = `${cell(last, TEXT)}\n${cell(row, TEXT)}`;
    const Row = last.Row.map((one, index) => (index === TEXT ? { ...one, Value } : one));
    rows.splice(-1, 1, { ...last, Row });
  }
  return { ...content, FilterRow: rows };
}
