// What is entered as used of a part, over a quantity that the office has not booked yet, says how much was used in all. So does
// what is given back, a quantity below 0.
// Beside it stands what the technician read then, so that nothing counts twice if the office has booked the first quantity by
// the time the second one leaves.
import type { ReplacedUse } from '../../core/types';
import type { EntityUpload } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';
import { openQuantity, sumOfQuantities } from './lineQuantities';

export const replacedUseOf = ({ linkEntityParams }: Pick<EntityUpload, 'linkEntityParams'>) =>
  linkEntityParams?.replacedUse as ReplacedUse | undefined;

/** How much is used in all. */
export const inAll = ({ unbooked, booked }: ReplacedUse): number => sumOfQuantities(booked, unbooked);

/**
 * What stands there once a quantity is entered. One that goes the other way than the last takes the place of nothing: with 5 used
 * and 2 given back, 3 count beside what is used then. `reported` is what the office calls reported by that time.
 */
export const enteredOver = (before: ReplacedUse, entered: number, reported = before.reported): ReplacedUse =>
  entered * before.unbooked < 0
    ? { unbooked: entered, booked: inAll(before), reported }
    : { ...before, unbooked: entered };

/** What a quantity took the place of, where only a rest of it was left as it was sent: the other part was booked before. */
export const beforeRest = (replaced: ReplacedUse, entered: number, rest: number): ReplacedUse => ({
  ...replaced,
  booked: sumOfQuantities(replaced.booked, entered, -rest),
});

/** What a change's used quantity takes the place of, where the line has only the rest for it that was left as it was sent. */
export function replacedByRest(change: EntityUpload, rest: unknown): ReplacedUse | undefined {
  const replaced = replacedUseOf(change);
  if (!replaced) return undefined;
  const entered = ParseUtils.parseFloat(change.entityMap?.ServiceLine?.UsedQty);
  return beforeRest(replaced, entered, ParseUtils.parseFloat(rest));
}

/** How much of an entered quantity the office has booked since, now that it calls so much of the line reported. */
export function bookedSince({ unbooked, booked, reported }: ReplacedUse, reportedQty: unknown): number {
  // With 5 used and 2 given back, 5 counts as booked though the office may still have to book it.
  if (reported === ParseUtils.parseFloat(reportedQty)) return 0;
  return unbooked < 0
    ? Math.max(unbooked, -openQuantity(booked, reportedQty))
    : Math.min(unbooked, openQuantity(reportedQty, booked));
}

/** What is left to book of a quantity that took the place of `replaced`, now that the office calls so much of the line reported. */
export const leftToBook = (replaced: ReplacedUse, entered: number, reportedQty: unknown): number =>
  sumOfQuantities(entered, -bookedSince(enteredOver(replaced, entered), reportedQty));

/**
 * What the office is still to book of a line's used quantity, if that is this device's last report, as it was entered or as it
 * has left: 0 where the technician has said that none was used. Undefined once it is booked, or is another's report. Where more
 * was booked before, the line alone does not tell.
 */
export function toBeBooked(change: EntityUpload, usedQty: unknown, reportedQty: unknown): number | undefined {
  const replaced = replacedUseOf(change);
  if (!replaced) return undefined;
  const entered = ParseUtils.parseFloat(change.entityMap?.ServiceLine?.UsedQty);
  const used = ParseUtils.parseFloat(usedQty);
  if (!entered) return used ? undefined : 0;
  const left = leftToBook(replaced, entered, reportedQty);
  return left && [left, entered].includes(used) ? left : undefined;
}
