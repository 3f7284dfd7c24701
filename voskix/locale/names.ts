import { cultures } from './state';

/** The culture that carries the texts and the day and month names of its language. */
export const defaultLocales: readonly { lang: string; default: string }[] = [
  'af-ZA ar-EG bg-BG cs-CZ da-DK de-DE el-GR en-US es-ES et-EE fi-FI fr-FR he-IL hi-IN hr-HR hu-HU id-ID it-IT',
  'ja-JP ko-KR lt-LT lv-LV ms-bn nb-NO nl-NL nn-NO no-NO pl-PL pt-PT ro-RO ru-RU sk-SK sl-SI sv-SE th-TH tl-PH',
  'tr-TR uk-UA vi-VN zh-CN',
]
  .flatMap((row) => row.split(' '))
  .map((name) => ({ lang: name.slice(0, 2), default: name }));

/** Cultures whose texts differ from those of their language's default culture. */
export const translatedLocales: readonly string[] = ['pt-BR', 'zh-Hant', 'zh-TW'];

/** Cultures without texts of their own: they take those of their language. */
const REGIONAL = 'ar-SA en-AU en-GB en-IN en-NZ en-ZA es-419 es-AR es-MX es-US fr-CA ms-my zh-Hans'.split(
  ' ',
);

export const cultureNames: readonly string[] = [
  ...defaultLocales.map((row) => row.default),
  ...translatedLocales,
  ...REGIONAL,
].sort();

/** The language of a culture: "en" for "en-AU". */
export const remapLanguage = (name = ''): string => name.split('-')[0]?.toLowerCase() ?? '';

export function parentLocale(name = ''): { lang?: string; default?: string } {
  const lang = remapLanguage(name);
  return defaultLocales.find((row) => row.lang === lang) ?? {};
}

/**
 * The culture that a requested name stands for: "de" and "de-AT" are served by "de-DE". A language that is not
 * in the list may have a file of its own. Nothing for what is no name at all: it would become part of an address.
 */
export function correctLocale(name = ''): string {
  if (!/^[a-z]{2,3}(-[a-z\d]+)*$/i.test(name)) return '';
  if (name in cultures) return name;
  const known = cultureNames.find((each) => each.toLowerCase() === name.toLowerCase());
  return known ?? parentLocale(name).default ?? name;
}

/** The entry of `languages` that a requested name stands for. */
export function correctLanguage(name = ''): string {
  const locale = correctLocale(name);
  return translatedLocales.includes(locale) ? locale : remapLanguage(locale);
}
