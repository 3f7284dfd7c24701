// The quantities of a service line, in one way for its form, its row in a list and the questions about it.
import { ServiceLineStatus, ServiceLineTypes } from '../constants';
import type { EntityRecord } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';

/** Adds quantities as they are written: 1.1 and 2.2 are 3.3, and binary numbers make a little more of them. */
export const sumOfQuantities = (...quantities: readonly number[]): number =>
  Number(quantities.reduce((sum, quantity) => sum + quantity, 0).toFixed(10));

/** What is open of a quantity. Rounded, or 0.3 less 0.1 would be 0.19999999999999998. */
export const openQuantity = (whole: unknown, reported: unknown): number =>
  Math.max(0, Number((ParseUtils.parseFloat(whole) - ParseUtils.parseFloat(reported)).toFixed(9)));

/**
 * Whether what the line calls reported has its last report in it. Before the office has booked that, nobody knows what is
 * open, and it would be reported twice. What goes back to the stock is a quantity below 0.
 */
export const isLastUseReported = (usedQty: unknown, reportedQty: unknown): boolean =>
  Math.abs(ParseUtils.parseFloat(usedQty)) <= Math.abs(ParseUtils.parseFloat(reportedQty));

export const isClosedStatus = (lineStatus: unknown): boolean =>
  ParseUtils.parseInt(lineStatus) === ServiceLineStatus.Closed;

/** Whether a part is needed less than none: it was ordered to go back to the stock. */
export const isOrderedBack = ({ LineType, Qty }: EntityRecord): boolean =>
  ParseUtils.parseInt(LineType) === ServiceLineTypes.Material_LineType_0 && ParseUtils.parseFloat(Qty) < 0;

/** Whether all that is entered of a line goes back to the stock. */
export const takesReturns = (line: EntityRecord): boolean =>
  isClosedStatus(line.LineStatus) || isOrderedBack(line);

/** The used quantity as it is reported: below 0 where it goes back. `|| 0` turns -0 into 0. */
export const signedUse = (usedQty: number, line: EntityRecord): number =>
  takesReturns(line) ? -Math.abs(usedQty) || 0 : usedQty;

/** Whether a cost has nothing to report. The quantity is cut to a whole number: less than one unit counts as nothing. */
export const isNoCost = (usedQty: unknown): boolean => ParseUtils.parseInt(usedQty) === 0;
