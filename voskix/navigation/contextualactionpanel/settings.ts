import { warnAboutDeprecation } from '../../core/deprecation';
import type { Given } from '../../core/settings';
import type { ModalSettings } from '../../overlays/modal/settings';

/** The settings that older pages give beside `modalSettings`, and that belong in it. */
export const CONTEXTUAL_MODAL_SETTINGS = [
  'buttons',
  'centerTitle',
  'cssClass',
  'id',
  'showCloseButton',
  'trigger',
  'useFlexToolbar',
] as const;
type LegacyKey = (typeof CONTEXTUAL_MODAL_SETTINGS)[number];
const RENAMED: Partial<Record<LegacyKey, string>> = { showCloseButton: 'showCloseBtn' };

export interface ContextualActionPanelSettings extends Partial<Record<LegacyKey, unknown>> {
  /** Elements, an inline frame, or markup, which is cleaned. */
  content: JQuery | string | null;
  /** Counts where `modalSettings` has no title. */
  title: string;
  /** Starts the controls that stand in the panel, before it opens. */
  initializeContent: boolean;
  modalSettings: Given<ModalSettings>;
}
export const CONTEXTUALACTIONPANEL_DEFAULTS: ContextualActionPanelSettings = {
  content: null,
  title: '',
  initializeContent: true,
  modalSettings: { trigger: 'click' },
};

export function handleLegacyCAPSettings<S extends Partial<ContextualActionPanelSettings>>(settings: S): S {
  for (const key of CONTEXTUAL_MODAL_SETTINGS) {
    const value = settings[key];
    if (value === undefined || value === null) continue;
    const name = RENAMED[key] ?? key;
    settings.modalSettings = { ...settings.modalSettings, [name]: value };
    delete settings[key];
    warnAboutDeprecation(`settings.modalSettings.${name}`, `settings.${key}`);
  }
  return settings;
}
