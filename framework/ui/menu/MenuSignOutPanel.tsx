import './MenuSignOutPanel.css';
import { useEffect, useState } from 'react';
import { announce } from '../../actions/announce';
import { signinActionCreator } from '../../actions/signinActionCreator';
import { LocalCache } from '../../common/cache/LocalCache';
import { SyncStatuses } from '../../common/constants/syncStatuses';
import { getSyncStatusTranslation, OfflineSyncStatus } from '../../common/utils/OfflineSyncStatus';
import { eventEmitter } from '../../core/eventEmitter';
import { ConfirmDialog } from '../kit/dialogs/ConfirmDialog';
import { listen } from '../kit/follow';
import { Icon } from '../kit/icons/Icon';
import { text } from '../kit/text';
import { useIsServerUsable } from '../kit/useIsOnline';

const { success, ongoing, failed } = OfflineSyncStatus;
const SIGNS: Readonly<Record<string, string>> = {
  [success]: 'success',
  [ongoing]: 'in-progress',
  [failed]: 'error',
};

/** Counts the technician's changes that the server does not have; undefined until that is known. */
function useUnsentCount(): number | undefined {
  const [count, setCount] = useState<number>();
  useEffect(() => {
    let isWanted = true;
    const read = async (): Promise<void> => {
      const unsent = await announce('MenuSignOutPanel - unsent', () =>
        LocalCache.getEntityCountByStatus(SyncStatuses.unsent),
      );
      if (isWanted && unsent.ok) setCount(unsent.result);
    };
    const readAgain = (): void => void read();
    readAgain();
    const end = listen(eventEmitter, {
      QM_SYNC_WITH_SUCCESS: readAgain,
      QM_SYNC_STOPPED_SINCE_ERROR: readAgain,
      QM_SYNC_STOPPED_SINCE_TIMEOUT: readAgain,
    });
    return () => {
      isWanted = false;
      end();
    };
  }, []);
  return count;
}

/** The foot of the menu: how the data stands, and the way out. Data counts as synced in both directions only. */
export function MenuSignOutPanel({ syncStatus, onSignOut }: { syncStatus: string; onSignOut: () => void }) {
  const unsentCount = useUnsentCount();
  const hidesSuccess = syncStatus === success && unsentCount !== 0;
  const sign = hidesSuccess ? 'pending' : SIGNS[syncStatus];
  const message = hidesSuccess
    ? unsentCount && `${unsentCount} ${text('Label_UnsubmittedTransactions', 'Unsubmitted transactions')}`
    : getSyncStatusTranslation(syncStatus);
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
  const changesStay = text(
    'MessageBox_SignOutKeepsChanges',
    'Unsent changes stay on this device until you have signed in again.',
  );
  const lockedOut = text(
    'MessageBox_SignOutWithoutNetwork',
    'You cannot sign in again until there is a network.',
  );
  async function signOut(): Promise<void> {
    onClose();
    await signinActionCreator.signOut();
    signOutDone?.();
  }
  return (
    <ConfirmDialog
      title={text('Label_ConfirmationTitle', 'Confirmation')}
      message={text('MessageBox_SignOut', 'Sign out?')}
      subMessage={isServerUsable ? changesStay : `${lockedOut} ${changesStay}`}
      primaryButtonText={text('Button_SignOut', 'Sign out')}
      onPrimaryButtonClick={() => void signOut()}
      onConfirmDialogClose={onClose}
    />
  );
}
