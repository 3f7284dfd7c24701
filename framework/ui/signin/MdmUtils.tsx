import { editHasEnded } from '../../actions/signin/editHasEnded';
import { signinActionCreator } from '../../actions/signinActionCreator';
import { LocalCache } from '../../common/cache/LocalCache';
import { EntitySyncStatus, MdmConstants, SettingsKeys } from '../../common/constants';
import { SyncStatuses } from '../../common/constants/syncStatuses';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { PluginUtils } from '../../common/device/PluginUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { OrrexApiSettings } from '../../common/records/session';
import { storedText } from '../../common/storage/LocalStore';
import { storedSecret } from '../../common/storage/SecretStore';
import { promiseDelay } from '../../common/utils/PromiseUtils';
import { environment } from '../../core/environment';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';
import { AlertMessageDialog } from '../kit/dialogs/AlertMessageDialog';
import { Dialog } from '../kit/dialogs/Dialog';
import { showDialog } from '../kit/dialogs/DialogHost';
import { ModalShell } from '../kit/dialogs/ModalShell';
import { BusyIndicator } from '../kit/notices/BusyIndicator';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { keepGateway, parseORREXAPISecret } from './gatewayCredentials';

const TOAST_MS = 5_000;
const BETWEEN_COUNTS_MS = 100;
/** Changes that are not sent by then wait on the device, as they always do. */
const SEND_TIMEOUT_MS = 60_000;

/** The configuration seen last. It holds the client's secret. */
const lastSeen = storedSecret(MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_CONFIGURATION);
const lastApplied = storedText(MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_ENDPOINT, '');
const debug = (decision: string): void => LoggerUtils.debug(`MDMUtils: ${decision}`);

/** Applies the managed configuration if it is new. Each counts once, unless the app was closed before it was applied. */
async function applyIfNew(): Promise<boolean> {
  const configuration = PluginUtils.getEmmAppConfig();
  const seen = JSON.stringify(configuration);
  const current = await SettingsService.getEndpointUrl();
  const usesGateway = (await SettingsService.getIsORREXAPI()) ?? true;
  const needsServer = usesGateway && !current;
  const isNew = seen !== (lastSeen.get() ?? '{}');
  if (!isNew && !needsServer) {
    debug('no changes from previous appConfiguration saved.');
    return false;
  }
  const json = Object.entries(configuration).find(([key]) =>
    key.includes(MdmConstants.MDM_KEY_MANAGED_SERVER),
  )?.[1];
  const isApplied =
    seen !== '{}' && (await moveToManagedServer(json ?? '', { current, usesGateway, needsServer, isNew }));
  await lastSeen.set(seen);
  return isApplied;
}

interface Connection {
  readonly current: string;
  readonly usesGateway: boolean;
  readonly needsServer: boolean;
  /** Whether this configuration has never been seen. */
  readonly isNew: boolean;
}

/** Moves to the configured server, unless the user has chosen one or it is in use already. Gives whether it did. */
async function moveToManagedServer(json: string, connection: Connection): Promise<boolean> {
  const { current, needsServer, isNew } = connection;
  if (current && current !== lastApplied.get()) {
    debug(`custom endpoint used. Previous endpoint saved from emm: ${lastApplied.get()}`);
    return false;
  }
  const gateway = parseORREXAPISecret(json);
  if (!gateway) {
    if (isNew) showInvalid();
    return false;
  }
  if (gateway.endpointUrl === lastApplied.get() && !needsServer) {
    debug('no change in configured endpoint');
    // A corrected record serves the next sign-in. One that stood there before may have given way to a scanned code.
    if (!lastSeen.get()?.includes(JSON.stringify(json))) await SettingsService.setORREXApiClientSecret(json);
    return false;
  }
  await editHasEnded();
  const isSignedIn = zelk.settings.peek(SettingsKeys.isLoggedIn) === '1';
  // He could not sign in again, nor send what waits. The next start tries again.
  if (isSignedIn && !ZelkUtils.isOnline()) throw new Error('the move to a new server needs a network');
  if (isSignedIn) {
    await tellUser(await sendChanges());
    debug('signing out user');
    // First of all: nothing of this user may go to the other server.
    ZelkUtils.setOffline(false);
    await signinActionCreator.signOut(true);
  }
  await storeServer(gateway, json, connection);
  if (!isSignedIn) {
    const message = current
      ? text('MessageBox_MdmConfigUpdatedSignedOut', 'Your administrator has set up the app anew')
      : text('MessageBox_MdmConfigSavedSignedOut', 'Your administrator has set up the app');
    const next = text('MessageBox_SignInNow', 'You can sign in now.');
    // First of all what it means to whoever reads it.
    ToastActionCreator.displayToast(`${next} ${message}.`, TOAST_MS);
  }
  return true;
}

async function storeServer(
  gateway: OrrexApiSettings,
  json: string,
  { current, usesGateway }: Connection,
): Promise<void> {
  const { endpointUrl } = gateway;
  // The next sign-in sees by it that the data are another server's.
  if (current) await SettingsService.setLastEndpointUrl(current);
  await keepGateway(gateway, json);
  if (usesGateway) await SettingsService.setEndpointUrl(endpointUrl);
  lastApplied.set(endpointUrl);
  LoggerUtils.info(`MDM: Endpoint ${endpointUrl} saved successfully.`);
}

/** Waits for the queued changes, and gives whether all have arrived. */
async function sendChanges(): Promise<boolean> {
  const message = text(
    'MessageBox_MdmConfigUpdateLoading',
    'Connection settings updated. Syncing all offline changes...',
  );
  const hide = showDialog(
    <ModalShell label={message}>
      <div className="common-modal-content">
        <BusyIndicator text={message} />
      </div>
    </ModalShell>,
  );
  try {
    const end = environment.now() + SEND_TIMEOUT_MS;
    while (
      ZelkUtils.isOnline() &&
      environment.now() < end &&
      (await LocalCache.getEntityCountByStatus([EntitySyncStatus.qmSyncInProgress]))
    )
      await promiseDelay(BETWEEN_COUNTS_MS);
    return ZelkUtils.isOnline() && (await LocalCache.getEntityCountByStatus(SyncStatuses.leftBehind)) === 0;
  } finally {
    hide();
  }
}

function tellUser(isAllSent: boolean): Promise<void> {
  return new Promise((resolve) => {
    const goOn = (): void => {
      hide();
      resolve();
    };
    const hide = showDialog(
      <Dialog
        name="Info"
        type="info"
        title={text('Label_MdmConnectionSettingsUpdated', 'Connection settings updated')}
        buttons={[{ text: text('Button_Ok', 'OK'), click: goOn, isPrimary: true }]}
      >
        {isAllSent
          ? text(
              'MessageBox_MdmConfigUpdateChangesSynced',
              'Connection settings were updated by your system administrator. You will be logged off by your system administrator. Offline changes were synced successfully.',
            )
          : text(
              'MessageBox_MdmConfigUpdateChangesNotSynced',
              'Connection settings were updated by your system administrator. Some of your offline changes were not synced.',
            )}
      </Dialog>,
    );
  });
}

function showInvalid(): void {
  const hide = showDialog(
    <AlertMessageDialog
      errorTitle={text('Label_Error', 'Error')}
      errorMessage={text(
        'MessageBox_ErrorIncorrectUrlAndContactAdministrator',
        'Incorrect URL in connection settings. Kindly contact your system administrator.',
      )}
      buttonText={text('Button_Close', 'Close')}
      onCloseCallback={() => hide()}
    />,
  );
}

let last: Promise<boolean> = Promise.resolve(false);

/** The server that a company's device management sets for its devices. */
export const MdmUtils = {
  /**
   * Applies the managed configuration; to be called once the app has started, and at every change. Gives whether a
   * server was set; a signed-in user is told and signed out before. Never rejects.
   */
  prepareParametersForFetch(): Promise<boolean> {
    last = last.then(applyIfNew).catch((error: unknown) => {
      LoggerUtils.error(`Saving settings error: ${error}`);
      return false;
    });
    return last;
  },
};
