import { LotControlType } from 'tavrin-common/common/constants';
import { takesReturns } from 'tavrin-common/common/entities/lineQuantities';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { extractEntity, type RecordCheck } from './RecordCheck';

/** A missing value is 0; an empty text, or one that is no number, is NaN. */
const numberOf = (value: unknown): number => Number.parseFloat(String(value ?? 0));
const wholeOf = (value: unknown): number => Math.trunc(numberOf(value));

export function checkIfStockMaterial(entities: EntityMap): boolean {
  const { InventoryAccounting } = extractEntity(entities, 'Product');
  return !StringUtils.isEmpty(InventoryAccounting) && String(InventoryAccounting) !== '0';
}

/** The values of a material line and its item, as the material rules read them. */
export function readMaterialLine(entities: EntityMap) {
  const line = extractEntity(entities, 'ServiceLine');
  return {
    lineType: ParseUtils.parseInt(line.LineType),
    lineStatus: ParseUtils.parseInt(line.LineStatus),
    issueMethod: ParseUtils.parseInt(line.IssueMethod),
    pickingStatus: ParseUtils.parseInt(line.PickingStatus),
    orderedQty: ParseUtils.parseFloat(line.Qty),
    wholeOrderedQty: wholeOf(line.Qty),
    usedQty: ParseUtils.parseFloat(line.UsedQty),
    reportedQty: ParseUtils.parseFloat(line.ReportedQty),
    reportedPickQty: ParseUtils.parseFloat(line.ReportedPickQty),
    /** Nothing more is needed of it. */
    isComplete: ParseUtils.parseInt(line.IsComplete) === 1,
    stockQuantity: numberOf(extractEntity(entities, 'ProductWarehouse').StockQuantity),
    hasSerialNumber: wholeOf(extractEntity(entities, 'Product').LotControl) === LotControlType.lotControl2,
  };
}
export type MaterialLine = ReturnType<typeof readMaterialLine>;

/** Whether the used quantity was entered, be it the stored one once more. */
export const isUseEntered = ({ changes }: Pick<RecordCheck, 'changes'>): boolean =>
  'ServiceLine.UsedQty' in changes;

/** Whether the technician sends back what was entered without a sign. */
export const isReturned = (check: Pick<RecordCheck, 'current' | 'changes'>): boolean =>
  takesReturns(extractEntity(check.current, 'ServiceLine')) &&
  readMaterialLine(check.current).usedQty > 0 &&
  isUseEntered(check);
