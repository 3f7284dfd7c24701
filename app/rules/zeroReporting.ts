// Whether ticking a material line as complete reports that nothing of it was used. Such a line is saved as closed.
import { ServiceLineUtils } from 'tavrin-common/api/ServiceLineUtils';
import { ServiceLineStatus, ServiceLineTypes } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { ISSUED_BY_PICK_LIST, PICK_LIST_CONFIRMED } from 'tavrin-common/common/validation/awaitedMaterial';

/** The issue methods that report a used quantity of zero for a line of type 0. */
const REPORTING_ZERO: readonly number[] = [4, 6];

const whole = ParseUtils.parseInt;

const isCompletedUnused = (line: EntityRecord, wasComplete: unknown): boolean =>
  whole(wasComplete) === 0 && whole(line.IsComplete) === 1 && ParseUtils.parseFloat(line.UsedQty) === 0;

/** `wasComplete` is `IsComplete` of the line as it was loaded. A line that was loaded with null there does not count. */
export const isMaterialLineType0WithZeroReporting = (line: EntityRecord, wasComplete?: unknown): boolean =>
  wasComplete !== null &&
  isCompletedUnused(line, wasComplete) &&
  whole(line.LineType) === ServiceLineTypes.Material_LineType_0 &&
  REPORTING_ZERO.includes(whole(line.IssueMethod));

const isPickedAndConfirmed = (line: EntityRecord): boolean =>
  ServiceLineUtils.isMaterial(line.LineType) &&
  whole(line.IssueMethod) === ISSUED_BY_PICK_LIST &&
  whole(line.LineStatus) === ServiceLineStatus.ReqPickList &&
  whole(line.PickingStatus) === PICK_LIST_CONFIRMED;

/** Whether a material line of any type reports zero: one of type 0, or one whose picking list is confirmed. */
export const isMaterialWithZeroReporting = (line: EntityRecord, wasComplete?: unknown): boolean =>
  isMaterialLineType0WithZeroReporting(line, wasComplete) ||
  (isCompletedUnused(line, wasComplete) && isPickedAndConfirmed(line));
