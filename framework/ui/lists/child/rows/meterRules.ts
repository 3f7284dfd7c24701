import { RowLinks } from '../../../../common/constants';
import { IsFeatureEnabled } from '../../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../../common/records/lists';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { textIn } from './cells';

export const METER_DECIMALS = 'MeterIdentifierExtended.NumberOfDecimals';

const inHundredths = (value: string): number => Number(ParseUtils.parseFloat(value).toFixed(2));

/** What is wrong with the reading that was typed into a meter's row. */
export function meterMessage(layout: FilterLayoutResponse, row: ChildRow, typed: string): string | undefined {
  const table = layout.RowLink === RowLinks.asBuiltMeterReading ? 'AsBuiltStructureMeters' : 'EquipmentMeter';
  const sinceNew = textIn(row, `${table}.MeterValueSinceNew`);
  const decimals = textIn(row, METER_DECIMALS);
  // An actual meter counts up from its first day; a relative one tells what was added.
  const isActual = textIn(row, 'MeterIdentifierExtended.MeterUsage') === text('Actual_Meter', 'Actual meter');

  if (!typed || typed.split('.').length > 2) return text('MessageBox_QuantityInvalidOnDecimals');
  if (isActual && sinceNew && inHundredths(sinceNew) > inHundredths(typed))
    return text('Label_MeterReadingInvalidMeterUsage0');
  if (Number(typed) === 0 && !IsFeatureEnabled('MandatoryMeterReading'))
    return text('Label_CannotBeNullOrZero');
  if (decimals && StringUtils.decimalPlaces(typed) > ParseUtils.parseInt(decimals))
    return text('MessageBox_QuantityInvalidOnDecimals');
  return undefined;
}
