import { zelk } from '../../core/zelk';
import { getString } from '../facts/texts';

/** Says why nothing can be fetched now: there is no network, or the technician has chosen to work without one. */
export const noConnectionText = (): string =>
  zelk.isOfflineByChoice()
    ? getString('MessageBox_OfflineModeIsOn', 'Offline mode is on. Switch it off in the main menu.')
    : getString('Label_NoInternetConnection', 'No internet connection');

/** Says what becomes of changes meanwhile, and what has to be done before any is sent. */
export const offlineText = (): string =>
  zelk.isOfflineByChoice()
    ? getString(
        'MessageBox_OfflineModeBanner',
        'Offline mode is on. Nothing is sent until you switch it off in the main menu.',
      )
    : getString('MessageBox_OfflineBanner', 'Offline. Your changes are kept and sent later.');

/** Says the same beside a single change. */
export const waitsForNetworkText = (): string =>
  zelk.isOfflineByChoice()
    ? getString('Label_WaitsForOfflineMode', 'Sent once offline mode is off')
    : getString('Label_WaitsForNetwork', 'Sent once you are online');
