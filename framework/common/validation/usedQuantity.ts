// What stands as used in the row of a line of material, and what a quantity that is entered over it means.
import type { ReplacedUse } from '../../core/types';
import { isPartType, RowLinks } from '../constants';
import { isUnsentStatus } from '../constants/syncStatuses';
import {
  isClosedStatus,
  isLastUseReported,
  isOrderedBack,
  sumOfQuantities,
  takesReturns,
} from '../entities/lineQuantities';
import { countedBeside, quantityFor, usedBeside } from '../entities/replacedUse';
import { getString } from '../facts/texts';
import { getValueFromFilterRow } from '../lists/rowValues';
import { isRefusedRow } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { EntityRecord } from '../records/uploads';
import { isNumeric, ParseUtils } from '../utils/ParseUtils';
import { writtenNumber } from '../utils/writtenNumber';

type Maybe<T> = T | null | undefined;

type Column = 'LineStatus' | 'LineType' | 'Qty' | 'ReportedQty' | 'UsedQty';

/** Reads a line's row, or the record as its form has loaded it: the office may have booked more since the list was read. */
const readerOf =
  (layout: Maybe<FilterLayoutResponse>, row: Maybe<FilterRow>, loaded?: EntityRecord) =>
  (column: Column): unknown =>
    loaded?.[column] ?? getValueFromFilterRow(layout, row, `ServiceLine.${column}`);

/**
 * The quantity that was reported last and is not booked yet. Undefined when there is none. Of what a finished line gives back,
 * below 0, only this device knows that it is not booked.
 */
function lastReport(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): number | undefined {
  const [read, ofRow] = [readerOf(layout, row, loaded), readerOf(layout, row)];
  const used = read('UsedQty');
  const change = row?.Changes?.['ServiceLine.UsedQty']; // a draft of another column hides that
  const isBookedSince = Number(read('ReportedQty')) !== Number(ofRow('ReportedQty'));
  const isNews = change === 'DRAFT' || (change === 'SENT' && !isBookedSince);
  const isBooked =
    !isNews && (isClosedStatus(read('LineStatus')) || isLastUseReported(used, read('ReportedQty')));
  return isBooked || !isNumeric(used) ? undefined : Number(used);
}

/** The same of an open line, where another quantity takes its place. */
export const unbookedUse: typeof lastReport = (layout, row, loaded) =>
  isClosedStatus(readerOf(layout, row, loaded)('LineStatus')) ? undefined : lastReport(layout, row, loaded);

/** What a quantity takes the place of that is entered now. It means what `hintOfUse` says of it, however late it leaves. */
export const replacedUse = (
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): ReplacedUse => {
  const unbooked = lastReport(layout, row, loaded);
  const before = unbooked === undefined ? undefined : row?.ReplacedUse;
  const reported = ParseUtils.parseFloat(readerOf(layout, row, loaded)('ReportedQty'));
  const counted = before ? countedBeside(before, unbooked ?? 0, reported) : { booked: reported, reported };
  return { unbooked: unbooked ?? 0, ...counted };
};

const isUnsent = (row: Maybe<FilterRow>): boolean => row?.Changes?.['ServiceLine.UsedQty'] === 'DRAFT';

/** What the last quantity takes the place of, which has not left yet or was refused. */
function usedBefore(...line: Parameters<typeof replacedUse>): ReplacedUse {
  const booked = ParseUtils.parseFloat(readerOf(...line)('ReportedQty'));
  return line[1]?.ReplacedUse ?? { unbooked: 0, booked };
}

/** How much was used by what the office has been told and has not refused, booked or not. The stock lacks so much. */
export function toldUse(...line: Parameters<typeof replacedUse>): number {
  const [layout, row] = line;
  const isTaken = !isUnsent(row) && !isRefusedRow(layout, row);
  const { unbooked, booked } = (isTaken ? replacedUse : usedBefore)(...line);
  return sumOfQuantities(booked, unbooked);
}

/**
 * Gives what is reported of an entered quantity, and what that takes the place of at the office. One that goes the other way than
 * the last counts beside that: if the last one has not left yet, both are reported as one. A refused one does not count: whoever
 * has forgotten its sign enters the same number.
 */
export function reportOfUse(
  entered: number,
  ...line: Parameters<typeof replacedUse>
): { readonly used: number; readonly replaced: ReplacedUse } {
  const [layout, row] = line;
  const [replaced, before] = [replacedUse(...line), usedBefore(...line)];
  const hasRefused = isRefusedRow(layout, row);
  if (entered * replaced.unbooked >= 0 || !(hasRefused || isUnsent(row))) return { used: entered, replaced };
  const beside = hasRefused ? toldUse(...line) : usedBeside(replaced, entered);
  return { used: quantityFor(sumOfQuantities(beside, entered), before), replaced: before };
}

/**
 * What the office is still to book as used or, below 0, as given back; 0 for nothing. What it has refused waits for the
 * technician.
 */
function awaitedUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): number {
  return isRefusedRow(layout, row) ? 0 : (lastReport(layout, row, loaded) ?? 0);
}

/** Whether a row of material shows a use or a return that has left the device and the office is still to book. */
export const awaitsBooking = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  layout.RowLink === RowLinks.material && !isUnsentStatus(row.CacheStatus) && awaitedUse(layout, row) !== 0;

/**
 * Says how much of a part was used in all, and what of that went back. The line itself has what was entered last, and reads the
 * same before and after the office has booked it.
 */
export function usedInAll(layout: Maybe<FilterLayoutResponse>, row: Maybe<FilterRow>): string {
  const read = readerOf(layout, row);
  const last = ParseUtils.parseFloat(read('UsedQty'));
  const { unbooked, booked } = replacedUse(layout, row);
  const left = sumOfQuantities(booked, unbooked);
  // The office may not say what it has booked.
  if (last >= 0 && !isOrderedBack({ LineType: read('LineType'), Qty: read('Qty') }))
    return writtenNumber(Math.max(last, left));
  const used = sumOfQuantities(left, -last);
  return used > 0
    ? getString('Label_PartlyGivenBack', '{0}, of which given back: {1}', used, -last)
    : getString('Label_GivenBack', 'Given back: {0}', Math.max(-last, -left));
}

/** Whether something can only go back of the line. */
function takesOnlyReturns(...line: Parameters<typeof replacedUse>): boolean {
  const read = readerOf(...line);
  return takesReturns({ LineStatus: read('LineStatus'), LineType: read('LineType'), Qty: read('Qty') });
}

/** Says what an entered quantity means that goes back to the stock; nothing where neither the line nor its last report does. */
export function hintOfReturn(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): string | undefined {
  const awaited = awaitedUse(layout, row, loaded);
  if (awaited < 0)
    return takesOnlyReturns(layout, row, loaded)
      ? getString('Label_ReturnedBefore', '{0} goes back already. If more does, enter all of it.', -awaited)
      : getString(
          'Label_GivenBackBefore',
          '{0} goes back already. Gave back 1 more? Enter {1}. Used 1 more? Enter 1.',
          -awaited,
          sumOfQuantities(awaited, -1),
        );
  return isClosedStatus(readerOf(layout, row, loaded)('LineStatus'))
    ? getString('Label_UseOfClosed', 'Done: what you enter goes back to the stock.')
    : undefined;
}

/** Says what an entered quantity means beside the one that stands there. Nothing was used before: nothing is to be said. */
export function hintOfUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): string | undefined {
  const awaited = awaitedUse(layout, row, loaded);
  if (awaited < 0 && !takesOnlyReturns(layout, row, loaded))
    return getString('Label_UsedAfterReturn', '{0} goes back already. Used 1 more? Enter 1.', -awaited);
  const ofReturn = hintOfReturn(layout, row, loaded);
  if (ofReturn) return ofReturn;
  const read = readerOf(layout, row, loaded);
  const used = unbookedUse(layout, row, loaded);
  const { booked } = replacedUse(layout, row, loaded);
  if (used === undefined && booked > 0)
    return getString('Label_UsedAndBooked', '{0} is booked already. Enter only what was used since.', booked);
  if (awaited <= 0) return undefined;
  const oneMore = sumOfQuantities(awaited, 1);
  const entered =
    sumOfQuantities(booked, oneMore) > ParseUtils.parseFloat(read('Qty'))
      ? getString('Label_AllUsedBefore', '{0} is entered already.', awaited)
      : getString('Label_UsedBefore', '{0} is entered already. Used 1 more? Enter {1}.', awaited, oneMore);
  return booked > 0
    ? `${getString('Label_BookedBefore', '{0} is booked. On top of that,', booked)} ${entered}`
    : entered;
}

/** The name of a quantity that can only go back. It stands with a line of which something may have been used before. */
export const labelOfReturn = (): string => getString('Label_GiveBack', 'Give back');

/** Whether the used quantity in the form of a line can only go back. Of a cost, none does. */
export const isFormOfReturn = (line: EntityRecord): boolean =>
  isPartType(ParseUtils.parseInt(line.LineType)) && takesReturns(line);

/** What already goes back of a part, without a sign. The office is still to book it, or has refused it. */
export const unbookedReturn = (...given: Parameters<typeof replacedUse>): number =>
  Math.max(0, -replacedUse(...given).unbooked);

/** Says that more is to go back of a part than was used. Only the technician and the office know why. */
export function hintOfMoreThanUsed(returned: number, replaced: ReplacedUse): string | undefined {
  const used = usedBeside(replaced, -returned);
  return used > 0 && returned > used
    ? getString('MessageBox_MoreThanUsed', 'Only {0} was used of it.', used)
    : undefined;
}
