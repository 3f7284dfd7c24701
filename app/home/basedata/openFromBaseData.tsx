// Where a tap in the form of a customer, a machine or an item leads.
import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DialogService } from 'tavrin-common/services/DialogService';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import { goToDetail, goToHistoryEntry, stepToDetail } from '../../base/navigation/goToDetail';

/** A record that no list of the server has led to is opened under this one. */
export const BaseDataChildDetailFilterGroupID = '255022F7-E258-475E-8FDE-33DE1F6C842F';

/** The parameter by which the lists of a related record find their rows. */
const PARAMETERS: Readonly<Record<string, keyof ParamMap>> = {
  [TableIDs.AgreementHeader]: 'PB',
  [TableIDs.Equipment]: 'P2',
};

export const showError = (message: string, details?: string): Promise<void> =>
  tell(message, details, text('Button_Close', 'Close'));

function isAnothersAssignment(layout: FilterLayoutResponse, row: FilterRow): boolean {
  if (layout.RowLink !== RowLinks.serviceAssignment) return false;
  const owner = getValueFromFilterRow(layout, row, 'ServiceAssignmentElement.EmployeeNumber');
  const user = SigninStore.getCurrentUser()?.user;
  return (
    StringUtils.isNullOrEmptyOrNULLString(owner) ||
    (user !== undefined && !StringUtils.equalsIgnoreCase(String(owner), String(user.EmployeeNumber)))
  );
}

/** Opens a row of a list in the form, or an entry of a machine's history. */
export async function onListItemClick(
  layout: FilterLayoutResponse | null,
  row: FilterRow | null,
  source?: string,
  primaryKey?: string,
): Promise<void> {
  if (source === 'EquipmentServiceHistory' && primaryKey) return goToHistoryEntry(primaryKey);
  if (!layout || !row) return;
  if (isAnothersAssignment(layout, row))
    return showError(text('MessageBox_ErrorAssignedToAnotherUser', 'This is assigned to another user.'));

  const isOfCustomer = DetailStore.getMainTableName() === 'Account' && !layout.RowLink;
  const securityCode = isOfCustomer ? DetailStore.getFieldValue('Account', 'SecurityCode') : null;
  const elementId = getValueFromFilterRow(layout, row, 'ServiceAssignmentElement.ServiceAssignmentElementID');
  const step = stepToDetail();
  const opened = await DetailDataActionCreator.openDetail({
    primaryKey: row.PrimaryKey,
    filter: { layout, content: row },
  });
  if (!opened.ok) return;
  const route = {
    mainTableId: layout.MainTableID,
    filterGroupId: layout.FilterGroupID,
    rowLink: layout.RowLink ?? undefined,
    primaryKey: row.PrimaryKey,
    elementId: String(elementId ?? ''),
    parentSecurityCode: String(securityCode ?? ''),
  };
  // The second half of a double tap finds the screen left already.
  if (!step(route, 'record', { layout, row })) DetailDataActionCreator.closeDetail();
}

/** Opens a record that a list of the base data names. */
export function onChildListItemClick(mainTableId: string, primaryKey: string): void {
  if (!mainTableId || !primaryKey) return;
  const parameter = PARAMETERS[mainTableId.toUpperCase()];
  goToDetail({ mainTableId, filterGroupId: BaseDataChildDetailFilterGroupID, primaryKey }, 'record', {
    parameters: parameter ? { [parameter]: primaryKey } : {},
  });
}

/** Opens a new record of a list, if the user has a form for its table. */
export async function onAddItemClick({
  MainTableID,
  FilterGroupID,
  RowLink,
}: FilterLayoutResponse): Promise<void> {
  const step = stepToDetail();
  const tables = await DialogService.getDialogTables(MainTableID).catch(() => undefined);
  if (!tables) return showError(text('Label_NoAccessInThisArea', 'You have no access in this area'));
  step({ mainTableId: MainTableID, filterGroupId: FilterGroupID, rowLink: RowLink ?? undefined }, 'record');
}
