import { remapLanguage } from './names';
import { current, type LanguageRecord, type LocaleChoice, languages } from './state';

export interface TranslateOptions extends LocaleChoice {
  /** Nothing in place of "[Key]" when no language has the text. */
  showAsUndefined?: boolean;
  showBrackets?: boolean;
}

/** The language of a call. A locale changes it only while the page speaks the language of its own locale. */
export function languageOf({ locale, language }: LocaleChoice = {}): LanguageRecord | undefined {
  const chosen = language ? languages[language] : undefined;
  const own = languages[current.language.name];
  if (chosen || !locale) return chosen ?? own;
  return (current.language.name !== current.locale.name && own) || languages[remapLanguage(locale)];
}

/** The text of a key: in the language asked for, else in English. A key that nobody knows is shown in brackets. */
export function translate(key: string, given?: TranslateOptions): string;
export function translate(key: string, given: TranslateOptions | boolean): string | undefined;
export function translate(key: string, given: TranslateOptions | boolean = {}): string | undefined {
  if (key === '&nsbp;') return '';
  const options = typeof given === 'boolean' ? { showAsUndefined: given } : given;
  for (const messages of [languageOf(options)?.messages, languages.en?.messages])
    if (messages && Object.hasOwn(messages, key)) return messages[key]?.value;
  if (options.showAsUndefined) return undefined;
  return options.showBrackets === false ? key : `[${key}]`;
}
