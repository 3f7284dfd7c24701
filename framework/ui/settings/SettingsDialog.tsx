/*
 * Shows the settings as switches and fields that edit a SettingsForm, and applies them when Save
 * is pressed. Each control hands its new value to form.change, and the next render reads it back
 * from form.choices, so Cancel needs no undoing: it merely calls onClose. Saving first checks for
 * refused fields, then tells the owner, then lets the form store and apply everything. A switch
 * whose feature is not enabled is left out, and its choice then stays as it was read.
 */
import { FeatureConstants } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import { SelectedAccountsLocalStorage } from '../../common/storage/SelectedAccountsLocalStorage';
import { Dialog } from '../kit/dialogs/Dialog';
import { returnToRefused } from '../kit/fields/returnToRefused';
import { SwitchToggle } from '../kit/fields/SwitchToggle';
import { useModel } from '../kit/follow';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { useIsOnline } from '../kit/useIsOnline';
import { DownloadChoices } from './DownloadChoices';
import { LogSettings } from './LogSettings';
import { SettingsForm } from './SettingsForm';

export interface SettingsDialogProps {
  /** Called before the changes are applied. */
  onSave: () => void;
  onClose: () => void;
}

/**
 * Takes the rejection of form.save, which arrives after the owner was told of the save. Whatever
 * could be applied stays applied, hence "some settings" in the message.
 */
function saveFailed(error: unknown): void {
  LoggerUtils.error(`[SettingsDialog] ${error}`);
  ToastActionCreator.displayToast(
    text('MessageBox_SettingsNotSaved', 'Some settings could not be saved. Try again.'),
    undefined,
    'error',
  );
}

/** The settings of the signed-in user. */
export function SettingsDialog({ onSave, onClose }: SettingsDialogProps) {
  const form = useModel(() => new SettingsForm());
  const isOnline = useIsOnline();
  const { choices, hasDownloads } = form;
  // Only an application that chooses downloads waits here, until its date range and menus are
  // read. The return must stay below the hooks, since React needs them to run in the same order on
  // each render.
  if (!form.isReady) return null;

  function save(): void {
    // A refused entry, such as a retention of 1.5 days, gets the focus back, and neither onSave
    // nor the form runs.
    if (returnToRefused()) return;
    onSave();
    // Not awaited: changed switches take effect before this call returns, while storing goes on
    // and may still fail.
    form.save().catch(saveFailed);
  }
  return (
    <Dialog
      title={text('Label_Settings', 'Settings')}
      onDismiss={onClose}
      buttons={[
        { text: text('Button_Cancel', 'Cancel'), click: onClose },
        {
          text: text(hasDownloads ? 'Button_Save' : 'Label_Save', 'Save'),
          click: save,
          isPrimary: true,
          disabled: hasDownloads && (!isOnline || SelectedAccountsLocalStorage.retrieveDLState() !== 0),
        },
      ]}
    >
      {IsFeatureEnabled(FeatureConstants.NewUiAndEnhancedUxForMobile) && (
        <SwitchToggle
          label={text('Label_UseClassicView', 'Use classic view')}
          isOn={choices.isClassic}
          onChange={(isClassic) => form.change({ isClassic })}
        />
      )}
      {IsFeatureEnabled(FeatureConstants.DeviceRegionalSettings) && (
        <SwitchToggle
          label={text(
            'Label_UseQuilletLocaleSettings',
            'Use locale {0} from quillet settings',
            form.localeName,
          )}
          isOn={choices.usesServerLocale}
          onChange={(usesServerLocale) => form.change({ usesServerLocale })}
        />
      )}
      {IsFeatureEnabled(FeatureConstants.DeviceTimezoneSettings) && (
        <SwitchToggle
          label={text(
            'Label_UseQuilletTimezoneSettings',
            'Use time zone {0} from quillet settings',
            DateUtils.getTimezoneFromQuillet(),
          )}
          isOn={choices.usesServerTimeZone}
          onChange={(usesServerTimeZone) => form.change({ usesServerTimeZone })}
        />
      )}
      {hasDownloads && <DownloadChoices form={form} />}
      <LogSettings
        isTrace={choices.isTrace}
        onTraceChange={(isTrace) => form.change({ isTrace })}
        retention={choices.logRetention}
        onRetentionChange={(logRetention) => form.change({ logRetention })}
      />
    </Dialog>
  );
}
