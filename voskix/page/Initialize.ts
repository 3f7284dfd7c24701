import $ from 'jquery';
import { Control, type ControlName, controlOf } from '../core/Control';
import { callPlugin, definePlugin } from '../core/plugin';
import { PLUGIN_MAPPINGS, type PluginMapping } from '../core/pluginMappings';
import { type Given, mergeSettings } from '../core/settings';
import { Locale } from '../locale/Locale';
import { whenSettled } from '../locale/loading';
import { correctLocale, remapLanguage } from '../locale/names';
import { clearLeftOver, withMoved } from './away';

export interface InitializeSettings {
  locale: string;
  language: string;
}
export const INITIALIZE_DEFAULTS: InitializeSettings = { locale: 'en-US', language: '' };

/** Selects the markup that `Initialize` leaves alone, with all that is inside it. */
export const noinitExcludes = '.no-init, [data-init]';

/** Writes into each element the text whose key its "data-translate" names. */
const translateTexts: PluginMapping['run'] = (container, _name, selector) => {
  for (const element of matchedItems(container, selector))
    $(element).text(Locale.translate($(element).attr('data-translate') ?? ''));
};
PLUGIN_MAPPINGS.unshift({ name: 'texttranslations', selector: '[data-translate]', run: translateTexts });

export { PLUGIN_MAPPINGS };

/** The elements of a part of the page that match, the part itself included. Its dialogs stand at the end of the body. */
export function matchedItems(container: JQuery, selector: string): JQuery {
  const parts = $(container.get().flatMap(withMoved));
  return parts.find(selector).not(noinitExcludes).add(container.filter(selector));
}

/** Loads a culture, then starts the controls that stand in the markup of a part of the page. */
export class Initialize {
  readonly element: JQuery;
  readonly settings: InitializeSettings;

  constructor(element: JQuery | HTMLElement, given?: string | Given<InitializeSettings>) {
    this.element = $(element);
    const settings = typeof given === 'string' && given ? { locale: given } : given || currentSettings();
    this.settings = mergeSettings(this.element, settings as Given<InitializeSettings>, INITIALIZE_DEFAULTS);
    this.init();
  }
  init(): void {
    const { locale, language } = this.settings;
    const start = (): void => this.initAll();
    // Setting the current locale again would overwrite a direction that the page has given itself.
    // Without the culture's file the controls start in the one at hand.
    const inLanguage = (): void =>
      whenSettled(language ? Locale.setLanguage(language) : undefined, start, start);
    if (isCurrent(this.settings)) whenSettled(Locale.getLocale(locale), start, start);
    else whenSettled(Locale.set(locale), inLanguage, inLanguage);
  }
  initAll(): void {
    clearLeftOver();
    for (const container of this.element)
      for (const { name, selector, run } of PLUGIN_MAPPINGS)
        this.mapToInit($(container), name, selector, run);
    if (Locale.isRTL()) Locale.flipIconsHorizontally();
    this.element.triggerHandler('initialized', [{ locale: Locale.currentLocale }] as never);
    this.invoke(this.element, 'validate');
  }
  mapToInit(container: JQuery, name: string, selector = `.${name}`, run?: PluginMapping['run']): void {
    if (run) run(container, name, selector);
    else if (name in $.fn)
      for (const element of matchedItems(container, selector))
        if (!$(element).closest(noinitExcludes).length) this.invoke($(element), name);
  }
  invoke(element: JQuery, name: string, settings?: unknown): void {
    const present = controlOf(element, name as ControlName) as unknown;
    if (settings === undefined && present instanceof Control) present.startAgain();
    else callPlugin(element, name, settings);
  }
}

function isCurrent({ locale, language }: InitializeSettings): boolean {
  const [name, spoken] = [correctLocale(locale), Locale.currentLanguage.name];
  if (name !== Locale.currentLocale.name) return false;
  return language ? language === spoken : remapLanguage(name) === remapLanguage(spoken);
}

function currentSettings(): Given<InitializeSettings> {
  const { name } = Locale.currentLocale;
  const language = Locale.currentLanguage.name;
  return { locale: name, ...(language !== name.slice(0, 2) && { language }) };
}

definePlugin('initialize', (element, given?: string | Given<InitializeSettings>) => {
  new Initialize(element, given);
});

declare global {
  interface JQuery {
    initialize(settings?: string | Given<InitializeSettings>): this;
  }
}
