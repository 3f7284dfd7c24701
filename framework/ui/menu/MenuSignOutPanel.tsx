/*
 * Shows the state of the data at the foot of the menu and asks before signing out. The panel joins
 * two sources: the sync status from its owner and the count of unsent changes, which it follows
 * itself. Its button merely calls the owner, while the question, a component of its own, does the
 * signing out.
 */
import './MenuSignOutPanel.css';
import { useEffect, useState } from 'react';
import { signinActionCreator } from '../../actions/signinActionCreator';
import { noConnectionText } from '../../common/device/noConnectionText';
import { getSyncStatusTranslation, OfflineSyncStatus } from '../../common/utils/OfflineSyncStatus';
import { zelk } from '../../core/zelk';
import { ConfirmDialog } from '../kit/dialogs/ConfirmDialog';
import { Icon } from '../kit/icons/Icon';
import { text } from '../kit/text';
import { useIsServerUsable } from '../kit/useIsOnline';
import { followUnsentCount } from './unsentCount';

const { success, ongoing, failed, offline } = OfflineSyncStatus;
/**
 * A status without an entry, such as offline, gets the class is-resting and the neutral icon
 * instead.
 */
const SIGNS: Readonly<Record<string, string>> = {
  [success]: 'success',
  [ongoing]: 'in-progress',
  [failed]: 'error',
};

/** The foot of the menu: how the data stands, and the way out. Data counts as synced in both directions only. */
export function MenuSignOutPanel({ syncStatus, onSignOut }: { syncStatus: string; onSignOut: () => void }) {
  // Undefined until the first count arrives, which is not the same as 0.
  const [unsentCount, setUnsentCount] = useState<number | string>();
  useEffect(() => followUnsentCount(setUnsentCount), []);
  // A successful sync counts as finished only at exactly 0. While the count is undefined the sign
  // is already pending, but the message stays empty, so neither icon nor text appears.
  const isWaiting = syncStatus === success && unsentCount !== 0;
  const sign = isWaiting ? 'pending' : SIGNS[syncStatus];
  // The device may have a network on which nothing answers.
  const state =
    syncStatus === offline && zelk.isOnline() ? noConnectionText() : getSyncStatusTranslation(syncStatus);
  const count = unsentCount && text('Label_UnsentCount', '{0} unsubmitted transactions', unsentCount);
  // The pattern swaps a closing full stop for one, or adds it where it is missing, so "Offline"
  // and "Offline." both become "Offline. 3 unsubmitted transactions".
  const offlineState = count ? `${state.replace(/\.?$/, '.')} ${count}` : state;
  // With 3 unsent changes a successful sync shows just the count, and offline shows the state and
  // the count. Any other status leaves the count out.
  const message = isWaiting ? count : syncStatus === offline ? offlineState : state;
  return (
    <footer className="sign-out-panel">
      <p role="status" className={`sync-status is-${sign ?? 'resting'}`}>
        {message && (
          <>
            <Icon source={`#icon-${sign ?? 'emptyerrorloading'}`} />
            {message}
          </>
        )}
      </p>
      <button type="button" className="btn-secondary" onClick={onSignOut}>
        {text('Button_SignOut', 'Sign out')}
      </button>
    </footer>
  );
}

export function SignOutQuestion({ onClose, signOutDone }: { onClose: () => void; signOutDone?: () => void }) {
  const isServerUsable = useIsServerUsable();
  // Nobody could sign in again while the app works offline by choice.
  const changesStay = zelk.isOfflineByChoice()
    ? text(
        'MessageBox_SignOutEndsOfflineMode',
        'Signing out ends offline mode. Unsent changes stay on this device. They can be sent once you have signed in again.',
      )
    : text(
        'MessageBox_SignOutKeepsChanges',
        'Unsent changes stay on this device. They can be sent once you have signed in again.',
      );
  // Put before the note on unsent changes only while the server cannot be used.
  const needsOffice = text(
    'MessageBox_SignOutWithoutNetwork',
    'You can sign in again only once the office can be reached.',
  );
  // The question closes before the sign-out begins, so it does not stay open during the wait. If
  // signing out rejects, signOutDone is not called.
  async function signOut(): Promise<void> {
    onClose();
    await signinActionCreator.signOut();
    signOutDone?.();
  }
  return (
    <ConfirmDialog
      title={text('Label_ConfirmationTitle', 'Confirmation')}
      message={text('MessageBox_SignOut', 'Sign out?')}
      subMessage={isServerUsable ? changesStay : `${needsOffice} ${changesStay}`}
      primaryButtonText={text('Button_SignOut', 'Sign out')}
      onPrimaryButtonClick={() => void signOut()}
      onConfirmDialogClose={onClose}
    />
  );
}
