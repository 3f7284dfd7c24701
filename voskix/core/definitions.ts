import $ from 'jquery';
import type { Control } from './Control';
import { definePlugin } from './plugin';
import './version';

export type ControlName = Extract<keyof VoskControls, string>;
export type SettingsOf<K extends ControlName> = VoskControls[K]['settings'];

export interface ControlOptions {
  /** The markup on which `Initialize` starts the control. Without it, only a call starts the control. */
  selector?: string;
  /** The data key and event namespace, where they are not the plugin's name. */
  key?: string;
  /** Further names of the same plugin. */
  aliases?: readonly ControlName[];
  /** What the plugin does with one element, in place of "create or update"; false for no plugin. */
  plugin?: false | ((element: HTMLElement, ...given: never[]) => void);
  /** Keeps `element` a plain element; the text is the error thrown for anything else. */
  bare?: string;
  /** False makes the control ignore the event "updated" on its element. */
  refreshes?: boolean;
  /** Makes `updated` merge over the defaults instead of the current settings. */
  restarts?: boolean;
  /** Selects the hosts on which a second `new` leaves the first alive: "body" for dialogs, "*" for all. */
  several?: string;
}
export interface Definition extends ControlOptions {
  readonly key: string;
  readonly defaults: object;
}

/** The definition of each decorated class. */
export const definitions = new WeakMap<object, Definition>();
/** The data key of each plugin name. */
const keys = new Map<string, string>();

/**
 * Makes a class a control: `@control('spinbox', SPINBOX_DEFAULTS, { selector: '.spinbox' })`. It gets its plugin,
 * and it starts when its constructor has run to the end, so its fields have their first values in `build`.
 */
export function control<K extends ControlName>(
  name: K,
  defaults: SettingsOf<K>,
  options: ControlOptions = {},
) {
  return <C extends abstract new (...given: never[]) => Control<object, JQuery | HTMLElement>>(
    Class: C,
    _: unknown,
  ): C => {
    const Base = Class as unknown as new (...given: unknown[]) => Control;
    const Started = class extends Base {
      constructor(...given: unknown[]) {
        super(...given);
        if (new.target === Started) this.init();
      }
    };
    Object.defineProperty(Started, 'name', { value: Class.name });
    const key = options.key ?? name;
    definitions.set(Started, { ...options, key, defaults });

    const createOrUpdate = (element: HTMLElement, given: never): void => {
      const existing = controlOf(element, name) as Control | undefined;
      if (existing) existing.take(given);
      else new Started(element, given);
    };
    const apply = options.plugin ?? createOrUpdate;
    for (const each of [name, ...(options.aliases ?? [])]) {
      keys.set(each, key);
      if (apply) definePlugin<never[]>(each, apply, each === name ? options.selector : undefined);
    }
    return Started as unknown as C;
  };
}

/** The control of that name on an element, if there is one. This is how controls reach each other. */
export function controlOf<K extends ControlName>(
  element: JQuery | Element | null | undefined,
  name: K,
): VoskControls[K] | undefined {
  const [first] = $(element ?? []);
  // Not `.data()`, which also finds the text of an attribute such as "data-mask".
  return first && ($.data(first, keys.get(name) ?? name) as VoskControls[K] | undefined);
}

declare global {
  interface JQuery {
    /** Makes the controls on each element refresh themselves from their markup. */
    updated(): this;
  }
}
definePlugin('updated', (element) => void $(element).triggerHandler('updated'));
