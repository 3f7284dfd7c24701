import type { ControlName, SettingsOf } from '../core/definitions';
import type { Given } from '../core/settings';

/**
 * Marks the values of an example that would come from data. The page gets them back as they are; the test over all
 * examples adds an attack to each.
 */
export interface Data {
  /** Marks a value that must be shown as text: a label, a cell, a message. */
  text(value: string): string;
  /** Marks a value that the control takes as markup, and must clean. */
  markup(value: string): string;
  /** Marks an address, which the control must check. */
  url(value: string): string;
}
export const SAMPLE_DATA: Data = { text: (value) => value, markup: (value) => value, url: (value) => value };

/**
 * A control as the example page shows it and the test over all examples checks it. Both find every file named
 * `X.example.ts`, whose default export is one of these.
 */
export interface Example<K extends ControlName = ControlName> {
  /** One sentence for those who look for a control. */
  about: string;
  /** The name of the plugin; an example without one only draws. */
  control?: K;
  /** The control's defaults. The page has a field for each text, number and switch among them. */
  defaults?: Partial<SettingsOf<K>>;
  /** The values that the page offers for a setting. */
  choices?: { readonly [S in keyof SettingsOf<K>]?: readonly SettingsOf<K>[S][] };
  /** The settings that the control starts with. */
  settings?: Given<SettingsOf<K>> | ((data: Data) => Given<SettingsOf<K>>);
  /** The events that the page writes down as they come. */
  events?: string;
  /**
   * Draws the markup. The control goes onto the element with the class "host", or else the first one. The test
   * attacks all texts and placeholders in it without being told.
   */
  draw(data: Data): JQuery | string;
  /** Creates the control, where its plugin does not or leaves none on the host. */
  create?(host: JQuery, settings: Given<SettingsOf<K>>): VoskControls[K];
  /** Opens what the control can open: its list, popup or pane. The page has a button for it. */
  open?(control: VoskControls[K], host: JQuery): unknown;
  /** The control shows when it is created and ends when it is closed, so the page's button creates another. */
  opensAtOnce?: boolean;
  /** Destroys the control, where that takes more than a call or takes time, as a dialog's fading does. */
  end?(control: VoskControls[K], host: JQuery): unknown;
  /** What the control leaves behind on purpose: selectors of elements, and ".class" or "[attribute]" on the page's. */
  stays?: readonly string[];
  /** Words of a warning that the control writes to the console on purpose. */
  warns?: string;
}

export const example = <K extends ControlName>(given: Example<K>): Example<K> => given;
