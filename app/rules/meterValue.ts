import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { extractEntity, type Finding, futureDate, type Rule, refuse, timeOf } from './RecordCheck';

const refuseDecimals = (table: string): Finding =>
  refuse('MessageBox_QuantityInvalidOnDecimals', undefined, `${table}.LastMeterReadingValue`);

/** A meter of usage 0 is a counter, which never goes back. */
const isCounter = (usage: unknown): boolean => !StringUtils.isNull(usage) && Number(usage) === 0;

const countsBackwards: Rule = ({ current, table, previousReading }) => {
  if (!isCounter(extractEntity(current, 'MeterIdentifierExtended').MeterUsage)) return undefined;
  const meter = extractEntity(current, table);
  const reading = ParseUtils.parseFloat(meter.LastMeterReadingValue);
  const field = `${table}.LastMeterReadingValue`;
  if (reading < ParseUtils.parseFloat(meter.MeterValueSinceNew))
    return refuse('MessageBox_MeterReadingInvalidMeterUsage0', undefined, field);
  return reading < Number.parseFloat(String(previousReading))
    ? refuse(
        'MessageBox_MeterReadingInvalidValue',
        'New meter reading value is less than the last meter reading value.',
        field,
      )
    : undefined;
};

const precedesLog: Rule = ({ current, table }) => {
  const { LastMeterReadingDATE, MeterSinceNewLogDATE } = extractEntity(current, table);
  return (timeOf(LastMeterReadingDATE) || 0) < timeOf(MeterSinceNewLogDATE)
    ? refuse('MessageBox_MeterReadingDatevsLastMeterReadingDate', undefined, `${table}.LastMeterReadingDATE`)
    : undefined;
};

/** Checks a new reading of an equipment's meter, or of a meter in its as-built structure. */
export const validateMeter: Rule = (check) => {
  const { current, table } = check;
  const reading = String(extractEntity(current, table).LastMeterReadingValue ?? '');
  if (reading.split('.').length > 2) return refuseDecimals(table);
  const allowed = ParseUtils.parseInt(extractEntity(current, 'MeterIdentifierExtended').NumberOfDecimals);
  return (
    countsBackwards(check) ??
    futureDate(check, table, 'LastMeterReadingDATE') ??
    precedesLog(check) ??
    (StringUtils.decimalPlaces(reading) > allowed ? refuseDecimals(table) : undefined)
  );
};
