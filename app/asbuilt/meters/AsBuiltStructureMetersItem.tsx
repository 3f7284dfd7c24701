/*
 * Renders one meter's row from its record and the shared `MeterReadings`. The box shows the typed
 * text or, before any typing, the last reading; each change goes up through `onEnter`, and the
 * fault message is asked for anew at every render.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { joinedLine } from '../tree/structureTree';
import type { MeterReadings } from './MeterReadings';
import { usageOf } from './meterReadingRules';

export interface MetersItemProps {
  meter: EntityRecord;
  readings: MeterReadings;
  onEnter: (meter: EntityRecord, reading: string) => void;
}

/** One meter, with its last reading and the box for a new one. */
export function AsBuiltStructureMetersItem({ meter, readings, onEnter }: MetersItemProps) {
  const { LastMeterReadingDATE: date } = meter;
  // Becomes false when the record has no date as number or text. The `|| undefined` below turns
  // that into a missing part of the line.
  const lastRead =
    (typeof date === 'number' || typeof date === 'string') &&
    DateUtils.utcDateTimeToLocalDateTime(date, 1, '', true);
  return (
    <section className="asbuilt-meter">
      <h2>{joinedLine(meter.Position, meter.ComponentProductNo, meter.ComponentSerialNumber)}</h2>
      <p className="note">{joinedLine(meter.MeterValueSinceNew, lastRead || undefined)}</p>
      <Textbox
        type="number"
        allowDecimal
        required
        maxLength={12}
        label={joinedLine(meter.MeterIdentifier, meter.Description)}
        value={readings.readingOf(meter)}
        errorMessage={readings.messageOf(meter)}
        onValueChange={(reading) => onEnter(meter, reading)}
      >
        <span className="note">{usageOf(meter)}</span>
      </Textbox>
    </section>
  );
}
