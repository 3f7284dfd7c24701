// What stands as used in the row of a line of material, and what a quantity that is entered over it means.
import { isClosedStatus, isLastUseReported } from '../entities/lineQuantities';
import { getString } from '../facts/texts';
import { getValueFromFilterRow } from '../lists/rowValues';
import { getTransactionStatusInfo } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { isNumeric, ParseUtils } from '../utils/ParseUtils';
import { sumOfQuantities } from './materialRules';

type Maybe<T> = T | null | undefined;

/** The quantity that was reported last and is not booked yet: another one takes its place. Undefined when there is none. */
export function unbookedUse(layout: Maybe<FilterLayoutResponse>, row: Maybe<FilterRow>): number | undefined {
  const read = (column: 'LineStatus' | 'ReportedQty' | 'UsedQty') =>
    getValueFromFilterRow(layout, row, `ServiceLine.${column}`);
  const used = read('UsedQty');
  const isNews = row?.Changes?.['ServiceLine.UsedQty'] !== undefined; // a draft of another column hides that
  const isBooked = !isNews && isLastUseReported(used, read('ReportedQty'));
  return isBooked || isClosedStatus(read('LineStatus')) || !isNumeric(used) ? undefined : Number(used);
}

/** Says what an entered quantity means beside the one that stands there. Nothing was used before: nothing is to be said. */
export function hintOfUse(layout: Maybe<FilterLayoutResponse>, row: Maybe<FilterRow>): string | undefined {
  const read = (column: 'LineStatus' | 'ReportedQty') =>
    getValueFromFilterRow(layout, row, `ServiceLine.${column}`);
  if (isClosedStatus(read('LineStatus')))
    return getString('Label_UseOfClosed', 'Done: what you enter goes back to the stock.');
  const used = unbookedUse(layout, row);
  const booked = ParseUtils.parseFloat(read('ReportedQty'));
  if (used === undefined && booked > 0)
    return getString('Label_UsedAndBooked', '{0} is booked already. Enter only what was used since.', booked);
  const isRefused = getTransactionStatusInfo(layout, row).status === 'error';
  if (!used || used < 0 || isRefused) return undefined;
  const oneMore = sumOfQuantities(used, 1);
  return getString('Label_UsedBefore', '{0} is reported already. Used 1 more? Enter {1}.', used, oneMore);
}
