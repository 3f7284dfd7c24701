/*
 * Shows the signed-in user with a picture or initials, opens the settings, and offers the offline
 * switch where the application has one. The user and the picture come from two stores. The switch
 * draws its position from the connection, not from a state of its own, so a tap changes the mode
 * and the panel then follows what useIsOnline reports.
 */
import './MenuUserPanel.css';
import { useState } from 'react';
import { appDoes } from '../../common/facts/application';
import { personName } from '../../common/facts/names';
import type { CrmUser } from '../../common/records/session';
import { zelk } from '../../core/zelk';
import { CRMUserStore } from '../../stores/CRMUserStore';
import { SigninStore } from '../../stores/SigninStore';
import { IconButton } from '../kit/buttons/IconButton';
import { SwitchToggle } from '../kit/fields/SwitchToggle';
import { useStore } from '../kit/follow';
import { Icon } from '../kit/icons/Icon';
import { useLook } from '../kit/layout/UISwitcher';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { useIsOnline } from '../kit/useIsOnline';
import type { SettingsDialog } from '../settings/SettingsDialog';

function workOffline(isOffline: boolean): void {
  // The mode is set before the network is asked about, so the check below runs with the choice
  // already lifted. Switching offline mode on never shows the notice.
  zelk.setOfflineMode(isOffline);
  // The switch stays on, and that wants a reason.
  if (!isOffline && !zelk.isOnline())
    ToastActionCreator.displayToast(
      text('MessageBox_NoNetwork', 'There is no network. The app goes online when it is back.'),
    );
}

/** Who is signed in, the way to the settings, and working offline by choice. */
export function MenuUserPanel() {
  const user: CrmUser | undefined = useStore(SigninStore, (store) => store.getCurrentUser()?.user);
  const isOnline = useIsOnline();
  const look = useLook();
  // Holds the dialog's component itself, and undefined means closed. React calls a function given
  // to a setter, so the component has to be wrapped in another function to be stored rather than
  // run.
  const [Settings, setSettings] = useState<typeof SettingsDialog>();
  const openSettings = async (): Promise<void> => {
    // The dialog's code is loaded on the first tap; later taps get the module that is already
    // loaded.
    const settings = await import('../settings/SettingsDialog');
    setSettings(() => settings.SettingsDialog);
  };
  // Saving and closing both end here, and clearing the component takes the dialog off the page.
  const closeSettings = (): void => setSettings(undefined);
  return (
    <div className="crm-user-profile in-hand">
      <Picture user={user} />
      <p>
        <b>{personName(user)}</b>
        <span className="note">{user?.EMail}</span>
      </p>
      <IconButton
        source={look === 'modern' ? '#icon-settings-filled' : '#icon-settings'}
        label={text('Label_Settings', 'Settings')}
        onClick={() => void openSettings()}
      />
      {appDoes('hasOfflineSwitch') && (
        <SwitchToggle
          label={
            isOnline || zelk.isOfflineByChoice()
              ? text('Label_OfflineMode', 'Offline Mode')
              : text('Label_OfflineWithoutNetwork', 'Offline: no network')
          }
          isOn={!isOnline}
          onChange={workOffline}
        />
      )}
      {Settings && <Settings onSave={closeSettings} onClose={closeSettings} />}
    </div>
  );
}

/**
 * Falls back in steps: the stored picture, then the initials, then a general icon. A user with the
 * first name "Ann" and no surname gets "A".
 */
function Picture({ user }: { user?: CrmUser }) {
  const picture = useStore(CRMUserStore, (store) => store.getProfilePic(user?.PrimaryKey ?? ''));
  if (picture) return <img className="photo" src={`data:image/jpg;base64,${picture}`} alt="" />;
  const initials = [user?.FirstName, user?.Surname].map((name) => name?.charAt(0) ?? '').join('');
  // Hidden from screen readers, since the full name stands as text beside it.
  return (
    <span className="photo" aria-hidden="true">
      {initials || <Icon source="#icon-user-profile" />}
    </span>
  );
}
