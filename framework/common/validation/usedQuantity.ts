// What stands as used in the row of a line of material, and what a quantity that is entered over it means.
import type { ReplacedUse } from '../../core/types';
import { RowLinks } from '../constants';
import { isUnsentStatus } from '../constants/syncStatuses';
import { isClosedStatus, isLastUseReported } from '../entities/lineQuantities';
import { getString } from '../facts/texts';
import { getValueFromFilterRow } from '../lists/rowValues';
import { getTransactionStatusInfo } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { EntityRecord } from '../records/uploads';
import { isNumeric, ParseUtils } from '../utils/ParseUtils';
import { sumOfQuantities } from './materialRules';

type Maybe<T> = T | null | undefined;

type Column = 'LineStatus' | 'ReportedQty' | 'UsedQty';

/** Reads a line's row, or the record as its form has loaded it: the office may have booked more since the list was read. */
const readerOf =
  (layout: Maybe<FilterLayoutResponse>, row: Maybe<FilterRow>, loaded?: EntityRecord) =>
  (column: Column): unknown =>
    loaded?.[column] ?? getValueFromFilterRow(layout, row, `ServiceLine.${column}`);

/** The quantity that was reported last and is not booked yet: another one takes its place. Undefined when there is none. */
export function unbookedUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): number | undefined {
  const [read, ofRow] = [readerOf(layout, row, loaded), readerOf(layout, row)];
  const used = read('UsedQty');
  const change = row?.Changes?.['ServiceLine.UsedQty']; // a draft of another column hides that
  const isBookedSince = Number(read('ReportedQty')) !== Number(ofRow('ReportedQty'));
  const isNews = change === 'DRAFT' || (change === 'SENT' && !isBookedSince);
  const isBooked = !isNews && isLastUseReported(used, read('ReportedQty'));
  return isBooked || isClosedStatus(read('LineStatus')) || !isNumeric(used) ? undefined : Number(used);
}

/** What a quantity takes the place of that is entered now. It means what `hintOfUse` says of it, however late it leaves. */
export const replacedUse = (
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): ReplacedUse => ({
  unbooked: Math.max(0, unbookedUse(layout, row, loaded) ?? 0),
  booked: ParseUtils.parseFloat(readerOf(layout, row, loaded)('ReportedQty')),
});

/** What was reported as used and the office is still to book. What it has refused waits for the technician. */
function awaitedUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): number | undefined {
  const used = unbookedUse(layout, row, loaded);
  const isRefused = getTransactionStatusInfo(layout, row).status === 'error';
  return used && used > 0 && !isRefused ? used : undefined;
}

/** Whether a row of material shows a use that has left the device and the office is still to book. */
export const awaitsBooking = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  layout.RowLink === RowLinks.material &&
  !isUnsentStatus(row.CacheStatus) &&
  awaitedUse(layout, row) !== undefined;

/** Says what an entered quantity means beside the one that stands there. Nothing was used before: nothing is to be said. */
export function hintOfUse(
  layout: Maybe<FilterLayoutResponse>,
  row: Maybe<FilterRow>,
  loaded?: EntityRecord,
): string | undefined {
  const read = readerOf(layout, row, loaded);
  if (isClosedStatus(read('LineStatus')))
    return getString('Label_UseOfClosed', 'Done: what you enter goes back to the stock.');
  const used = unbookedUse(layout, row, loaded);
  const booked = ParseUtils.parseFloat(read('ReportedQty'));
  if (used === undefined && booked > 0)
    return getString('Label_UsedAndBooked', '{0} is booked already. Enter only what was used since.', booked);
  const awaited = awaitedUse(layout, row, loaded);
  if (!awaited) return undefined;
  const oneMore = sumOfQuantities(awaited, 1);
  return getString('Label_UsedBefore', '{0} is reported already. Used 1 more? Enter {1}.', awaited, oneMore);
}
