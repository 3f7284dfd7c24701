/*
 * Keeps the list of selectable themes and the one in use, and derives from it the colours that
 * scripts need. The state is `theme.currentTheme`, which `setTheme` replaces with a record built
 * by `themes()`. `themeColors` finds the table for its id, and from that table's palette
 * `personalizationColors` and `colorMap` take their values at each call. Results fetched before a
 * theme change therefore keep the old colours and must be fetched again. The methods refer to
 * `theme` and not to `this`, so they also work when passed on as plain functions.
 */
import { translate } from '../locale/translate';
import * as tables from './colors';

/** The themes and the keys of their names. */
const THEMES = [
  {
    id: 'theme-classic-light',
    nameKey: 'ClassicLightTheme',
    modeKey: 'Light',
    colors: tables.classicLightColors,
  },
  {
    id: 'theme-classic-dark',
    nameKey: 'ClassicDarkTheme',
    modeKey: 'Dark',
    colors: tables.classicDarkColors,
  },
  {
    id: 'theme-classic-contrast',
    nameKey: 'ClassicHighContrastTheme',
    modeKey: 'Contrast',
    colors: tables.classicContrastColors,
  },
  { id: 'theme-new-light', nameKey: 'NewLightTheme', modeKey: 'Light', colors: tables.newLightColors },
  { id: 'theme-new-dark', nameKey: 'NewDarkTheme', modeKey: 'Dark', colors: tables.newDarkColors },
  {
    id: 'theme-new-contrast',
    nameKey: 'NewHighContrastTheme',
    modeKey: 'Contrast',
    colors: tables.newContrastColors,
  },
] as const;

export interface ThemeRecord {
  readonly id: string;
  readonly name: string;
  readonly themeId?: string;
  readonly modeId?: string;
  readonly modeName?: string;
}
export interface PersonalizationColor {
  readonly id: string;
  readonly name: string;
  readonly backgroundColorClass: string;
  readonly value: string;
}

/** Colours that a user may choose for the header. */
const CHOICES = [
  { id: 'amber', nameKey: 'Amber', shade: 90 },
  { id: 'amethyst', nameKey: 'Amethyst', shade: 60 },
  { id: 'azure', nameKey: 'Azure', shade: 70 },
  { id: 'emerald', nameKey: 'Emerald', shade: 80 },
  { id: 'graphite', nameKey: 'Graphite', shade: 60 },
  { id: 'ruby', nameKey: 'Ruby', shade: 90 },
  { id: 'slate', nameKey: 'Slate', shade: 60 },
  { id: 'turquoise', nameKey: 'Turquoise', shade: 90 },
] as const;
/**
 * Holds the classic themes alone. For a theme without an entry, `personalizationColors` falls back
 * to its own fixed colour.
 */
const DEFAULT_COLORS: Readonly<Record<string, string>> = {
  'theme-classic-light': '#2578a9',
  'theme-classic-contrast': '#134d71',
  'theme-classic-dark': '#50535A',
};

/** The id of a theme as it is today: older pages use the former names of the two families. */
export const currentThemeId = (id: string): string => id.replace('vosk', 'classic').replace('tramor', 'new');

const plain = { showBrackets: false };

/** The six themes, which one is in use, and its colours for those who draw by script. */
export const theme = {
  currentTheme: {
    id: 'theme-new-light',
    // A getter, so the name is translated whenever it is read and not once while the module loads.
    // After `setTheme` the name is a plain string in the language of that call. Until then the
    // record also lacks `themeId`, `modeId` and `modeName`.
    get name() {
      return translate('NewLightTheme');
    },
  } as ThemeRecord,
  allColors: THEMES.map(({ id, colors }) => ({ id, colors })),

  get new(): boolean {
    return /-(new|tramor)-/.test(theme.currentTheme.id);
  },
  get tramor(): boolean {
    return theme.new;
  },

  themes(): ThemeRecord[] {
    // The parts are cut from the id at its last hyphen: "theme-classic-dark" gives the theme
    // "theme-classic" and the mode "dark". A new id must keep that shape.
    return THEMES.map(({ id, nameKey, modeKey }) => ({
      id,
      name: translate(nameKey),
      themeId: id.replace(/-\w+$/, ''),
      modeId: id.replace(/.*-/, ''),
      modeName: translate(modeKey),
    }));
  },
  setTheme(id: string): ThemeRecord[] | '' {
    // Former names are mapped before the search, so "theme-tramor-dark" finds "theme-new-dark",
    // and the record that is stored carries the present id. An unknown id leaves the current theme
    // as it was and returns an empty string.
    const found = theme.themes().find((each) => each.id === currentThemeId(id));
    if (!found) return '';
    theme.currentTheme = found;
    return [found];
  },
  themeColors(): tables.ColourTable {
    return THEMES.find((each) => each.id === theme.currentTheme.id)?.colors ?? tables.newLightColors;
  },
  personalizationColors(): Record<string, PersonalizationColor> {
    const { palette } = theme.themeColors();
    const entries: PersonalizationColor[] = [
      {
        id: 'default',
        name: translate('Default', plain),
        backgroundColorClass: 'primary-bg-color',
        value: DEFAULT_COLORS[theme.currentTheme.id] ?? '#0066D4',
      },
      {
        id: 'alabaster',
        name: translate('Alabaster', plain),
        backgroundColorClass: 'alabaster',
        value: palette.white.value,
      },
      ...CHOICES.map(({ id, nameKey, shade }) => ({
        id,
        name: translate(nameKey, plain),
        backgroundColorClass: `${id}0${shade / 10}`,
        value: palette[id][shade].value,
      })),
    ];
    // Keyed by id, with the default first. The class of a choice ends in a zero and a tenth of its
    // shade: amber with shade 90 becomes "amber09".
    return Object.fromEntries(entries.map((entry) => [entry.id, entry]));
  },
  /** Maps each colour that a user may choose to the same colour in another shade. */
  colorMap(to: tables.Shade): Record<string, string> {
    const { palette } = theme.themeColors();
    // Keys are the colour values themselves, not the ids. If two choices had the same value in a
    // palette, the later one would decide the result.
    return Object.fromEntries(
      CHOICES.map(({ id, shade }) => [palette[id][shade].value, palette[id][to].value]),
    );
  },
};
