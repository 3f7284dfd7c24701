import { TableIDs } from 'tavrin-common/common/constants';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { DialogService } from 'tavrin-common/services/DialogService';
import { FilterListService } from 'tavrin-common/services/FilterListService';

const LISTS = ['FilterListControl', 'EditableFilterControl', 'FilterBrowseControl'];

/** The lists within a customer's record: once asked for, their columns are known without a network too. */
export async function fetchCustomerLists(): Promise<void> {
  const { dialog } = await DialogService.getParsedDialogMeta(TableIDs.Account);
  const lists = DialogUtils.getFieldsByType(dialog, LISTS);
  await Promise.allSettled(
    lists.map((list) => FilterListService.getFilterLayout(list['@attributes'].filtergroupid ?? '')),
  );
}
