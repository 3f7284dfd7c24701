import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { requireAll } from '../../services/assignments/requireAll';
import { DialogService } from '../../services/DialogService';

/**
 * Reads something for each list that a table's form has, or has in a field of these types. A failure stops no other read;
 * the work then rejects, if another try may bring what is missing.
 */
export async function forEachChildList(
  tableId: string,
  read: (filterGroupId: string) => Promise<unknown>,
  fieldTypes?: readonly string[],
): Promise<void> {
  const { dialog } = await DialogService.getParsedDialogMeta(tableId);
  requireAll(await Promise.allSettled(DialogUtils.getListIds(dialog, fieldTypes).map((id) => read(id))));
}
