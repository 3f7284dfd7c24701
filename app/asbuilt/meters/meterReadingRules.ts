import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { cardViewTextConversion } from 'tavrin-common/common/lists/cardText';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { isPlainNumber, ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { faultOfCounter } from 'tavrin-common/common/validation/meterReading';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';

export const meterIdOf = (meter: EntityRecord): string => String(meter.AsBuiltStructureMetersID);
export const usageOf = ({ MeterUsage }: EntityRecord): string =>
  MeterUsage == null ? '' : cardViewTextConversion('MeterIdentifierExtended.MeterUsage', 0, MeterUsage);

/** Whether every meter needs a reading before this kind of work. */
export const areReadingsMandatory = (code: AsBuiltTransactionCodes): boolean =>
  code === AsBuiltTransactionCodes.Remove
    ? SettingsStore.getMandatoryMeterReportBeforeRemove()
    : SettingsStore.getMandatoryMeterReportBeforeInstall();

const decimalsText = ({ NumberOfDecimals }: EntityRecord): string =>
  text('MessageBox_QuantityInvalidOnDecimals', undefined, NumberOfDecimals || 0);

type Rule = (value: string, meter: EntityRecord, isChanged: boolean) => string | false | undefined;

/** What can be wrong with a reading; the first that applies is said. */
const RULES: readonly Rule[] = [
  (value, meter) => !isPlainNumber(value) && decimalsText(meter),
  (value, { MeterUsage: usage, MeterValueSinceNew: sinceNew }) =>
    faultOfCounter(value, { usage, sinceNew, last: null }, 'Label_MeterReadingInvalidMeterUsage0'),
  (value, _, isChanged) =>
    isChanged &&
    Number(value) === 0 &&
    !IsFeatureEnabled('MandatoryMeterReading') &&
    text('Label_CannotBeNullOrZero'),
  // The number 0 sets no limit; the text "0" allows no decimals.
  (value, meter) =>
    Boolean(meter.NumberOfDecimals) &&
    StringUtils.decimalPlaces(value) > ParseUtils.parseInt(meter.NumberOfDecimals) &&
    decimalsText(meter),
];

/** What is wrong with a reading as typed, or with the last one while nothing is typed. Undefined: it is fine. */
export function readingFault(meter: EntityRecord, typed: string | undefined): string | undefined {
  const value = typed ?? meter.LastMeterReadingValue;
  if (value == null) return undefined; // a meter that was never read keeps nobody from saving the others
  for (const rule of RULES) {
    const fault = rule(String(value), meter, typed !== undefined);
    if (fault) return fault;
  }
  return undefined;
}
