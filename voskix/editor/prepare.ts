// What the editor makes of its settings before it draws anything.
import { warnAboutDeprecation } from '../core/deprecation';
import { FontPickerStyle } from './fontpicker/FontPickerStyle';
import { type AnchorSettings, EDITOR_DEFAULTS, type EditorSettings } from './settings';

/** The name of the target that a text means, in whatever case it is written. */
export const targetNamed = (targets: Record<string, string>, text = ''): string | undefined =>
  Object.keys(targets).findLast((name) => name.toLowerCase() === text.toLowerCase());

/** The link settings with their first values written down, and a target's name turned into its value. */
export function withLinkDefaults(given: Partial<AnchorSettings> | null): AnchorSettings {
  const anchor = { ...EDITOR_DEFAULTS.anchor, ...given };
  const targets = anchor.targets ?? { SameWindow: '', NewWindow: '_blank' };
  const text = anchor.target?.trim() ? anchor.target : 'SameWindow';
  const name = targetNamed(targets, text);
  const target = name ? (targets[name] ?? '') : (anchor.target?.trim() ?? '');
  return {
    ...anchor,
    targets,
    target,
    defaultUrl: anchor.url,
    defaultClass: anchor.class,
    defaultIsClickable: anchor.isClickable,
    defaultTargetText: text,
    defaultTarget: target,
  };
}

/** Turns the deprecated header settings into styles of the font picker. */
export function takeLegacyHeaders(settings: EditorSettings): void {
  for (const [index, name] of (['firstHeader', 'secondHeader'] as const).entries()) {
    const tag = settings[name];
    if (!tag) continue;
    const given = settings.fontpickerSettings?.styles;
    const styles =
      Array.isArray(given) && given.length ? given : [new FontPickerStyle('legacyDefault', 'Default')];
    const header = new FontPickerStyle(`legacyHeader${index + 1}`, `Header ${index + 1}`, tag);
    settings.fontpickerSettings = { ...settings.fontpickerSettings, styles: [...styles, header] };
    delete settings[name];
    warnAboutDeprecation('`fontpickerSettings.styles` setting', `\`${name}\` setting`, 'Editor Component');
  }
}

/** Turns toolbar entries such as "header1" into styles of a font picker, which then leads the toolbar. */
export function takeHeaderEntries(settings: EditorSettings): void {
  const given = settings.buttons.editor;
  if (!given) return;
  let editor = given[0] === 'separator' ? given.slice(1) : given;
  const levels = editor.filter((name) => name.startsWith('header')).map((name) => name.charAt(6));
  if (levels.length) {
    const headers = levels.map(
      (level) => new FontPickerStyle(`header${level}`, `Header ${level}`, `h${level}`),
    );
    settings.fontpickerSettings = { styles: [new FontPickerStyle('default', 'Default'), ...headers] };
    editor = ['fontPicker', ...editor.filter((name) => !name.startsWith('header') && name !== 'fontPicker')];
  }
  settings.buttons = { ...settings.buttons, editor };
}

/** A toolbar's entries without the excluded ones, and without the separator after a group that lost all of its own. */
export function withoutExcluded(names: readonly string[] = [], excluded: readonly string[] = []): string[] {
  if (!excluded?.length) return [...names];
  const kept: string[] = [];
  for (const name of names) {
    const isDropped = name === 'separator' ? (kept.at(-1) ?? name) === name : excluded.includes(name);
    if (!isDropped) kept.push(name);
  }
  return kept;
}
