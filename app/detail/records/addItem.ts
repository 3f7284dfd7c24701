import { announce } from 'tavrin-common/actions/announce';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { DialogService } from 'tavrin-common/services/DialogService';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import { goToDetail, stepToDetail } from '../../base/navigation/goToDetail';

const alone = oneAtATime(false);

const DECIDE_COSTS: readonly string[] = ['ServiceOrderHead', 'ServiceAssignmentElement'];

/** A cost needs an agreement, and somebody to bill: the reference order, or the customer of an order made on the device. */
function allowsCosts({ ServiceOrderHead: order, ServiceAssignmentElement: element }: EntityMap): boolean {
  const billed = element?.ElementNumber ? order?.ReferenceOrderNumber : order?.AccountID;
  return billed !== '' && Boolean(order?.AgreementHeaderID);
}

/** Whether the open record takes entries of that list. */
export const takesEntriesOf = ({ RowLink }: Pick<FilterLayoutResponse, 'RowLink'>): boolean =>
  RowLink !== RowLinks.expense || allowsCosts(DetailStore.getEntities());

async function refusalOf({ mainTableId, rowLink }: DetailRoute): Promise<string | undefined> {
  const form = await announce('addItem - getDialogTables', () => DialogService.getDialogTables(mainTableId));
  if (!form.ok) return text('Label_NoAccessInThisArea');
  if (rowLink !== RowLinks.expense) return undefined;
  if (DetailStore.getUnreadTables().some((table) => DECIDE_COSTS.includes(table)))
    return text('MessageBox_OrderNotRead', 'The work order could not be read. Try again in a moment.');
  if (!allowsCosts(DetailStore.getEntities()))
    return text(
      'MessageBox_MiscCostNotAllowed',
      'Adding a miscellaneous cost line is not allowed for this work order.',
    );
  return undefined;
}

/**
 * Answers the add button of a child list: opens the form of a new record beside the assignment's panel. False: it was
 * refused, and the technician was told, or the open record was left meanwhile.
 */
export const addItem = (
  { parentQueueId }: DetailRoute,
  {
    MainTableID: mainTableId,
    FilterGroupID: filterGroupId,
    RowLink,
  }: Pick<FilterLayoutResponse, 'MainTableID' | 'FilterGroupID' | 'RowLink'>,
): Promise<boolean> =>
  alone(async () => {
    const route = { mainTableId, filterGroupId, rowLink: RowLink ?? undefined, parentQueueId };
    const step = stepToDetail();
    const isOpen = askedIn('record');
    const refusal = await refusalOf(route);
    if (refusal) return isOpen() && tell(refusal).then(() => false);
    return step(route, 'record');
  });

/** Opens the form of a further operation of the open assignment's order. */
export const createAssignment = ({ filterGroupId }: DetailRoute): void =>
  goToDetail(
    {
      mainTableId: TableIDs.ServiceAssignment,
      filterGroupId,
      rowLink: RowLinks.createAssignmentFromDetail,
    },
    'record',
  );
