import $ from 'jquery';
import { flipIconsHorizontally } from './flipIcons';
import { correctLanguage, correctLocale, parentLocale, remapLanguage } from './names';
import {
  type CultureRecord,
  cultures,
  current,
  type LanguageRecord,
  languages,
  speaksRightToLeft,
} from './state';

export const files = {
  /** The folder of the culture files, with a slash at its end. Found beside the library's script when empty. */
  culturesPath: '',
  /** Whether the minified files are loaded. */
  minify: false,
};

const LIBRARY = /voskix(.?min)?(.[a-z\d]+)?\.js$/;
export function getCulturesPath(): string {
  if (files.culturesPath) return files.culturesPath;
  for (const script of document.scripts) {
    const source = script.src.replace(/\?.*/, '');
    if (script.id === 'voskix-script') return source.replace(/[^/]*$/, '');
    if (LIBRARY.test(source)) files.culturesPath = `${source.replace(LIBRARY, '')}cultures/`;
  }
  return files.culturesPath;
}

/**
 * The outcome of each culture file that was asked for. A page asks for a file only once; for one that has not come, as
 * without a network, it asks again when it is next needed.
 */
export const arrivals: Record<string, JQuery.Deferred<string>> = {};

function arrivalOf(name: string, fileName = name): JQuery.Promise<string> {
  if (cultures[name]) return $.Deferred<string>().resolve(name).promise();
  if (!arrivals[name]) {
    arrivals[name] = $.Deferred<string>();
    appendScript(name, fileName, arrivals[name]);
  }
  return arrivals[name].promise();
}

/** Asks for one culture file. One that belongs to a parent becomes the current culture after it. */
export function appendLocaleScript(
  name: string,
  makeCurrent = false,
  parentName?: string,
  fileName?: string,
): void {
  if (parentName) arrivalOf(parentName);
  const arrival = arrivalOf(name, fileName);
  if (makeCurrent || parentName) arrival.done(() => setCurrentLocale(name, cultures[name]));
}

function appendScript(name: string, fileName: string, arrival: JQuery.Deferred<string>): void {
  const script = document.createElement('script');
  script.async = false; // run in the order in which they were asked for: a region after its language
  script.src = `${getCulturesPath()}${fileName}${files.minify ? '.min' : ''}.js`;
  const nonce = globalThis.VoskConfig?.nonce;
  if (typeof nonce === 'string') script.nonce = nonce;
  const fail = (): void => {
    delete arrivals[name];
    script.remove();
    arrival.reject();
  };
  script.onload = () => (cultures[name] ? arrival.resolve(name) : fail());
  script.onerror = fail;
  document.head.append(script);
}

/** One promise for each culture that somebody waits for, also after its file has failed to come. */
const awaited: Record<string, JQuery.Deferred<void>> = {};

/** Runs a step once a culture is registered, whoever has asked for its file. */
export function whenRegistered(name: string, run: () => void): void {
  awaited[name] ??= $.Deferred<void>();
  awaited[name].done(run);
}

/** Registers a culture; the culture files call it. */
export function addCulture(name: string, record: CultureRecord, parent?: LanguageRecord): void {
  record.name = name;
  cultures[name] = record;
  const home = parentLocale(name).default;
  if (record.messages) {
    const language = {
      direction: record.direction ?? parent?.direction ?? ('' as const),
      nativeName: record.nativeName ?? parent?.nativeName ?? '',
      messages: record.messages,
    };
    const key = remapLanguage(name);
    languages[name] = { name, ...language };
    if (name === home || !languages[key]) enterLanguage({ name: key, ...language });
  } else if (home) arrivalOf(home);
  // The page's own culture file: nobody asks for it.
  const isFirst = name === current.locale.name && !current.locale.dataName;
  if (isFirst) adopt(name, record);
  awaited[name]?.resolve();
  delete awaited[name];
  // What was made before it came writes its texts anew. The page's direction is its own.
  if (isFirst) $(document.documentElement).triggerHandler('culturechanged');
}

/** A language's own entry, while a culture with other texts stands under its key: "zh" while Taiwan is current. */
let setAside: LanguageRecord | undefined;

function enterLanguage(entry: LanguageRecord): void {
  if (entry.name === setAside?.name) setAside = entry;
  else {
    languages[entry.name] = entry;
    if (entry.name === current.language.name) current.language = entry;
  }
}

/** Makes a culture current, and with it the entry under its language's key. */
function adopt(name: string, record: CultureRecord): void {
  current.locale = { name, data: record, dataName: name };
  const key = remapLanguage(name);
  if (setAside) languages[setAside.name] = setAside;
  const translated = name === parentLocale(name).default ? undefined : languages[name];
  setAside = translated && languages[key];
  if (translated) languages[key] = { ...translated, name: key };
  current.language = languages[key] ?? { name: key };
}

/** Tells the page its language and direction, and those controls that `initialize` does not start again. */
export function updateLanguageTag(name: string): void {
  const root = document.documentElement;
  root.lang = name;
  root.dir = speaksRightToLeft() ? 'rtl' : 'ltr';
  $(root).triggerHandler('culturechanged');
  flipIconsHorizontally(speaksRightToLeft());
}

/** Makes a culture the current one; without its record only the name changes. */
export function setCurrentLocale(name: string, record?: CultureRecord): void {
  current.locale = { ...current.locale, name };
  if (!record) return;
  adopt(name, record);
  updateLanguageTag(name);
}

/** How long a page waits for a culture before it goes on with the one at hand. */
const PATIENCE_MS = 5000;

/**
 * Runs a step when a culture is there, or will not come: at once if that is known, and after a few seconds if its file
 * stalls. `again` runs when it comes after all.
 */
export function whenSettled(
  arrival: JQuery.Promise<unknown> | undefined,
  run: () => void,
  again?: () => void,
): void {
  if (arrival?.state() !== 'pending') {
    run();
    return;
  }
  let isLate = false;
  const timer = setTimeout(() => {
    isLate = true;
    run();
  }, PATIENCE_MS);
  arrival.always(() => {
    clearTimeout(timer);
    if (!isLate) run();
    else if (arrival.state() === 'resolved') again?.();
  });
}

/** The languages whose texts a region has waited for. It does so once: where they don't come, the page works without them. */
const askedFor = new Set<string>();

/** Makes a culture available. */
export function getLocale(name?: string, fileName?: string): JQuery.Promise<string | undefined> | undefined {
  if (!name) return undefined;
  const wanted = correctLocale(name);
  if (!wanted) return $.Deferred<undefined>().resolve(undefined).promise();
  // English fills the gaps of all others, and a region speaks its language's texts.
  const { lang = '', default: home = wanted } = parentLocale(wanted);
  for (const first of ['en-US', home]) if (first !== wanted) arrivalOf(first);
  // They come before the culture, unless the page has brought the file of its region.
  if (!cultures[wanted] || languages[lang] || askedFor.has(lang)) return arrivalOf(wanted, fileName);
  const [texts, spoken] = [arrivalOf(home), $.Deferred<string>()];
  whenSettled(texts, () => askedFor.add(lang));
  texts.always(() => spoken.resolve(wanted));
  return spoken.promise();
}

/** The language chosen since the last choice of a culture, which brings its own. */
let chosenLanguage = '';

function takeLanguage(): void {
  const entry = languages[chosenLanguage];
  if (!entry) return;
  current.language = entry;
  updateLanguageTag(chosenLanguage);
}

/** Makes a culture the current one, and its language with it. The last choice counts, not the last file. */
export function set(name?: string): JQuery.Promise<string | undefined> {
  const wanted = correctLocale(name);
  const arrival = getLocale(wanted);
  if (!arrival) return $.Deferred<undefined>().resolve(undefined).promise();
  chosenLanguage = '';
  // A region's dates and numbers may be there before its texts.
  setCurrentLocale(wanted, arrival.state() === 'pending' ? cultures[wanted] : undefined);
  return arrival
    .done(() => {
      if (current.locale.name !== wanted) return;
      setCurrentLocale(wanted, cultures[wanted]);
      takeLanguage();
    })
    .fail(() => {
      // The page goes on with the culture that it has, and says so.
      const { name, dataName } = current.locale;
      if (name === wanted && dataName) setCurrentLocale(dataName);
    });
}

/** Makes a language the current one; the culture, that is dates and numbers, stays. */
export function setLanguage(name: string): JQuery.Promise<string | undefined> {
  const key = correctLanguage(name);
  chosenLanguage = key;
  const arrival = languages[key] ? undefined : getLocale(correctLocale(key));
  return (arrival ?? $.Deferred<string | undefined>().resolve(key).promise()).done(takeLanguage);
}
