import { OrrexApiConstants, SoftwareType } from '../../common/constants';
import { PluginUtils } from '../../common/device/PluginUtils';
import { YorpUtils } from '../../common/device/YorpUtils';
import { WRONG_CREDENTIALS } from '../../stores/SigninStore';
import { text } from '../kit/text';
import { isBlockedByBrowser, isEndpointURLValid } from './endpointUrl';

/** Why nobody is signed in: one sentence, and what to do about it. */
export interface SigninProblem {
  readonly message: string;
  readonly advice?: string;
  /** What is known of the connection settings. They are offered, and are the way on where they are wrong. */
  readonly settings?: 'WRONG' | 'PERHAPS WRONG';
  /** Nothing has failed, the user only has to know. */
  readonly isNews?: boolean;
}

const connection = (message: string, advice?: string): SigninProblem => ({
  message,
  advice,
  settings: 'WRONG',
});

export const noNetwork = (): SigninProblem => ({
  message: text('MessageBox_NoInternetConnection', 'No internet connection.'),
  advice: text('Label_SigninNeedsNetwork', 'Signing in needs a network.'),
});

const incorrectUrl = (): SigninProblem =>
  connection(
    text('MessageBox_ErrorIncorrectUrl', 'Incorrect URL in Connection Settings.'),
    text(
      'Label_AddressExample',
      'An address looks like https://server.example/REST. Your administrator knows yours.',
    ),
  );

/** iOS does not always hand a 401 on, so an odd answer there may also mean a wrong password. */
const unexpectedAnswer = (): SigninProblem =>
  PluginUtils.isIos()
    ? connection(
        text(
          'MessageBox_ErrorIncorrectUrlAndInvalidUsername',
          'Incorrect URL in Connection Settings or invalid username and/or password.',
        ),
      )
    : incorrectUrl();

function otherEdition(): SigninProblem {
  const install =
    'Mobile application installed is not compatible with your environment. Download and install the';
  const softwareType: string = YorpUtils.getSoftwareType();
  return {
    message:
      softwareType === SoftwareType.onPremises
        ? text('MessageBox_ErrorInvalidEnvironmentCloud', `${install} cloud version.`)
        : text('MessageBox_ErrorInvalidEnvironmentOP', `${install} OP version.`),
  };
}

const notReached = (url: string): SigninProblem => ({
  message: text('MessageBox_ServerNotReached', 'The server {0} cannot be reached.', new URL(url).host),
  advice: text(
    'Label_CheckNetworkOrAddress',
    "Check your network, then try again. If other pages open, the server's address may be wrong: ask your administrator.",
  ),
  settings: 'PERHAPS WRONG',
});

const noAddress = (): SigninProblem =>
  connection(
    text('MessageBox_NoServerURL', 'No Server Url entered'),
    text('Label_AskAdministrator', 'Ask your administrator.'),
  );

/** There is no address since everybody signs in at the gateway, but its tick was taken off. */
export const gatewayNotTicked = (): SigninProblem => ({
  message: noAddress().message,
  advice: text('Label_TickSingleSignOn', 'Tick "Use Single Sign On." again.'),
});

/** Gives what is wrong with an address as such, if anything. */
export function addressProblem(url: string): SigninProblem | undefined {
  if (!url) return noAddress();
  if (!isEndpointURLValid(url)) return incorrectUrl();
  if (!isBlockedByBrowser(url)) return undefined;
  return connection(text('MessageBox_HttpsNeeded', 'The address must begin with https://'));
}

/** Problems by what the failure's text begins with; the first that fits counts. Without a status there was no answer of that server. */
const FAILURES: readonly (readonly [RegExp, (status: string) => SigninProblem])[] = [
  [
    new RegExp(`^(401|${WRONG_CREDENTIALS})`),
    () => ({
      message: text('MessageBox_ErrorInvalidUsername', 'Invalid username and/or password'),
      advice: text('Label_TryAgainOrAsk', 'Try again, or ask your administrator.'),
    }),
  ],
  [
    /^403/,
    () => ({
      message: text('MessageBox_SigninForbidden', 'This user has no access to the app.'),
      advice: text('Label_AskAdministrator', 'Ask your administrator.'),
    }),
  ],
  [
    /^5\d\d/,
    (status) => ({
      message: text('MessageBox_ErrorEncounteredWithServer', 'The server answered with error {0}', status),
      advice: text('Label_TryAgainInMinutes', 'Try again in a few minutes.'),
    }),
  ],
  [/^\d{3}/, unexpectedAnswer],
  [
    /^Login failed\.$/,
    () => ({
      message: 'Login failed.',
      advice: text('Label_TryAgainInMinutes', 'Try again in a few minutes.'),
    }),
  ],
  [/^incompatibleServerAndApp$/, otherEdition],
  [
    /^getCrmUserFromCache$/,
    () => ({
      message: text('MessageBox_ErrorPleaseRelogIn', 'User Session is expired, please relogin.'),
      advice: text('Label_ChangesAreKept', 'All your changes are kept.'),
      isNews: true,
    }),
  ],
];

/** Gives the problem to show for a failure as SIGNIN_FAILED carries it. */
export function signinFailure(failure: string, url: string): SigninProblem {
  const known = FAILURES.find(([beginning]) => beginning.test(failure));
  if (known) return known[1](failure.slice(0, 3));
  return addressProblem(url) ?? notReached(url);
}

/** The problem behind a failure of the gateway's sign-in page; undefined when the user has closed it, and knows. */
export function gatewayFailure(code: string, url: string): SigninProblem | undefined {
  if (code === OrrexApiConstants.ERROR_SIGNED_IN_SKIPPED) return undefined;
  if (code === OrrexApiConstants.ERROR_OFFLINE) return noNetwork();
  if (code === OrrexApiConstants.ERROR_CONNECTION_ERROR) return notReached(url);
  return {
    message: text('MessageBox_SigninNotCompleted', 'The sign-in was not completed.'),
    advice: text('Label_TryAgainOrAsk', 'Try again, or ask your administrator.'),
    isNews: code === OrrexApiConstants.ERROR_USER_NOT_SIGNED_IN, // by his own "Cancel", as a rule
  };
}
