import { ServiceLineStatus, ServiceLineTypes } from 'tavrin-common/common/constants';
import { isOrderedBack, sumOfQuantities } from 'tavrin-common/common/entities/lineQuantities';
import { inAll } from 'tavrin-common/common/entities/replacedUse';
import { getString } from 'tavrin-common/common/facts/texts';
import { ISSUED_BY_PICK_LIST, PICK_LIST_CONFIRMED } from 'tavrin-common/common/validation/awaitedMaterial';
import { hintOfMoreThanUsed, usedWith } from 'tavrin-common/common/validation/usedQuantity';
import {
  checkIfStockMaterial,
  isReturned,
  isUseEntered,
  type MaterialLine,
  readMaterialLine,
} from './materialLine';
import { extractEntity, type RecordCheck } from './RecordCheck';
import { isMaterialWithZeroReporting } from './zeroReporting';

/**
 * What the technician reads before a material line is saved.
 * - `return`: asks whether the item goes back; it is confirmed or cancelled.
 * - `pickList`: the picking list is against the line; a save to the device ends with it.
 * - `question`: anything else, and several messages together; it is answered with yes or no.
 */
export interface MaterialWarning {
  readonly kind: 'return' | 'pickList' | 'question';
  readonly text: string;
}
/** What the used quantity gives rise to. A picking list that has nothing to say has no text. */
type Usage = Pick<MaterialWarning, 'kind'> & { readonly text?: string };

const { Material_LineType_0 } = ServiceLineTypes;
const { ReqPickList, Closed } = ServiceLineStatus;

/** All that is used of the line, with what is entered now. */
const usedInAll = ({ usedQty }: MaterialLine, check: RecordCheck): number =>
  Math.max(usedQty, isUseEntered(check) ? usedWith(check.use, usedQty) : inAll(check.use.entered));

/** The columns that say what is needed, and from where. */
const NEEDING = ['Qty', 'ProductNo', 'ProductID', 'WarehouseID'].map((name) => `ServiceLine.${name}`);

/**
 * Says that a change takes more out of the stock than was there. What is picked or reported has left it. What else is needed
 * counts as that is entered, unless the line is complete.
 */
function againstStock(line: MaterialLine, check: RecordCheck): string | undefined {
  const { lineType, orderedQty, reportedPickQty, stockQuantity, hasSerialNumber } = line;
  const isNeedEntered = NEEDING.some((column) => column in check.changes);
  const needed = line.isComplete || !isNeedEntered ? 0 : orderedQty;
  const hasLeft = Math.max(inAll(check.use.told), reportedPickQty);
  const taken = sumOfQuantities(Math.max(needed, usedInAll(line, check)), -hasLeft);
  const isStockAsked =
    (isNeedEntered || isUseEntered(check)) &&
    (hasSerialNumber ? stockQuantity === 0 : lineType === Material_LineType_0);
  return isStockAsked && taken > 0 && taken > stockQuantity
    ? getString(
        'MessageBox_OrderedQtyIsTooLarge',
        'Ordered quantity is greater than the stock quantity.',
        taken,
        Math.max(0, stockQuantity),
      )
    : undefined;
}

function returning(quantity: number, hint?: string): Usage {
  const question = getString(
    'MessageBox_IntendToReturnQuantity',
    'Do you intend to return the item with quantity {0}?',
    Math.abs(quantity),
  );
  return { kind: 'return', text: [hint, question].filter(Boolean).join(' ') };
}

function againstPickList({ pickingStatus, usedQty, reportedPickQty }: MaterialLine): string | undefined {
  if (pickingStatus !== PICK_LIST_CONFIRMED)
    return getString(
      'MessageBox_PickingListStatusNotYetConfirmed',
      'Picking list status is not yet confirmed.',
    );
  return usedQty > reportedPickQty
    ? getString('MessageBox_UsedQtyGreaterThanReportedPickQty', undefined, usedQty, reportedPickQty)
    : undefined;
}

function usageOf(line: MaterialLine, check: RecordCheck): Usage {
  const { lineType, lineStatus, orderedQty, usedQty } = line;
  const isPicked = line.issueMethod === ISSUED_BY_PICK_LIST;
  if (isReturned(check) || (usedQty < 0 && isUseEntered(check)))
    return returning(usedQty, hintOfMoreThanUsed(Math.abs(usedQty), check.use));
  if (isOrderedBack(extractEntity(check.current, 'ServiceLine'))) return returning(orderedQty);
  if (isPicked && lineStatus === ReqPickList) return { kind: 'pickList', text: againstPickList(line) };

  const hasLimit = lineStatus === ReqPickList || (lineType === Material_LineType_0 && !isPicked);
  const mostUsed = usedInAll(line, check);
  const isTooMuch = hasLimit && mostUsed > orderedQty;
  return {
    kind: 'question',
    text: isTooMuch ? getString('MessageBox_UsedQtyTooLarge', undefined, mostUsed, orderedQty) : undefined,
  };
}

/** Gives the warnings of a stock line as one text, a message on each line. */
export function warningCheckServiceLine(check: RecordCheck): MaterialWarning | undefined {
  const { current, loaded } = check;
  if (!checkIfStockMaterial(current)) return undefined;
  const line = readMaterialLine(current);
  const usage = usageOf(line, check);
  const wasComplete = extractEntity(loaded, 'ServiceLine').IsComplete;
  const messages = [
    usage.kind !== 'return' && againstStock(line, check),
    usage.text,
    isMaterialWithZeroReporting(extractEntity(current, 'ServiceLine'), wasComplete) &&
      getString('Warning_ReportZeroQty', 'You are about to report a zero used quantity for this line.'),
  ].filter(Boolean);
  if (!messages.length) return undefined;

  if (usage.kind === 'question' && line.lineStatus !== Closed)
    messages.push(getString('MessageBox_Continue'));
  const text = messages.join('\r\n');
  return { kind: text === usage.text ? usage.kind : 'question', text };
}
