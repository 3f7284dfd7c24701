import { DialogUtils } from '../../common/dialogs/DialogUtils';
import type { DialogTable } from '../../common/records/dialogs';
import { DialogService } from '../../services/DialogService';
import type { DialogTables } from '../tables/DialogTableMapping';

/** What the download needs to know of a detail form. */
export interface Form extends DialogTables {
  /** The lists whose rows belong to the record. */
  readonly childLists: readonly string[];
  /** The lists from which a field chooses. */
  readonly browseLists: readonly string[];
}

const tableOf = ({ '@attributes': { tableid, name } }: DialogTable) => ({
  TableId: tableid,
  TableName: name,
});

/** Reads a table's form from the base data; undefined when it has none that can be shown. */
export async function readForm(tableId: string): Promise<Form | undefined> {
  const dialog = (await DialogService.getParsedDialogMeta(tableId).catch(() => undefined))?.dialog;
  if (!dialog) return undefined;
  const listsOf = (...types: string[]): string[] => {
    const ids = DialogUtils.getListIds(dialog, types);
    return [...new Set(ids.map((id) => id.toUpperCase()))];
  };
  return {
    Main: tableOf(dialog.maintables.table),
    Sub: dialog.subtables.table.map(tableOf),
    childLists: listsOf('FilterListControl', 'EditableFilterControl'),
    browseLists: listsOf('FilterBrowseControl'),
  };
}
