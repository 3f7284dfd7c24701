import { ServiceLineStatus } from '../../../../common/constants';
import { isSentStatus } from '../../../../common/constants/syncStatuses';
import { isClosedStatus, openQuantity, takesReturns } from '../../../../common/entities/lineQuantities';
import { getTransactionStatusInfo } from '../../../../common/lists/transactionStatus';
import type { FilterLayoutResponse } from '../../../../common/records/lists';
import type { EntityRecord } from '../../../../common/records/uploads';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import {
  awaitedText,
  ISSUED_BY_PICK_LIST,
  isAwaited,
  isBeingPicked,
  isOrdered,
  isStillToCome,
} from '../../../../common/validation/awaitedMaterial';
import { handedInText, isHandedIn } from '../../../../common/validation/handedIn';
import { readPartUse } from '../../../../common/validation/usedQuantity';
import { VoklValidation } from '../../../../common/validation/VoklValidation';
import { EditableFilterStore } from '../../../../stores/EditableFilterStore';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { cellOf, valueIn } from './cells';
import { USED_QUANTITY } from './costRules';

const KEPT_IN_STOCK = 'Product.InventoryAccounting';
/** A list that gives this column another name has it here, counted from 0. */
const KEPT_IN_STOCK_PLACE = 21;

const ON_ITS_WAY: readonly string[] = ['sending', 'processing'];

const numberIn = (row: ChildRow, column: string): number =>
  ParseUtils.parseFloat(valueIn(row, `ServiceLine.${column}`));

const COLUMNS = ['LineType', 'LineStatus', 'ServiceLineNumber', 'Qty', 'IssueMethod', 'PickingStatus'];
/** What of a row's line tells whether something can only go back of it, and whether it can be there already. */
export const lineIn = (row: ChildRow): EntityRecord =>
  Object.fromEntries(COLUMNS.map((name) => [name, valueIn(row, `ServiceLine.${name}`)]));

/** Whether a part cannot be there yet: somebody still has to bring it, or the office has not heard of its order. */
function isMissing(row: ChildRow): boolean {
  const line = lineIn(row);
  return isStillToCome(line) || (isOrdered(line) && !ParseUtils.parseInt(line.ServiceLineNumber));
}

/**
 * The quantity that a row of material proposes: what is still open, unless the technician has already said otherwise. 0 is
 * no proposal. What goes back to the stock, a quantity below 0, leaves nothing open, and what is not there yet was not used.
 */
export function proposedQuantity(layout: FilterLayoutResponse, row: ChildRow): number {
  const used = valueIn(row, USED_QUANTITY);
  if (isClosedStatus(numberIn(row, 'LineStatus')) || Number(used) < 0) return 0;
  const { status } = getTransactionStatusInfo(layout, row.filterRow);
  const { CacheStatus, PrimaryKey } = row.filterRow;
  // A part that was just added together with an order leaves with that. Its use is still to be reported.
  const isAtHand =
    EditableFilterStore.isJustAdded(PrimaryKey) && numberIn(row, 'IssueMethod') !== ISSUED_BY_PICK_LIST;
  const isOnItsWay = !isAtHand && (isSentStatus(CacheStatus) || ON_ITS_WAY.includes(status));
  const { last, isRefused } = readPartUse(layout, row.filterRow);
  // What was refused is reported once more, and no other quantity in its place.
  if (isOnItsWay || (last !== undefined && !isRefused)) return 0;
  if (last !== undefined) return last;
  // The quantity is booked, and something else was refused: its correction uses nothing once more.
  if (status === 'error' && Number(used)) return 0;
  if (isMissing(row) || !EditableFilterStore.isProposed(PrimaryKey)) return 0;
  return openQuantity(numberIn(row, 'Qty'), numberIn(row, 'ReportedQty'));
}

/** Refuses a quantity above what was picked for the line. */
export const pickMessage = (row: ChildRow, usedQty: string): string | undefined =>
  VoklValidation.validateUsedQtyMaterial({
    issueMethod: valueIn(row, 'ServiceLine.IssueMethod'),
    lineStatus: valueIn(row, 'ServiceLine.LineStatus'),
    reportedPickQty: String(valueIn(row, 'ServiceLine.ReportedPickQty') ?? ''),
    usedQty,
  }) ?? undefined;

/** What the technician should know of the typed quantity. */
export const materialWarning = (
  layout: FilterLayoutResponse,
  row: ChildRow,
  typed: string,
): string | undefined =>
  VoklValidation.checkServiceLineWarningUsingFilter(layout, row.filterRow, typed) ?? undefined;

/**
 * What is wrong with the typed quantity. Where an item that is kept in stock is used, a warning is an error. A part that the
 * warehouse has not picked takes entries only once the office has refused something of it, and cannot have been used.
 */
export function materialMessage(
  layout: FilterLayoutResponse,
  row: ChildRow,
  typed: string,
): string | undefined {
  const isUnpicked =
    numberIn(row, 'IssueMethod') === ISSUED_BY_PICK_LIST && isAwaited(numberIn(row, 'LineStatus'));
  if (isUnpicked && ParseUtils.parseFloat(typed)) return awaitedText(valueIn(row, 'ServiceLine.ProductNo'));
  const mark = cellOf(row, KEPT_IN_STOCK) ?? { value: row.filterRow.Row?.[KEPT_IN_STOCK_PLACE]?.Value };
  return ParseUtils.parseInt(mark.value) === 1 && !takesReturns(lineIn(row))
    ? materialWarning(layout, row, typed)
    : pickMessage(row, typed);
}

/** Says why nothing can be typed into a line, where the card does not. */
export function reasonOfLock(row: ChildRow): string | undefined {
  if (isHandedIn((column) => valueIn(row, column))) return handedInText();
  const [IssueMethod, LineStatus, PickingStatus] = ['IssueMethod', 'LineStatus', 'PickingStatus'].map(
    (name) => numberIn(row, name),
  );
  if (IssueMethod !== ISSUED_BY_PICK_LIST) return undefined;
  if (isAwaited(LineStatus)) return awaitedText(valueIn(row, 'ServiceLine.ProductNo'));
  if (isBeingPicked({ IssueMethod, LineStatus, PickingStatus }))
    return text('MessageBox_PickingListStatusNotYetConfirmed', 'Picking list status is not yet confirmed.');
  // The line's own form takes what the list does not.
  return Number(LineStatus) < ServiceLineStatus.ReqPickList
    ? text('MessageBox_ReportInForm', 'Tap this part, and enter there what was used.')
    : undefined;
}
