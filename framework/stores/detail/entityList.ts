/*
 * Turns records tagged with table ids into a map by table name, asking the open form for the name
 * first and `YorpUtils` only after it.
 */
import { YorpUtils } from '../../common/device/YorpUtils';
import { DialogUtils } from '../../common/dialogs/DialogUtils';
import type { DialogDefinition } from '../../common/records/dialogs';
import type { EntityListItem, EntityMap } from '../../common/records/uploads';

/** Records that come with their table's id, by the name that the open form has for it. */
export function readEntityList(
  items: readonly EntityListItem[] | null | undefined,
  dialog: DialogDefinition | null,
): EntityMap {
  const main = dialog?.maintables.table['@attributes'];
  const nameOf = (tableId: string): string | undefined =>
    main?.tableid.toUpperCase() === tableId.toUpperCase()
      ? main.name
      : ((dialog && DialogUtils.getSubTableAttributesByTableId(tableId, dialog)?.name) ??
        YorpUtils.getTableNameFromTableId(tableId));
  const entries = (items ?? []).flatMap(({ TableID, Value }) => {
    const name = nameOf(TableID);
    // A record whose table has no known name is dropped.
    return name ? [[name, Value] as const] : [];
  });
  // Of two records with the same name, the later one stays.
  return Object.fromEntries(entries);
}
