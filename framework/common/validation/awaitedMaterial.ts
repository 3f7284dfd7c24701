import { isPartType, ServiceLineStatus, ServiceLineTypes } from '../constants';
import { getString } from '../facts/texts';
import type { EntityRecord } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';

/** The issue method of material that is fetched by a picking list. */
export const ISSUED_BY_PICK_LIST = 1;
/** The picking status of a list that the warehouse has confirmed. */
export const PICK_LIST_CONFIRMED = 60;

/** Requirements that the warehouse has not picked yet, whether stock is reserved for them or not. */
const AWAITED: readonly number[] = [ServiceLineStatus.ReqNotAlloc, ServiceLineStatus.ReqAlloc];

/** Whether a line of material still waits for the warehouse. Nothing of it can be reported before. */
export const isAwaited = (lineStatus: unknown): boolean => AWAITED.includes(ParseUtils.parseInt(lineStatus));

/** Whether the warehouse is still picking a line. Nothing of it can be reported before its list is confirmed. */
export const isBeingPicked = ({ IssueMethod, LineStatus, PickingStatus }: EntityRecord): boolean =>
  ParseUtils.parseInt(IssueMethod) === ISSUED_BY_PICK_LIST &&
  ParseUtils.parseInt(LineStatus) === ServiceLineStatus.ReqPickList &&
  ParseUtils.parseInt(PickingStatus) !== PICK_LIST_CONFIRMED;

/** Whether the warehouse still has to bring or pick a line. */
export const isStillToCome = (line: EntityRecord): boolean =>
  isAwaited(line.LineStatus) || isBeingPicked(line);

/** Whether a part comes from no stock within reach: it is bought, or another warehouse sends it. */
export function isOrdered({ LineType }: EntityRecord): boolean {
  const type = ParseUtils.parseInt(LineType);
  return isPartType(type) && type !== ServiceLineTypes.Material_LineType_0;
}

/** Says why awaited material cannot be reported, and who knows how it goes on. */
export const awaitedText = (...productNumbers: readonly unknown[]): string =>
  getString(
    'MessageBox_MaterialAwaited',
    'Still to come from the warehouse: {0}. Ask the office when it comes, or whether you can delete it.',
    productNumbers.join(', '),
  );
