/*
 * Builds the dialog that collects meter readings, and the message that lists why a save was
 * refused. The entries live in the `MeterReadings` object that is passed in; the dialog reads from
 * it and reports typing, saving, skipping and cancelling through callbacks. Which buttons stand
 * beside Save depends on whether readings are mandatory for the picked transaction.
 */
import './AsBuiltStructureMetersDialog.css';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import type { ModalDialogProps } from 'tavrin-common/ui/kit/dialogs/dialogTypes';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { AsBuiltStructureMetersItem } from './AsBuiltStructureMetersItem';
import type { MeterReadings } from './MeterReadings';
import { areReadingsMandatory, meterIdOf } from './meterReadingRules';

export interface MetersDialogProps {
  /**
   * Handed on to every meter's row together with `onEnter`, as all the props are spread there.
   */
  readings: MeterReadings;
  onEnter: (meter: EntityRecord, reading: string) => void;
  /**
   * Can be reached as soon as one meter has an entry. Whether the others may stay empty is decided
   * in `MeterReadings.save`, not by the button.
   */
  onSave: () => void;
  onCancel: () => void;
  onSkip: () => void;
}

/** Cancelling closes the dialog. Where the readings may be left out, a third button says so. */
const buttonsBesideSave = ({ readings, onSkip }: MetersDialogProps): Partial<ModalDialogProps> => {
  const cancel = text('Button_Cancel');
  // With mandatory readings there is no way to skip: the second button only cancels, and `onSkip`
  // is not connected at all.
  if (areReadingsMandatory(readings.picked.transactionCode)) return { secondaryButtonText: cancel };
  // Here skipping takes the second place and cancelling moves to the third.
  return {
    secondaryButtonText: text('Button_WithoutReadings', 'Skip readings'),
    onSecondaryButtonClick: onSkip,
    tertiaryButtonText: cancel,
    onTertiaryButtonClick: () => undefined, // `onClose` follows
  };
};

/** Asks for fresh readings of the main equipment's meters. */
export const AsBuiltStructureMetersDialog = (props: MetersDialogProps) => (
  <ModalDialog
    name="asbuilt-meters"
    title={text('Label_AsBuiltMeterReading', 'As-Built Meter Readings')}
    disableCloseOverlayOnClick
    onClose={props.onCancel}
    {...buttonsBesideSave(props)}
    primaryButtonText={text('Label_Save')}
    disablePrimaryButton={!props.readings.hasEntries}
    onPrimaryButtonClick={props.onSave}
    content={
      <>
        <p className="note">
          {text('MessageBox_EnterReadingAgain', 'A reading that has not changed has to be entered again.')}
        </p>
        {props.readings.meters.map((meter) => (
          <AsBuiltStructureMetersItem key={meterIdOf(meter)} meter={meter} {...props} />
        ))}
      </>
    }
  />
);

/** Says why the readings were not saved. */
export const AsBuiltStructureMetersMessageDialog = (props: {
  /**
   * Each text is also its paragraph's React key, so the messages have to differ from one another.
   */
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
