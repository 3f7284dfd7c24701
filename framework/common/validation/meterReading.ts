// What every new reading of a meter is held against, wherever it is typed.
import type { ReportedMeterReading } from '../cache/meterReadings';
import { getString } from '../facts/texts';
import { getValueOfNamedColumn } from '../lists/rowValues';
import { refusedIn } from '../lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { ParseUtils } from '../utils/ParseUtils';
import { StringUtils } from '../utils/StringUtils';

export interface Meter {
  readonly usage: unknown;
  /** What it has counted since it was new, as the office knows it. */
  readonly sinceNew: unknown;
  /** The office's last reading; null where that isn't known, or is no bound. */
  readonly last: unknown;
}

/** A meter of usage 0 is a counter, which never goes back. */
const isCounter = ({ usage }: Meter): boolean => usage != null && Number(usage) === 0;

const inHundredths = (value: unknown): number => Math.round(ParseUtils.parseFloat(value) * 100);

/** Says what a counter's reading falls behind. The text for the total since new has a key in each place. */
export function faultOfCounter(reading: unknown, meter: Meter, sinceNewKey: string): string | undefined {
  const isBelow = (other: unknown) => inHundredths(reading) < inHundredths(other);
  if (!isCounter(meter)) return undefined;
  if (isBelow(meter.sinceNew)) {
    const total = ParseUtils.parseFloat(meter.sinceNew);
    return StringUtils.getCompositeString(getString(sinceNewKey), [total]) ?? undefined;
  }
  return isBelow(meter.last)
    ? getString(
        'MessageBox_MeterReadingInvalidValue',
        'New meter reading value is less than the last meter reading value.',
      )
    : undefined;
}

/**
 * Gives the last reading from the meter's row. Where that is one's own, it may be a slip, and the one before counts
 * (`withReadingBefore`). One that the office has refused is no bound.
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

const READING = 'EquipmentMeter.LastMeterReadingValue';

/**
 * Notes in a meter's row what it stood at before the reading that may still be corrected: one that the office doesn't have yet,
 * or that was taken on this job. Readings of other jobs bind, also while they wait on the device.
 */
export function withReadingBefore(
  layout: FilterLayoutResponse,
  row: FilterRow,
  readings: readonly ReportedMeterReading[],
  jobId: string,
): FilterRow {
  const last = Number(getValueOfNamedColumn(layout, row, READING));
  const isOfJob = ({ ServiceAssignmentID }: ReportedMeterReading): boolean =>
    StringUtils.equalsIgnoreCase(ServiceAssignmentID, jobId);
  const ofMeter = readings.filter(({ EquipmentMeterID }) =>
    StringUtils.equalsIgnoreCase(EquipmentMeterID, row.PrimaryKey),
  );
  const isOwn = ofMeter.some((reading) => isOfJob(reading) && Number(reading.ReadingValue) === last);
  if (!isOwn && !(row.Before && READING in row.Before)) return row;
  // A reading above the last one was a slip: the office has overruled it.
  const others = ofMeter
    .filter((reading) => !isOfJob(reading))
    .map(({ ReadingValue }) => Number(ReadingValue))
    .filter((value) => value <= last);
  const before = Math.max(Number(row.Before?.[READING] ?? 0), ...others);
  return { ...row, Before: { ...row.Before, [READING]: before } };
}
