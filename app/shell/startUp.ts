import './allStores';
import { hideSplash } from 'platform/screen';
import { ApplicationActionCreator } from 'tavrin-common/actions/ApplicationActionCreator';
import { resultOf } from 'tavrin-common/actions/announce';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import { startBrowserEnvironment } from 'tavrin-common/common/device/browserEnvironment';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { silence } from 'tavrin-common/core/net/silence';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import { MdmUtils } from 'tavrin-common/ui/signin/MdmUtils';
import { followBookings } from '../base/basedata/vanStock';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { followBranding } from './branding';
import { followDocumentSignIn } from './documentSignIn';
import { followQueues } from './queueNotice';
import { showRebuildNotice } from './rebuildNotice';
import { followSignIn } from './signInState';

const APPLICATION = { applicationId: 'VOKL', formFactor: FORM_FACTOR } as const;

/** Says that the database is built anew. The start goes on without waiting for the confirmation. */
function sayRebuilt(): void {
  hideSplash();
  void showRebuildNotice();
}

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
      if (this.state === 'otherWindow') this.#enter('starting');
      await this.#startApplication();
      this.#enter('started');
    } catch (error) {
      LoggerUtils.error(`[startUp] ${error}`);
      this.failure = error as Error;
      this.#enter('failed');
    }
  }

  async #startApplication(): Promise<void> {
    resultOf(await ApplicationActionCreator.initializeApp(APPLICATION, sayRebuilt));
    followQueues();
    followBookings();
    followDocumentSignIn();
    followSignIn();
    followBranding();
    // Whoever takes the device in hand doesn't wait until a silent server is probed again.
    for (const sign of ['click', 'visibilitychange']) document.addEventListener(sign, silence.probeNow, true);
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
