/*
 * Holds a meter reading against its counter, its dates and the decimals its meter takes, and gives
 * the first finding or undefined. The rules read the record from the table named in the check, so
 * one set serves both kinds of meter. Their order decides which message is shown when several
 * apply: the counter comes before the dates, and surplus decimals come last.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { faultOfCounter } from 'tavrin-common/common/validation/meterReading';
import {
  extractEntity,
  type Finding,
  futureDate,
  type Rule,
  refuse,
  timeOf,
  withFigures,
} from './RecordCheck';

const refuseDecimals = (table: string, allowed: number): Finding =>
  withFigures(
    refuse('MessageBox_QuantityInvalidOnDecimals', undefined, `${table}.LastMeterReadingValue`),
    allowed,
  );

const countsBackwards: Rule = ({ current, table, previousReading: last }) => {
  const { LastMeterReadingValue, MeterValueSinceNew: sinceNew } = extractEntity(current, table);
  const usage = extractEntity(current, 'MeterIdentifierExtended').MeterUsage;
  const text = faultOfCounter(
    LastMeterReadingValue,
    { usage, sinceNew, last },
    'MessageBox_MeterReadingInvalidMeterUsage0',
  );
  return text ? { kind: 'error', text, columns: [`${table}.LastMeterReadingValue`] } : undefined;
};

/**
 * Rounding up keeps the suggested time from falling before the log: 61,000 ms becomes 120,000,
 * while 60,000 stays.
 */
const MINUTE_MS = 60_000;
/** The first full minute from that time on: no field takes the seconds. */
const firstChoice = (time: number): unknown =>
  DateUtils.utcDateTimeToLocalDateTime(Math.ceil(time / MINUTE_MS) * MINUTE_MS, 1);

const precedesLog: Rule = ({ current, table }) => {
  const { LastMeterReadingDATE, MeterSinceNewLogDATE } = extractEntity(current, table);
  // A reading date that gives no time counts as 0, and so precedes a log time above 0. Equal times
  // pass.
  return (timeOf(LastMeterReadingDATE) || 0) < timeOf(MeterSinceNewLogDATE)
    ? withFigures(
        refuse(
          'MessageBox_MeterReadingDatevsLastMeterReadingDate',
          undefined,
          `${table}.LastMeterReadingDATE`,
        ),
        firstChoice(timeOf(MeterSinceNewLogDATE)),
      )
    : undefined;
};

/** Checks a new reading of an equipment's meter, or of a meter in its as-built structure. */
export const validateMeter: Rule = (check) => {
  const { current, table } = check;
  const reading = String(extractEntity(current, table).LastMeterReadingValue ?? '');
  const allowed = ParseUtils.parseInt(extractEntity(current, 'MeterIdentifierExtended').NumberOfDecimals);
  // Text such as "1.2.3" splits into three parts and is refused here, before the counter rule
  // reads it.
  if (reading.split('.').length > 2) return refuseDecimals(table, allowed);
  return (
    countsBackwards(check) ??
    futureDate(check, table, 'LastMeterReadingDATE') ??
    precedesLog(check) ??
    (StringUtils.decimalPlaces(reading) > allowed ? refuseDecimals(table, allowed) : undefined)
  );
};
