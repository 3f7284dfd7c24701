import $ from 'jquery';
import { callPlugin, definePlugin } from '../core/plugin';
import { type Given, mergeSettings } from '../core/settings';
import { Locale } from '../locale/Locale';

export interface InitializeSettings {
  locale: string;
  language: string;
}
export const INITIALIZE_DEFAULTS: InitializeSettings = { locale: 'en-US', language: '' };

/** What starts itself, or must not start at all. */
export const noinitExcludes = '.no-init, [data-init]';

export interface PluginMapping {
  readonly name: string;
  /** Without it: the class of the plugin's name. */
  readonly selector?: string;
  /** Does the work of the row itself. */
  readonly run?: (container: JQuery, name: string, selector: string) => void;
}

/** Gives elements that name a text their text. */
const translateTexts: PluginMapping['run'] = (container, _name, selector) => {
  for (const element of matchedItems(container, selector))
    $(element).text(Locale.translate($(element).attr('data-translate') ?? ''));
};

/**
 * Which controls stand on which markup, in the order in which they start: small ones first, so that those around
 * them find them ready.
 */
export const PLUGIN_MAPPINGS: readonly PluginMapping[] = [
  { name: 'texttranslations', selector: '[data-translate]', run: translateTexts },
  { name: 'icon', selector: 'svg.icon' },
  { name: 'mask', selector: '[data-mask], [data-mask-mode]' },
  ...(
    'button buttonset textarea spinbox slider colorpicker dropdown multiselect autocomplete searchfield lookup ' +
    'datepicker timepicker fieldfilter tag taglist progress trackdirty listbuilder swaplist listview listdetail tree ' +
    'stepprocess wizard cards blockgrid hierarchy homepage circlepager breadcrumb toolbar toolbarflex accordion tabs ' +
    'verticaltabs header modulenav applicationmenu splitter scrollaction monthview weekview calendar'
  )
    .split(' ')
    .map((name) => ({ name })),
  { name: 'expandablearea', selector: '.expandable-area' },
];

/** The elements of a part of the page that match, the part itself included. */
export function matchedItems(container: JQuery, selector: string): JQuery {
  return container.find(selector).not(noinitExcludes).add(container.filter(selector));
}

/** Loads a culture, then starts the controls that stand in the markup of a part of the page. */
export class Initialize {
  readonly element: JQuery;
  readonly settings: InitializeSettings;

  constructor(element: JQuery | HTMLElement, given?: string | Given<InitializeSettings>) {
    this.element = $(element);
    const settings = typeof given === 'string' && given ? { locale: given } : given || currentOnes();
    this.settings = mergeSettings(this.element, settings as Given<InitializeSettings>, INITIALIZE_DEFAULTS);
    this.init();
  }
  init(): void {
    const { locale, language } = this.settings;
    Locale.set(locale).done(() => {
      if (language) Locale.setLanguage(language).done(() => this.initAll());
      else this.initAll();
    });
  }
  initAll(): void {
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
    callPlugin(element, name, settings);
  }
}

function currentOnes(): Given<InitializeSettings> {
  const { name } = Locale.currentLocale;
  const language = Locale.currentLanguage.name;
  return { locale: name, ...(language !== name.slice(0, 2) && { language }) };
}

definePlugin('initialize', (element, given?: string | Given<InitializeSettings>) => {
  new Initialize(element, given);
});
