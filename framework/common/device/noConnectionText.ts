// What keeps the app from its servers, and what becomes of changes meanwhile. Every screen takes its words for that from here.
import { zelk } from '../../core/zelk';
import { getString } from '../facts/texts';

/** Why nothing can be fetched or sent now. The device may have a network that leads nowhere. */
type Hindrance = 'BY_CHOICE' | 'SILENT_SERVER' | 'NO_NETWORK';

function hindrance(): Hindrance {
  if (zelk.isOfflineByChoice()) return 'BY_CHOICE';
  return zelk.isOnline() && !zelk.isServerUsable() ? 'SILENT_SERVER' : 'NO_NETWORK';
}

type Words = Readonly<Record<Hindrance, readonly [key: string, fallback: string]>>;

const WHY: Words = {
  BY_CHOICE: ['MessageBox_OfflineModeIsOn', 'Offline mode is on. Switch it off in the main menu.'],
  SILENT_SERVER: ['Label_OfficeNotReached', 'The office cannot be reached.'],
  NO_NETWORK: ['Label_NoInternetConnection', 'No internet connection'],
};
const OF_CHANGES: Words = {
  BY_CHOICE: [
    'MessageBox_OfflineModeBanner',
    'Offline mode is on. Nothing is sent until you switch it off in the main menu or start the app again.',
  ],
  SILENT_SERVER: [
    'MessageBox_OfficeNotReachedBanner',
    'The office cannot be reached. Your changes are kept until they are sent.',
  ],
  NO_NETWORK: ['MessageBox_OfflineBanner', 'Offline. Your changes are kept until they are sent.'],
};
const OF_ONE_CHANGE: Words = {
  BY_CHOICE: ['Label_WaitsForOfflineMode', 'To be sent once offline mode is off'],
  SILENT_SERVER: ['Label_WaitsForOffice', 'To be sent once the office can be reached'],
  NO_NETWORK: ['Label_WaitsForNetwork', 'To be sent once you are online'],
};
const OF_STEP: Words = {
  BY_CHOICE: [
    'Label_StepWaitsForOfflineMode',
    'To be sent once offline mode is off, with "{0}" at the latest',
  ],
  SILENT_SERVER: [
    'Label_StepWaitsForOffice',
    'To be sent once the office can be reached, with "{0}" at the latest',
  ],
  NO_NETWORK: ['Label_StepWaitsForNetwork', 'To be sent once you are online, with "{0}" at the latest'],
};
const OF_HAND_IN: Words = {
  BY_CHOICE: ['Label_HandInWaitsForOfflineMode', 'To be handed in once offline mode is off'],
  SILENT_SERVER: ['Label_HandInWaitsForOffice', 'To be handed in once the office can be reached'],
  NO_NETWORK: ['Label_HandInWaitsForNetwork', 'To be handed in once you are online'],
};

/** Says why nothing can be fetched now, and what is `next`. The organisation's own words may have no full stop. */
export function noConnectionText(next = ''): string {
  const why = getString(...WHY[hindrance()]);
  return next ? `${why.replace(/\.?$/, '.')} ${next}` : why;
}

/** Says why what was asked for cannot be had now, and what to do. */
export function needsNetworkText(): string {
  const reason = hindrance();
  if (reason === 'BY_CHOICE') return noConnectionText(); // it names its way out itself
  return noConnectionText(
    reason === 'SILENT_SERVER'
      ? getString('Label_TryAgainInMinutes', 'Try again in a few minutes.')
      : getString('MessageBox_TryOnceOnline', 'Try again once you are online.'),
  );
}

/** Says what becomes of changes meanwhile, and what has to be done before any is sent. */
export const offlineText = (): string => getString(...OF_CHANGES[hindrance()]);

/** Says the same of what a step of its job is to send. */
export const stepWaitsForNetworkText = (step: string): string => getString(...OF_STEP[hindrance()], step);

/** Says the same beside a single change, which may hand hours in. */
export const waitsForNetworkText = (isHandIn = false): string =>
  getString(...(isHandIn ? OF_HAND_IN : OF_ONE_CHANGE)[hindrance()]);
