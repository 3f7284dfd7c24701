/*
 * Takes the app from launch to the sign-in route and keeps the stage it has reached in one shared
 * model. `run` waits for the browser environment, initializes the application, starts the
 * followers and goes to '/signin'; an error thrown on that way ends in 'failed'. If initialization
 * reports a rebuild, the user first confirms a dialog and is set to sign out, and only then do the
 * followers start.
 */
import { hideSplash } from 'platform/screen';
import { ApplicationActionCreator } from 'tavrin-common/actions/ApplicationActionCreator';
import { startBrowserEnvironment } from 'tavrin-common/common/device/browserEnvironment';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { SettingsService } from 'tavrin-common/services/SettingsService';
import { MessageDialog } from 'tavrin-common/ui/kit/Dialog';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { MdmUtils } from 'tavrin-common/ui/signin/MdmUtils';
import { askIn } from '../base/dialogs/ask';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { followBranding } from './branding';
import { followQueues } from './queueNotice';
import { followSignIn } from './signInState';

const APPLICATION = { applicationId: 'VOKL', formFactor: '2' } as const;

/** The data on the device was of no use; it comes anew after the next sign-in. */
const sayRebuilt = (): Promise<void> =>
  askIn<never>((answer) => (
    <MessageDialog
      type="error"
      title={text('Label_Error', 'Error')}
      buttons={[{ text: text('Label_Confirm', 'Confirm'), click: answer, isPrimary: true }]}
    >
      {text(
        'MessageBox_ErrorPreparingData',
        "Error encountered while preparing your data. You'll be signed out to rebuild your data.",
      )}
    </MessageDialog>
  ));

/**
 *   starting ─┬───────────────► started: the routes take over
 *      ▲      ├─► otherWindow ─┐
 *      └──────┼────────────────┘ when that one is closed
 *             └─► failed: the app cannot run here
 */
class StartUp extends ScreenModel {
  state: 'starting' | 'otherWindow' | 'started' | 'failed' = 'starting';
  failure: Error | undefined;

  override start(): () => void {
    return () => undefined;
  }

  async run(otherWindow: Promise<void>): Promise<void> {
    void otherWindow.then(() => this.#enter('otherWindow'));
    try {
      await startBrowserEnvironment();
      // If the other window was announced during the wait above, the state goes back to 'starting'
      // before the application starts; otherwise it is 'starting' already and nothing is announced
      // twice.
      if (this.state === 'otherWindow') this.#enter('starting');
      await this.#startApplication();
      this.#enter('started');
    } catch (error) {
      LoggerUtils.error(`[startUp] ${error}`);
      // Set before the state changes, so that whoever reacts to 'failed' finds the reason.
      this.failure = error as Error;
      this.#enter('failed');
    }
  }

  async #startApplication(): Promise<void> {
    // Holds at most one promise: if the callback runs twice, the second call finds length 1 and
    // opens no second dialog.
    const notices: Promise<void>[] = [];
    await ApplicationActionCreator.initializeApp(APPLICATION, () => {
      hideSplash();
      if (!notices.length) notices.push(sayRebuilt());
    });
    if (notices.length) {
      // Initialization can end while the dialog is still open, so the confirmation is awaited here
      // before the sign-out.
      await Promise.all(notices);
      await SettingsService.setUserToSignOut();
    }
    followQueues();
    followSignIn();
    followBranding();
    // Registered before the first fetch below, so a configuration change during that wait is heard
    // too.
    PluginUtils.onEmmAppConfigChange(() => void MdmUtils.prepareParametersForFetch());
    // A server that the company has set is there before anybody signs in.
    await MdmUtils.prepareParametersForFetch();
    RouterAPI.transitionTo('/signin');
  }

  #enter(state: StartUp['state']): void {
    this.state = state;
    this.changed();
  }
}
export const startUp = new StartUp();
