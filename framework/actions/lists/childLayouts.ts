import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { DialogService } from '../../services/DialogService';

/** Reads something for each list that a table's form has in a field of these types. A failure stops no other read. */
export async function forEachChildList(
  tableId: string,
  fieldTypes: readonly string[],
  read: (filterGroupId: string) => Promise<unknown>,
): Promise<void> {
  const { dialog } = await DialogService.getParsedDialogMeta(tableId);
  const ids = DialogUtils.getFieldsByType(dialog, fieldTypes).flatMap(
    (field) => field['@attributes'].filtergroupid || [],
  );
  await Promise.allSettled([...new Set(ids)].map((id) => read(id)));
}
