import { ServiceLineStatus, ServiceLineTypes } from 'tavrin-common/common/constants';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import {
  ISSUED_BY_PICK_LIST,
  isOrdered,
  PICK_LIST_CONFIRMED,
} from 'tavrin-common/common/validation/awaitedMaterial';
import { validateMaterial } from 'tavrin-common/common/validation/materialRules';
import { readMaterialLine } from './materialLine';
import { extractEntity } from './RecordCheck';

/** The line types whose used quantity is held against what was picked. */
const PICKED_TYPES: readonly number[] = [
  ServiceLineTypes.Material_LineType_0,
  ServiceLineTypes.Material_LineType_1,
  ServiceLineTypes.Material_LineType_3,
];

const keyOf = (value: unknown): string | null => (value ? String(value) : null);

/** Gives the text that keeps a material line out of the cart and the cache, or null. */
export function validateFromWarehouseInput(entities: EntityMap): string | null {
  const line = readMaterialLine(entities);
  const { lineType, lineStatus, issueMethod, usedQty, reportedPickQty, wholeOrderedQty, stockQuantity } =
    line;
  return validateMaterial({
    issueMethod,
    lineType,
    lineStatus,
    usedQty,
    reportedPickQty,
    serviceLineWarehouseId: keyOf(extractEntity(entities, 'ServiceLine').WarehouseID),
    serviceLineAddressFromWarehouseId: keyOf(extractEntity(entities, 'ServiceLineAddress').FromWarehouseID),
    reportedPickQtyisForChecking:
      PICKED_TYPES.includes(lineType) &&
      issueMethod === ISSUED_BY_PICK_LIST &&
      line.pickingStatus < PICK_LIST_CONFIRMED &&
      lineStatus === ServiceLineStatus.ReqPickList,
    // Nobody knows the numbers of pieces that are still to be ordered.
    isSerializedItem:
      !isOrdered(extractEntity(entities, 'ServiceLine')) &&
      line.hasSerialNumber &&
      wholeOrderedQty > 0 &&
      stockQuantity > 0 &&
      wholeOrderedQty !== stockQuantity,
  });
}
