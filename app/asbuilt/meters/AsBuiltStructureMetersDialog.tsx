import './AsBuiltStructureMetersDialog.css';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';
import { joinedLine } from '../tree/structureTree';
import type { MeterReadings } from './MeterReadings';
import { meterIdOf, usageOf } from './meterReadingRules';

export interface MetersDialogProps {
  readings: MeterReadings;
  onEnter: (meter: EntityRecord, reading: string) => void;
  onSave: () => void;
  onCancel: () => void;
}

/** Asks for fresh readings of the main equipment's meters. */
export const AsBuiltStructureMetersDialog = (props: MetersDialogProps) => (
  <ModalDialog
    name="asbuilt-meters"
    title={text('Label_AsBuiltMeterReading', 'As-Built Meter Readings')}
    disableCloseOverlayOnClick
    onClose={props.onCancel}
    secondaryButtonText={text('Button_Cancel')}
    primaryButtonText={text('Label_Save')}
    disablePrimaryButton={!props.readings.hasEntries}
    onPrimaryButtonClick={props.onSave}
    content={props.readings.meters.map((meter) => (
      <AsBuiltStructureMetersItem key={meterIdOf(meter)} meter={meter} {...props} />
    ))}
  />
);

function AsBuiltStructureMetersItem({
  meter,
  readings,
  onEnter,
}: MetersDialogProps & { meter: EntityRecord }) {
  const { LastMeterReadingDATE: date } = meter;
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

/** Says why the readings were not saved. */
export const AsBuiltStructureMetersMessageDialog = (props: {
  messageList: readonly string[];
  onClose: () => void;
}) => (
  <MessageDialog
    type="error"
    title={text('Label_ErrorTitle')}
    buttons={[{ text: text('Button_Ok', 'OK'), isPrimary: true, click: props.onClose }]}
    onDismiss={props.onClose}
  >
    {props.messageList.map((message) => (
      <p key={message}>{message}</p>
    ))}
  </MessageDialog>
);
