/*
 * Lets the user say which server to connect to, by typing, scanning a code or choosing a picture
 * of one, together with the log level and two optional ticks for the next sign-in. The state lives
 * in a ConnectionSettings model: the controls call its change, scan and readPicture, and the
 * render shows what it holds. Save button and form submit both end in model.save, which closes the
 * dialog through onDialogClose once everything is stored. With isOrrexapi the address is read-only
 * and comes from a code.
 */
import { useRef } from 'react';
import { IconButton } from '../kit/buttons/IconButton';
import { Dialog } from '../kit/dialogs/Dialog';
import { Checkbox } from '../kit/fields/Checkbox';
import { Textbox } from '../kit/fields/Textbox';
import { useModel } from '../kit/follow';
import { text } from '../kit/text';
import { LogSettings } from '../settings/LogSettings';
import { type ConnectionPresets, ConnectionSettings } from './ConnectionSettings';

/** Texts that are left out come from the string table. */
export interface ConnectionSettingDialogProps extends ConnectionPresets {
  /** Single sign-on: the address comes with a code only. */
  isOrrexapi: boolean;
  onDialogClose: () => void;
  dialogTitle?: string;
  serverUrlDescription?: string;
  primaryButtonText?: string;
  secondaryButtonText?: string;
  reloadCheckBoxText?: string;
  clearUserDataCheckBoxText?: string;
}

/**
 * The named props are taken out first, so that presets holds just the ConnectionPresets. A preset
 * wins over the stored setting unless it is undefined: isReloadChecked false leaves the box
 * unticked even where "TRUE" is stored.
 */
export function ConnectionSettingDialog({
  isOrrexapi,
  onDialogClose,
  dialogTitle = text('Label_ConnectionSettings', 'Connection Settings'),
  serverUrlDescription = text('Label_ServerURLDescription', 'Server URL to connect to.'),
  primaryButtonText = text('Label_Save', 'Save'),
  secondaryButtonText = text('Button_Cancel', 'Cancel'),
  reloadCheckBoxText = text('Label_RetriggerBaseDataLoading', 'Reload base data upon sign in.'),
  clearUserDataCheckBoxText = text('Label_ClearUserData', 'Clear the user data upon sign in.'),
  ...presets
}: ConnectionSettingDialogProps) {
  const model = useModel(() => new ConnectionSettings(isOrrexapi, onDialogClose, presets));
  // The stored settings are read asynchronously; showing the fields earlier would present an empty
  // address as if none were set.
  if (!model.isLoaded) return null;
  return (
    <Dialog
      title={dialogTitle}
      onDismiss={onDialogClose}
      buttons={[
        { text: secondaryButtonText, click: onDialogClose },
        {
          text: primaryButtonText,
          // The promise can be dropped, because save catches storage errors itself and reports
          // them in a toast.
          click: () => void model.save(),
          isPrimary: true,
          disabled: !model.canSave,
        },
      ]}
    >
      <form
        className="connection-setting-form"
        autoCapitalize="none"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          // A submit does not pass through the Save button and its disabled state; save checks
          // canSave again for this reason.
          void model.save();
        }}
      >
        <Textbox
          name="connection-setting-endpoint"
          label={serverUrlDescription}
          placeholder={isOrrexapi ? undefined : 'https://'}
          inputMode="url"
          required
          readonly={isOrrexapi}
          value={model.endpointUrl}
          errorMessage={model.error}
          onValueChange={(endpointUrl) => model.change({ endpointUrl })}
        >
          <IconButton
            source="#icon-barcode"
            className="scan-button"
            label={text('Label_ScanQRCode', 'Scan a QR code')}
            onClick={() => void model.scan()}
          />
          <PictureButton onChoose={(picture) => void model.readPicture(picture)} />
        </Textbox>
        {isOrrexapi && !model.endpointUrl && (
          <p className="note">
            {text('Label_ScanCodeOfAdministrator', 'Scan the QR code that your administrator gave you.')}
          </p>
        )}
      </form>
      {(model.offersReload || model.offersClearing) && (
        <div>
          {model.offersReload && (
            <Checkbox
              controlName="reload-checkbox"
              label={reloadCheckBoxText}
              value={model.reloadsBaseData}
              onValueChange={(reloadsBaseData) => model.change({ reloadsBaseData })}
            />
          )}
          {model.offersClearing && (
            <Checkbox
              controlName="reload-clear"
              label={clearUserDataCheckBoxText}
              value={model.clearsUserData}
              onValueChange={(clearsUserData) => model.change({ clearsUserData })}
            />
          )}
        </div>
      )}
      <LogSettings isTrace={model.isTrace} onTraceChange={(isTrace) => model.change({ isTrace })} />
    </Dialog>
  );
}

/**
 * A visible button that stands in for a hidden file input, whose own look cannot be styled like
 * the other icons.
 */
function PictureButton({ onChoose }: { onChoose: (picture: File) => void }) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <IconButton
        source="#icon-insert-image"
        label={text('Label_ReadQRCodeFromPicture', 'Read a QR code from a picture')}
        onClick={() => input.current?.click()}
      />
      <input
        ref={input}
        type="file"
        accept="image/*"
        hidden
        onChange={({ currentTarget }) => {
          // Has to be read before the value is cleared, as clearing also empties the list of
          // files.
          const picture = currentTarget.files?.[0];
          currentTarget.value = ''; // so that the same picture can be chosen again
          // No file is there when the choice was cancelled.
          if (picture) onChoose(picture);
        }}
      />
    </>
  );
}
