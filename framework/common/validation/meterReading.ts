// What every new reading of a meter is held against, wherever it is typed.
import { getString } from '../facts/texts';
import { getValueOfNamedColumn } from '../lists/rowValues';
import { refusedIn } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { ParseUtils } from '../utils/ParseUtils';

export interface Meter {
  readonly usage: unknown;
  /** What it has counted since it was new, as the office knows it. */
  readonly sinceNew: unknown;
  /** The office's last reading; null where that isn't known, or is no bound. */
  readonly last: unknown;
  /** The office's last reading where that is no bound: whoever is refused enters at least that. */
  readonly usualLeast?: unknown;
}

/** A meter of usage 0 is a counter, which never goes back. */
const isCounter = ({ usage }: Meter): boolean => usage != null && Number(usage) === 0;

const inHundredths = (value: unknown): number => Math.round(ParseUtils.parseFloat(value) * 100);

/** Says what a counter's reading falls behind. The text for the total since new has a key in each place. */
export function faultOfCounter(reading: unknown, meter: Meter, sinceNewKey: string): string | undefined {
  const isBelow = (other: unknown) => inHundredths(reading) < inHundredths(other);
  if (!isCounter(meter)) return undefined;
  if (isBelow(meter.sinceNew)) {
    const least = Math.max(ParseUtils.parseFloat(meter.sinceNew), ParseUtils.parseFloat(meter.usualLeast));
    return getString(sinceNewKey, undefined, least);
  }
  return isBelow(meter.last)
    ? getString(
        'MessageBox_MeterReadingInvalidValue',
        'New meter reading value is less than the last meter reading value.',
        ParseUtils.parseFloat(meter.last),
      )
    : undefined;
}

/** What speaks against a reading far above the last one: a digit too many. It may be right, so that it is asked about. */
export function doubtAboutReading(reading: unknown, last: unknown): string | undefined {
  const [read, before] = [ParseUtils.parseFloat(reading), ParseUtils.parseFloat(last)];
  return before > 0 && read >= 10 * before
    ? getString('Label_MeterReadingFarAbove', 'The last reading was {0}. Is {1} right?', before, read)
    : undefined;
}

/**
 * Gives the office's last reading from the meter's row. One's own reading that the office doesn't have yet, or has refused,
 * may be a slip, and is corrected to any other.
 */
export function lastReadingIn(
  layout: FilterLayoutResponse | null | undefined,
  row: FilterRow | null | undefined,
  table: string,
): unknown {
  const column = `${table}.LastMeterReadingValue`;
  if (refusedIn(layout, row).length) return null;
  return row?.Before && column in row.Before
    ? row.Before[column]
    : getValueOfNamedColumn(layout, row, column);
}
