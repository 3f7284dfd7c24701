// What was used of a part, as its line tells, and what a quantity that is entered over that means.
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
import { beforeRest, bookedSince, enteredOver, inAll, leftToBook } from '../entities/replacedUse';
import { getString } from '../facts/texts';
import { getValueFromFilterRow } from '../lists/rowValues';
import { isRefusedRow } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { EntityRecord } from '../records/uploads';
import { isNumeric, ParseUtils } from '../utils/ParseUtils';
import { writtenNumber } from '../utils/writtenNumber';

type Maybe<T> = T | null | undefined;

/** How much of a part was used. What was given back is below 0. */
export interface PartUse {
  /** The line's own columns. */
  readonly line: EntityRecord;
  /** What was entered last; undefined once the office has booked it. */
  readonly last: number | undefined;
  /** Whether the office has refused that. It may have refused something else of the line since, such as a remark. */
  readonly isRefused: boolean;
  /** All that was entered, also what was refused. The next quantity is entered over this. */
  readonly entered: ReplacedUse;
  /** What of it the office has been told and has not refused. The stock lacks so much. */
  readonly told: ReplacedUse;
}

const COLUMNS = ['LineStatus', 'LineType', 'Qty', 'ReportedQty', 'UsedQty'] as const;

/** Reads a line's row, or the record as its form has loaded it: the office may have booked more since the list was read. */
export function readPartUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): PartUse {
  const inRow = (column: (typeof COLUMNS)[number]) =>
    getValueFromFilterRow(layout, row, `ServiceLine.${column}`);
  const line = Object.fromEntries(COLUMNS.map((name) => [name, loaded?.[name] ?? inRow(name)]));
  const reported = ParseUtils.parseFloat(line.ReportedQty);
  const change = row?.Changes?.['ServiceLine.UsedQty']; // a draft of another column hides that
  const shown = ParseUtils.parseFloat(inRow('UsedQty'));
  const left = row?.ReplacedUse && leftToBook(row.ReplacedUse, shown, reported);
  // A form that is newer than its row may have the rest of what stands there, or all of it with a part booked since.
  const isLeft = Boolean(left) && [left, shown].includes(ParseUtils.parseFloat(line.UsedQty));
  const isBookedSince = reported !== ParseUtils.parseFloat(inRow('ReportedQty')) && !isLeft;
  const isNews = change === 'DRAFT' || (change === 'SENT' && !isBookedSince);
  // Of what a finished line gives back, only this device knows that it is not booked.
  const isBooked = !isNews && (isClosedStatus(line.LineStatus) || isLastUseReported(line.UsedQty, reported));
  const last = isBooked || !isNumeric(line.UsedQty) ? undefined : Number(line.UsedQty);
  const isRefused = !row?.IsUseTaken && isRefusedRow(layout, row);

  const booked = { unbooked: 0, booked: reported, reported };
  const replaced = last !== undefined && row?.ReplacedUse;
  const isRest = replaced && last === left;
  const before = (isRest ? beforeRest(replaced, shown, last) : replaced) || booked;
  const entered = enteredOver(before, last ?? 0, reported);
  const told = isRefused || change === 'DRAFT' ? before : entered;
  return { line, last, isRefused, entered, told };
}

/** Whether more goes back than was ever used, by what has not left this device yet. */
const isMistakenReturn = ({ entered, told }: PartUse): boolean => told !== entered && inAll(entered) < 0;

/** Whether what was entered last was refused or is a mistake. It counts for nothing beside what goes the other way. */
const isWrong = (use: PartUse): boolean => use.isRefused || isMistakenReturn(use);

/**
 * How much counts as used beside a quantity that is entered now. Whoever corrects the sign of a wrong one enters the same number.
 */
function usedBeside(use: PartUse, quantity: number): number {
  const { entered, told } = use;
  const isCorrected = isWrong(use) && quantity * entered.unbooked < 0;
  return isCorrected ? inAll(told) : enteredOver(entered, quantity).booked;
}

/** How much is used in all once a quantity is entered. */
export const usedWith = (use: PartUse, quantity: number): number =>
  sumOfQuantities(usedBeside(use, quantity), quantity);

/**
 * Gives what is reported of an entered quantity, and what that takes the place of at the office. One that goes the other way than
 * the last, which the office does not have, is reported as what makes as much in all.
 */
export function reportOfUse(
  quantity: number,
  use: PartUse,
): { readonly used: number; readonly replaced: ReplacedUse } {
  const { entered, told, line, isRefused } = use;
  if (told === entered || quantity * entered.unbooked >= 0) {
    // Of 1 in place of 3, and of 3 in place of 1, the office may have booked the 3: the refusal may be about either.
    const isToldLarger =
      told.unbooked * entered.unbooked >= 0 && Math.abs(told.unbooked) > Math.abs(entered.unbooked);
    return { used: quantity, replaced: isToldLarger ? told : entered };
  }
  // What it had booked by the time of the refusal was read. A change that waits keeps what it was entered over.
  const since = isRefused ? bookedSince(told, line.ReportedQty) : 0;
  const [unbooked, booked] = [sumOfQuantities(told.unbooked, -since), sumOfQuantities(told.booked, since)];
  const reported = since ? ParseUtils.parseFloat(line.ReportedQty) : told.reported;
  const used = sumOfQuantities(usedWith(use, quantity), -booked);
  const beside = used * unbooked < 0 ? unbooked : 0;
  return { used: sumOfQuantities(used, -beside), replaced: { unbooked, booked, reported } };
}

/** What the office is still to book; 0 for nothing. What it has refused waits for the technician. */
const awaitedIn = ({ isRefused, last = 0 }: PartUse): number => (isRefused ? 0 : last);

/** Whether a row of material shows a use or a return that has left the device and the office is still to book. */
export const awaitsBooking = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  layout.RowLink === RowLinks.material &&
  !isUnsentStatus(row.CacheStatus) &&
  awaitedIn(readPartUse(layout, row)) !== 0;

/**
 * Says how much of a part was used in all, and what of that went back. The line itself has what was entered last, and reads the
 * same before and after the office has booked it.
 */
export function usedInAll({ line, entered }: PartUse): string {
  const last = ParseUtils.parseFloat(line.UsedQty);
  const left = inAll(entered);
  // The office may not say what it has booked.
  if (last >= 0 && !isOrderedBack(line)) return writtenNumber(Math.max(last, left));
  const used = sumOfQuantities(left, -last);
  return used > 0
    ? getString('Label_PartlyGivenBack', '{0}, of which given back: {1}', used, -last)
    : getString('Label_GivenBack', 'Given back: {0}', Math.max(-last, -left));
}

const hintOfReplaced = (awaited: number): string =>
  getString('Label_AllUsedBefore', '{0} is entered already. Another number takes its place.', awaited);

/** Says what an entered quantity means that goes back to the stock; nothing where neither the line nor its last report does. */
export function hintOfReturn(use: PartUse): string | undefined {
  const awaited = awaitedIn(use);
  if (awaited < 0 && !takesReturns(use.line) && isMistakenReturn(use)) return hintOfReplaced(awaited);
  if (awaited < 0)
    return takesReturns(use.line)
      ? getString('Label_ReturnedBefore', '{0} goes back already. If more does, enter all of it.', -awaited)
      : getString(
          'Label_GivenBackBefore',
          '{0} goes back already. Gave back 1 more? Enter {1}. Used 1 more? Enter 1.',
          -awaited,
          sumOfQuantities(awaited, -1),
        );
  return isClosedStatus(use.line.LineStatus)
    ? getString('Label_UseOfClosed', 'Done: what you enter goes back to the stock.')
    : undefined;
}

/** Says what an entered quantity means beside the one that stands there. Nothing was used before: nothing is to be said. */
export function hintOfUse(use: PartUse): string | undefined {
  const { line, last, entered, told } = use;
  const { booked } = entered;
  const awaited = awaitedIn(use);
  if (entered.unbooked < 0 && !takesReturns(line) && isWrong(use) && inAll(told) > 0)
    return getString(
      'Label_UsedBeforeReturn',
      '{0} was used before. Enter only what was used since.',
      inAll(told),
    );
  if (awaited < 0 && !takesReturns(line) && !isMistakenReturn(use))
    return getString('Label_UsedAfterReturn', '{0} goes back already. Used 1 more? Enter 1.', -awaited);
  const ofReturn = hintOfReturn(use);
  if (ofReturn) return ofReturn;
  if (last === undefined && booked > 0)
    return getString('Label_UsedAndBooked', '{0} is booked already. Enter only what was used since.', booked);
  if (awaited <= 0) return undefined;
  const oneMore = sumOfQuantities(awaited, 1);
  const ofUse =
    sumOfQuantities(booked, oneMore) > ParseUtils.parseFloat(line.Qty)
      ? hintOfReplaced(awaited)
      : getString('Label_UsedBefore', '{0} is entered already. Used 1 more? Enter {1}.', awaited, oneMore);
  return booked > 0
    ? `${getString('Label_BookedBefore', '{0} is booked. On top of that,', booked)} ${ofUse}`
    : ofUse;
}

/** The name of a quantity that can only go back. It stands with a line of which something may have been used before. */
export const labelOfReturn = (): string => getString('Label_GiveBack', 'Give back');

/** Whether the used quantity in the form of a line can only go back. Of a cost, none does. */
export const isFormOfReturn = (line: EntityRecord): boolean =>
  isPartType(ParseUtils.parseInt(line.LineType)) && takesReturns(line);

/** Says that more is to go back of a part than was used. Only the technician and the office know why. */
export function hintOfMoreThanUsed(returned: number, use: PartUse): string | undefined {
  const used = usedBeside(use, -returned);
  return used > 0 && returned > used
    ? getString('MessageBox_MoreThanUsed', 'Only {0} was used of it.', used)
    : undefined;
}
