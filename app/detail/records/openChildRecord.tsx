import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { linksToAssignment, RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn, tell } from '../../base/dialogs/ask';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import { goToHistoryEntry, stepToDetail } from '../../base/navigation/goToDetail';
import { readAssignmentSummary } from '../../base/state/assignmentSummary';
import { SafetyCheckNotebook } from '../../safety/SafetyCheckNotebook';
import { tableNameOf } from '../tableNameOf';

/** Gives a column of the tapped row as text. */
type Cell = (column: ColumnName) => string | undefined;

/** The parameter in which the lists of a linked record look for its key. */
const KEY_PARAMETER: Readonly<Record<string, keyof ParamMap>> = {
  [TableIDs.AgreementHeader]: 'PB',
  [TableIDs.Equipment]: 'P2',
};

/** A second tap would put the row on the stack twice, and the way back would show it beside its parent. */
const alone = oneAtATime<void>(undefined);

async function showSafetyNotebook(cell: Cell): Promise<void> {
  await askIn<never>((answer) => (
    <SafetyCheckNotebook
      serviceAssignmentId={ParamLocalStorage.getParentKey()}
      serviceAssignmentTimeID={cell('ServiceAssignmentTime.ServiceAssignmentTimeID') ?? ''}
      onClose={() => answer()}
    />
  ));
}

/** Says why an assignment does not open from within this record: another one is open, or it is somebody else's. */
async function refusalOfAssignment(from: DetailRoute, cell: Cell): Promise<string | undefined> {
  if (readAssignmentSummary())
    return text('MessageBox_ErrorDetailsAlreadyOpen', undefined, await tableNameOf(from.mainTableId));
  const employee = cell('ServiceAssignmentElement.EmployeeNumber');
  const user = UserLocalStorage.crmUser.get();
  const isOwn =
    !StringUtils.isNullOrEmptyOrNULLString(employee) &&
    (!user || StringUtils.equalsIgnoreCase(employee, String(user.EmployeeNumber)));
  return isOwn ? undefined : text('MessageBox_ErrorAssignedToAnotherUser');
}

function securityCodeOfCustomer(): string | undefined {
  const code =
    DetailStore.getMainTableName() === 'Account'
      ? DetailStore.getFieldValue('Account', 'SecurityCode')
      : null;
  return StringUtils.isNull(code) ? undefined : String(code);
}

async function openRow(from: DetailRoute, layout: FilterLayoutResponse, row: FilterRow): Promise<void> {
  const step = stepToDetail();
  const cell: Cell = (column) => getValueFromFilterRow(layout, row, column)?.toString();
  if (layout.RowLink === RowLinks.safetyInspectionLine) return;
  if (layout.RowLink === RowLinks.safetyCheckEventLog) return showSafetyNotebook(cell);
  const isOpen = askedIn('record');
  const refusal = linksToAssignment(layout.RowLink) && (await refusalOfAssignment(from, cell));
  if (refusal) return isOpen() ? tell(refusal) : undefined;

  const route: DetailRoute = {
    mainTableId: layout.MainTableID,
    filterGroupId: layout.FilterGroupID,
    rowLink: layout.RowLink ?? undefined,
    primaryKey: row.PrimaryKey,
    parentQueueId: from.parentQueueId,
    elementId: cell('ServiceAssignmentElement.ServiceAssignmentElementID'),
    parentSecurityCode: layout.RowLink ? undefined : securityCodeOfCustomer(),
  };
  const opened = await DetailDataActionCreator.openDetail({
    primaryKey: row.PrimaryKey,
    filter: { layout, content: row },
  });
  // Leaving the record takes one entry off the stack, whether or not its row could be read.
  if (!opened.ok) await DetailDataActionCreator.openDetail({ primaryKey: null, filter: null });
  if (!step(route, 'record', { layout, row })) DetailDataActionCreator.closeDetail();
}

/** Answers a tap on a row of a child list. The service history has no row: it names itself and its entry. */
export function openChildRecord(
  from: DetailRoute,
  layout: FilterLayoutResponse | null,
  row: FilterRow | null,
  source?: string,
  primaryKey?: string,
): Promise<void> {
  return alone(async () => {
    if (source === 'EquipmentServiceHistory' && primaryKey) goToHistoryEntry(primaryKey);
    else if (layout && row) await openRow(from, layout, row);
  });
}

/** Opens a record that a field of the form links to. */
export function openLinkedRecord(mainTableId: string, primaryKey: string): Promise<void> {
  return alone(async () => {
    if (!mainTableId || !primaryKey) return;
    const parameter = KEY_PARAMETER[mainTableId.toUpperCase()];
    const step = stepToDetail();
    await DetailDataActionCreator.openDetail({ primaryKey: null, filter: null });
    const parameters = parameter && { [parameter]: primaryKey };
    if (!step({ mainTableId, primaryKey }, 'record', { parameters })) DetailDataActionCreator.closeDetail();
  });
}
