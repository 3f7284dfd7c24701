import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { freeId } from '../../core/uniqueId';
import { Modal } from '../modal/Modal';
import { browserName } from './browserName';
import { copyrightOf, type DeviceSpecs, dialogOf } from './dialog';
import './About.css';

export interface AboutSettings {
  appName: string;
  /** Further markup under the version. */
  content: string | undefined;
  copyrightYear: number | string;
  /** Shows the facts about device, browser and locale. */
  deviceSpecs: boolean;
  productName: string | undefined;
  /** Shows the copyright also beside `content`. */
  useDefaultCopyright: boolean;
  version: string | undefined;
  /** The address of the maker's web site, which the copyright line then links. */
  website?: string;
  attributes?: AutomationAttributes;
}
export const ABOUT_DEFAULTS: AboutSettings = {
  appName: 'Corvath Application Name',
  content: undefined,
  copyrightYear: new Date().getFullYear(),
  deviceSpecs: true,
  productName: undefined,
  useDefaultCopyright: true,
  version: undefined,
};

/** The attributes of the host that win over a setting. */
const TEXT_ATTRIBUTES = {
  appName: 'data-appname',
  content: 'data-about-content',
  copyrightYear: 'data-copyright-year',
  productName: 'data-product-name',
  version: 'data-version',
} as const;

/** The box that names the application, its version and the device. Its host opens it; on the body it opens at once. */
@control('about', ABOUT_DEFAULTS, { refreshes: false, several: 'body' })
export class About extends Control<AboutSettings> {
  readonly isBody = this.element.is('body');
  /** The markup of the copyright line. */
  defaultCopyright = '';
  /** The dialog. */
  modal = $();
  title = $();
  buttons = $();

  setup(): this {
    const { element, settings } = this;
    for (const [key, name] of Object.entries(TEXT_ATTRIBUTES))
      if (element.attr(name)) Object.assign(settings, { [key]: element.attr(name) });
    const [specs, copyright] = [element.attr('data-device-specs'), element.attr('data-use-default')];
    if (specs) settings.deviceSpecs = specs === 'true';
    if (copyright !== undefined) settings.useDefaultCopyright = copyright === 'true';
    this.defaultCopyright = copyrightOf(settings);
    return this;
  }
  override build(): this {
    this.setup();
    const id = freeId('about-modal'); // so that no host opens the dialog of another
    this.modal = dialogOf(this).attr({ id });
    this.title = this.modal.find('h1.title');
    this.buttons = this.modal.find('button');
    this.setAttr(this.element, { 'data-modal': id });
    const { attributes } = this.settings;
    new Modal(this.modal, { trigger: this.isBody ? 'immediate' : 'click', attributes }).aboutAPI = this;
    return this;
  }
  override handleEvents(): this {
    const { element, modal } = this;
    if (!this.isBody)
      this.on('open', (event) => {
        event.stopPropagation();
        element.triggerHandler('click');
      });
    this.listen(modal.find('.hide-focus'), 'blur', ({ target }) => target.classList.remove('hide-focus'));
    this.listen(this.buttons.filter('[name="done"], [name="close"]'), 'click', () => this.close());
    this.raise('beforeopen.about');
    this.listen(modal, 'beforeopen', () => void modal.find('.modal-body, .modal-body-wrapper').scrollTop(0));
    return this;
  }

  getDeviceSpecs(): DeviceSpecs {
    const { platform: os, cookieEnabled: cookiesEnabled, language: locale } = navigator;
    return { browser: browserName(navigator), os, cookiesEnabled, locale };
  }
  close(): void {
    if (this.isBody) {
      this.destroy();
      return;
    }
    this.raise('close.about');
    controlOf(this.modal, 'modal')?.close();
    this.raise('afterclose.about');
  }
  /** Takes the settings over; only a new box shows them. */
  override updated(given?: Given<AboutSettings>): this {
    this.merge(given);
    return this;
  }
  override destroy(keepsModal = false): void {
    const modal = controlOf(this.modal, 'modal');
    super.destroy();
    if (keepsModal || !modal) return;
    modal.aboutAPI = undefined;
    modal.destroy();
  }
}
