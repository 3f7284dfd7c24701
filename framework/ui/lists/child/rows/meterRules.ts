import { RowLinks } from '../../../../common/constants';
import { IsFeatureEnabled } from '../../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../../common/records/lists';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { faultOfCounter, lastReadingIn } from '../../../../common/validation/meterReading';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { textIn, valueIn } from './cells';

export const METER_DECIMALS = 'MeterIdentifierExtended.NumberOfDecimals';

/** What is wrong with the reading that was typed into a meter's row. */
export function meterMessage(layout: FilterLayoutResponse, row: ChildRow, typed: string): string | undefined {
  const table = layout.RowLink === RowLinks.asBuiltMeterReading ? 'AsBuiltStructureMeters' : 'EquipmentMeter';
  const decimals = textIn(row, METER_DECIMALS);
  const meter = {
    usage: valueIn(row, 'MeterIdentifierExtended.MeterUsage'),
    sinceNew: valueIn(row, `${table}.MeterValueSinceNew`),
    last: lastReadingIn(layout, row.filterRow, table),
  };
  if (!typed || typed.split('.').length > 2) return text('MessageBox_QuantityInvalidOnDecimals');
  const fault = faultOfCounter(typed, meter, 'Label_MeterReadingInvalidMeterUsage0');
  if (fault) return fault;
  if (Number(typed) === 0 && !IsFeatureEnabled('MandatoryMeterReading'))
    return text('Label_CannotBeNullOrZero');
  if (decimals && StringUtils.decimalPlaces(typed) > ParseUtils.parseInt(decimals))
    return text('MessageBox_QuantityInvalidOnDecimals');
  return undefined;
}
