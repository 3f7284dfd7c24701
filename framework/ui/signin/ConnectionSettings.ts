import { signinActionCreator } from '../../actions/signinActionCreator';
import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { OrrexApiSettings } from '../../common/records/session';
import { LoggingSettingsLocalStorage } from '../../common/storage/LoggingSettingsLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';
import { readCodeFromPicture, scanCode } from '../kit/device';
import { ScreenModel } from '../kit/follow';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { formatHttpSlashes } from './endpointUrl';
import { keepGateway, parseORREXAPISecret } from './gatewayCredentials';
import { addressProblem } from './signinFailure';

const TOAST_MS = 3_500;
const asText = (isOn: boolean): string => (isOn ? 'TRUE' : 'FALSE');
const complain = (message: string): void => ToastActionCreator.displayToast(message, TOAST_MS, 'error');

/** Removes the log lines written so far: they tell of another server. Nobody waits for it. */
function forgetAuditLog(): void {
  zelk.audit
    .remove(new Date(environment.now()))
    .catch((error: unknown) => LoggerUtils.logZelkError('[ConnectionSettings - forgetAuditLog]', error));
}

/** What the dialog's owner may decide in place of the stored settings. */
export interface ConnectionPresets {
  endpointURL?: string;
  /** The address counts as changed even if it is saved as it is. */
  isEndpointURLChanged?: boolean;
  /** Both choices are offered by default once somebody has worked on this device. */
  showReloadCheckBox?: boolean;
  showClearUserDataCheckBox?: boolean;
  isReloadChecked?: boolean;
  isClearUserDataChecked?: boolean;
  invalidQRCodeErrorMessage?: string;
}

/** Where the server is: typed or from a code; with single sign-on only from the code of an administrator. */
export class ConnectionSettings extends ScreenModel {
  isLoaded = false;
  endpointUrl = '';
  /** The error that is shown at the address. */
  error = '';
  isTrace = LoggingSettingsLocalStorage.isTraceLogLevelFromLocalStorage();
  offersReload = false;
  offersClearing = false;
  reloadsBaseData = false;
  clearsUserData = false;
  readonly #wasTrace = this.isTrace;
  /** The gateway's settings from a code, to be stored with the rest. */
  #gateway: { readonly settings: OrrexApiSettings; readonly json: string } | undefined;

  constructor(
    readonly usesGateway: boolean,
    readonly close: () => void,
    readonly presets: ConnectionPresets = {},
  ) {
    super();
  }

  override start(): () => void {
    if (!this.isLoaded) void this.#load();
    return () => undefined;
  }
  async #load(): Promise<void> {
    const { getSettings, getEndpointUrl } = SettingsService;
    const [lastUser, reloads, clears] = await getSettings([
      SettingsKeys.lastQuilletLoginName,
      SettingsKeys.forceReloadBaseData,
      SettingsKeys.isClearUserDataChecked,
    ]);
    const { presets } = this;
    this.offersReload = presets.showReloadCheckBox ?? Boolean(lastUser);
    this.offersClearing = presets.showClearUserDataCheckBox ?? Boolean(lastUser);
    this.change({
      isLoaded: true,
      endpointUrl: presets.endpointURL ?? (await getEndpointUrl()),
      reloadsBaseData: presets.isReloadChecked ?? StringUtils.isTrue(reloads),
      clearsUserData: presets.isClearUserDataChecked ?? StringUtils.isTrue(clears),
    });
  }

  /** The level of the log can be set before there is a server. */
  get canSave(): boolean {
    return this.endpointUrl !== '' || this.isTrace !== this.#wasTrace;
  }

  change(
    state: Partial<
      Pick<
        ConnectionSettings,
        'isLoaded' | 'endpointUrl' | 'error' | 'isTrace' | 'reloadsBaseData' | 'clearsUserData'
      >
    >,
  ): void {
    Object.assign(this, 'endpointUrl' in state ? { error: '' } : {}, state);
    this.changed();
  }

  async scan(): Promise<void> {
    try {
      const { cancelled, text: code } = await scanCode();
      if (!cancelled) this.#take(code);
    } catch (error) {
      LoggerUtils.error(`[ConnectionSettings - scan] Error: ${error}`);
      complain(
        text('MessageBox_NoCamera', 'The camera cannot be used. Choose a picture of the code instead.'),
      );
    }
  }
  async readPicture(picture: Blob): Promise<void> {
    try {
      this.#take((await readCodeFromPicture(picture)) ?? '');
    } catch (error) {
      LoggerUtils.error(`[ConnectionSettings - readPicture] Error reading file uploaded: ${error}`);
      this.#take('');
    }
  }
  /** Takes the text of a code. One that makes no sense changes nothing. */
  #take(code: string): void {
    const settings = this.usesGateway && code ? parseORREXAPISecret(code) : undefined;
    // The code for single sign-on holds a secret, which is not to be shown as an address.
    const lacksTick = !this.usesGateway && code.trimStart().startsWith('{');
    if (settings) {
      this.#gateway = { settings, json: code };
      this.change({ endpointUrl: settings.endpointUrl });
    } else if (code && !this.usesGateway && !lacksTick) this.change({ endpointUrl: code });
    else {
      const advice = lacksTick && text('Label_TickSingleSignOn', 'Tick "Use Single Sign On." again.');
      complain(
        advice || (this.presets.invalidQRCodeErrorMessage ?? text('Label_InvalidQRCode', 'Invalid QR Code')),
      );
      signinActionCreator.qrScanError();
    }
  }

  /** Closes once everything is stored; else says why it is not. */
  async save(): Promise<void> {
    if (!this.canSave) return;
    const url = formatHttpSlashes(this.endpointUrl);
    try {
      await LoggingSettingsLocalStorage.setLogLevel(this.isTrace ? 'trace' : 'info');
      if (url) {
        const problem = addressProblem(url);
        if (problem) return this.change({ error: problem.advice ?? problem.message });
        await this.#store(url);
      }
      this.close();
    } catch (error) {
      LoggerUtils.error(`[ConnectionSettings - save] Error saving endpoint URL : ${error}`);
      complain(text('MessageBox_SettingsNotSaved', 'Some settings could not be saved. Try again.'));
    }
  }
  async #store(url: string): Promise<void> {
    if (this.presets.isEndpointURLChanged || url !== (await SettingsService.getEndpointUrl()))
      forgetAuditLog();
    if (this.#gateway) await keepGateway(this.#gateway.settings, this.#gateway.json);
    else if (!this.usesGateway) await SettingsService.setEndpointUrlBasic(url);
    if (this.#gateway || !this.usesGateway) await SettingsService.setEndpointUrl(url);
    const { settings } = zelk;
    await settings.set(SettingsKeys.forceReloadBaseData, asText(this.offersReload && this.reloadsBaseData));
    await settings.set(
      SettingsKeys.isClearUserDataChecked,
      asText(this.offersClearing && this.clearsUserData),
    );
  }
}
