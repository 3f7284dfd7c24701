import { RowLinks } from '../../../../common/constants';
import { IsFeatureEnabled } from '../../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../../common/records/lists';
import { isPlainNumber, ParseUtils } from '../../../../common/utils/ParseUtils';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { doubtAboutReading, faultOfCounter, lastReadingIn } from '../../../../common/validation/meterReading';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { textIn, valueIn } from './cells';

export const METER_DECIMALS = 'MeterIdentifierExtended.NumberOfDecimals';

const tableOf = ({ RowLink }: FilterLayoutResponse) =>
  RowLink === RowLinks.asBuiltMeterReading ? 'AsBuiltStructureMeters' : 'EquipmentMeter';

function faultOf(layout: FilterLayoutResponse, row: ChildRow, typed: string, last: unknown) {
  const usage = valueIn(row, 'MeterIdentifierExtended.MeterUsage');
  const sinceNew = valueIn(row, `${tableOf(layout)}.MeterValueSinceNew`);
  const usualLeast = lastReadingIn(layout, row.filterRow, tableOf(layout));
  return faultOfCounter(typed, { usage, sinceNew, last, usualLeast }, 'Label_MeterReadingInvalidMeterUsage0');
}

/**
 * Warns of a reading below `last`, by default the one that the row shows, also where that waits on the device, and of one far
 * above the office's. The meter may have been replaced, or the last reading a slip: the technician decides.
 */
export function meterWarning(
  layout: FilterLayoutResponse,
  row: ChildRow,
  typed: string,
  last = valueIn(row, `${tableOf(layout)}.LastMeterReadingValue`),
): string | undefined {
  if (faultOf(layout, row, typed, last))
    return text(
      'Label_MeterReadingBelowLast',
      'Less than the last reading. Save it only if that one was wrong.',
    );
  return doubtAboutReading(typed, lastReadingIn(layout, row.filterRow, tableOf(layout)));
}

/** What is wrong with the reading that was typed into a meter's row. */
export function meterMessage(layout: FilterLayoutResponse, row: ChildRow, typed: string): string | undefined {
  const decimals = textIn(row, METER_DECIMALS);
  const refused = text('MessageBox_QuantityInvalidOnDecimals', undefined, decimals || 0);
  if (!isPlainNumber(typed)) return refused;
  const fault = faultOf(layout, row, typed, null);
  if (fault) return fault;
  if (Number(typed) === 0 && !IsFeatureEnabled('MandatoryMeterReading'))
    return text('Label_CannotBeNullOrZero');
  return decimals && StringUtils.decimalPlaces(typed) > ParseUtils.parseInt(decimals) ? refused : undefined;
}
