import type { ControlName } from '../core/Control';
import type { Given } from '../core/settings';

type SettingsOf<K extends ControlName> = VoskControls[K]['settings'];

/**
 * What the example page shows of a control. It finds every file that is named `X.example.ts` and stands beside the
 * control; its default export is one of these.
 */
export interface Example<K extends ControlName = ControlName> {
  /** One sentence for those who look for a control. */
  about: string;
  /** The plugin; an example without one only draws. */
  control?: K;
  /** Those that are texts, numbers and switches can be changed on the page. */
  defaults?: Partial<SettingsOf<K>>;
  /** What a setting can be, where that is a list. */
  choices?: { readonly [S in keyof SettingsOf<K>]?: readonly SettingsOf<K>[S][] };
  /** Where the control starts, if not with its defaults. */
  settings?: Given<SettingsOf<K>>;
  /** Those that the page writes down as they come. */
  events?: string;
  /** The markup. The control goes onto its first element, or the one with the class "host". */
  draw(): JQuery | string;
}

export const example = <K extends ControlName>(given: Example<K>): Example<K> => given;
