// What is entered as used of a part, over a quantity that the office has not booked yet, says how much was used in all. So does
// what is given back, a quantity below 0.
// Beside it stands what the technician read then, so that nothing counts twice if the office has booked the first quantity by
// the time the second one leaves.
import type { ReplacedUse } from '../../core/types';
import type { EntityUpload } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';
import { openQuantity } from './lineQuantities';

export const replacedUseOf = ({ linkEntityParams }: Pick<EntityUpload, 'linkEntityParams'>) =>
  linkEntityParams?.replacedUse as ReplacedUse | undefined;

/** How much of an entered quantity the office has booked since, now that it calls so much of the line reported. */
export const bookedSince = ({ unbooked, booked }: ReplacedUse, reportedQty: unknown): number =>
  unbooked < 0
    ? Math.max(unbooked, -openQuantity(booked, reportedQty))
    : Math.min(unbooked, openQuantity(reportedQty, booked));

/**
 * Whether the used quantity of a line is this device's last report, and the office is still to book it: just that is missing.
 * Where more was booked before, the line alone does not tell.
 */
export function isToBeBooked(change: EntityUpload, usedQty: unknown, reportedQty: unknown): boolean {
  const replaced = replacedUseOf(change);
  if (!replaced) return false;
  const inAll = replaced.booked + ParseUtils.parseFloat(change.entityMap?.ServiceLine?.UsedQty);
  const used = ParseUtils.parseFloat(usedQty);
  const missing = used < 0 ? -openQuantity(reportedQty, inAll) : openQuantity(inAll, reportedQty);
  return missing !== 0 && missing === used;
}
