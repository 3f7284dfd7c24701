/*
 * Plays the part of the network for culture files: a test asks for a culture, looks at the scripts
 * this puts into the head, then registers a record and fires the load or error event by hand.
 * Registered cultures, pending files and the current choice live in module state that outlasts a
 * test. So a test picks cultures that the ones before it left alone, and `beforeEach` renews the
 * head and goes back to English.
 */
import $ from 'jquery';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Locale } from './english';
import type { CultureRecord } from './state';

const scripts = () => [...document.head.querySelectorAll('script')];
const addresses = () => scripts().map((script) => new URL(script.src).pathname);

/** What the page does when the file of a culture has come. */
function arrive(name: string, record: CultureRecord = {}): void {
  // Registration has to come before the load event: the loader's onload looks for the record and,
  // finding none, treats the file as failed.
  Locale.addCulture(name, record);
  const script = scripts().find((each) => each.src.endsWith(`/${name}.js`));
  script?.dispatchEvent(new Event('load'));
}
const speaking = (
  word: string,
  direction: 'left-to-right' | 'right-to-left' = 'left-to-right',
): CultureRecord => ({
  direction,
  messages: { Light: { id: 'Light', value: word } },
});
/**
 * The first two differ while a file is on its way: the name wanted is set at once, that of the
 * data in use follows.
 */
const state = () => [
  Locale.currentLocale.name,
  Locale.currentLocale.dataName,
  Locale.currentLanguage.name,
  Locale.translate('Light'),
];

beforeEach(() => {
  // The loader finds its folder from this address: without the query and the library's own name
  // "/lib/" is left, and "cultures/" is added.
  $('head').empty().append('<script type="none" src="/lib/voskix.min.js?v=1">');
  Locale.set('en-US');
});

test('English is there from the start', async () => {
  expect(state()).toEqual(['en-US', 'en-US', 'en', 'Light']);
  expect(await Locale.set('en-US')).toBe('en-US');
  expect(scripts()).toHaveLength(1);
});

test('a region comes after its language, each file once; the last choice counts', () => {
  const heard: unknown[] = [];
  Locale.set('fr-CA').done((name) => heard.push(name));
  Locale.set('fr-CA').done((name) => heard.push(name));
  // Index 0 is the library's own script. The second request adds no script, as both wait for the
  // same deferred.
  expect(addresses().slice(1)).toEqual(['/lib/cultures/fr-FR.js', '/lib/cultures/fr-CA.js']);
  expect(state()).toEqual(['fr-CA', 'en-US', 'en', 'Light']);
  arrive('fr-FR', speaking('Clair'));
  arrive('fr-CA');
  expect(heard).toEqual(['fr-CA', 'fr-CA']);
  expect(state()).toEqual(['fr-CA', 'fr-CA', 'fr', 'Clair']);

  Locale.set('it-IT');
  Locale.set('en-US');
  // The record is registered all the same, but the callback sees that the current name is no
  // longer "it-IT" and stops.
  arrive('it-IT', speaking('Chiaro'));
  expect(state()).toEqual(['en-US', 'en-US', 'en', 'Light']);
});

test('a language changes texts and direction, not the culture', () => {
  let isDone = false;
  Locale.setLanguage('he').done(() => {
    isDone = Locale.isRTL();
  });
  expect(state()).toEqual(['en-US', 'en-US', 'en', 'Light']);
  arrive('he-IL', speaking('בהירה', 'right-to-left'));
  expect(isDone).toBe(true);
  expect(state()).toEqual(['en-US', 'en-US', 'he', 'בהירה']);
  expect([document.documentElement.lang, document.documentElement.dir]).toEqual(['he', 'rtl']);
  Locale.set('en-US');
  expect([document.documentElement.lang, document.documentElement.dir]).toEqual(['en-US', 'ltr']);
});

test('cultures with texts of their own speak them, and their language speaks its own again after them', () => {
  Locale.addCulture('zh-Hant', speaking('淺色'));
  Locale.addCulture('zh-CN', speaking('浅色'));
  // "zh" holds the texts of zh-CN until now. While zh-Hant is current its texts stand under that
  // key, and the others are set aside until the next culture is adopted.
  Locale.set('zh-Hant');
  expect(state()).toEqual(['zh-Hant', 'zh-Hant', 'zh', '淺色']);
  expect(Locale.translate('Light', { language: 'zh' })).toBe('淺色');
  expect(Locale.currentLanguage).toBe(Locale.languages.zh);
  expect(Locale.useLanguage()).toBe(Locale.currentLanguage);
  Locale.set('en-US');
  expect(Locale.translate('Light', { language: 'zh' })).toBe('浅色');
  Locale.set('zh-CN');
  expect(state()).toEqual(['zh-CN', 'zh-CN', 'zh', '浅色']);
});

test("a region whose own file is there waits for its language's texts, once, and does without them", () => {
  const heard: unknown[] = [];
  const choose = (name: string) => Locale.set(name).done((done) => heard.push(done));
  // Registering a record without messages already asks for es-ES, so `choose` finds that file
  // pending.
  Locale.addCulture('es-MX', {});
  choose('es-MX');
  expect([heard, ...state()]).toEqual([[], 'es-MX', 'es-MX', 'es', 'Light']);
  arrive('es-ES', speaking('Claro'));
  expect([heard, ...state()]).toEqual([['es-MX'], 'es-MX', 'es-MX', 'es', 'Claro']);

  Locale.addCulture('ar-SA', {});
  choose('ar-SA');
  scripts().at(-1)?.dispatchEvent(new Event('error'));
  // The failed ar-EG is asked for again, yet the region resolves at once, since "ar" is now noted
  // as waited for.
  choose('ar-SA');
  expect(heard).toEqual(['es-MX', 'ar-SA', 'ar-SA']);
});

test('a region whose texts are stuck on their way holds nothing up for longer than once', () => {
  vi.useFakeTimers();
  // Runs after a failed expectation too, so later tests get the real clock back.
  onTestFinished(() => void vi.useRealTimers());
  Locale.addCulture('ms-my', {});
  expect(Locale.set('ms-my').state()).toBe('pending');
  vi.advanceTimersByTime(5000);
  expect(Locale.set('ms-my').state()).toBe('resolved');
});

test('a file that a page asks for by itself, for use at once', () => {
  Locale.appendLocaleScript('da-DK');
  Locale.appendLocaleScript('nl-NL', true);
  arrive('da-DK', speaking('Lys'));
  arrive('nl-NL', speaking('Licht'));
  expect(state()).toEqual(['nl-NL', 'nl-NL', 'nl', 'Licht']);
  expect(Locale.appendedLocales).toContain('da-DK');
});

test('a file that does not come: told to everyone who waits, and the page goes on as it was', async () => {
  const waiting = Locale.set('sv-SE');
  scripts().at(-1)?.dispatchEvent(new Event('error'));
  await expect(waiting).rejects.toBeUndefined();
  expect(state()).toEqual(['en-US', 'en-US', 'en', 'Light']);
  expect(Locale.formatDate(new Date(2024, 2, 5))).toBe('3/5/2024');

  // The failure removed both the script and its deferred, so this puts in a new script.
  const again = Locale.set('sv-SE');
  arrive('sv-SE', speaking('Ljus'));
  expect([await again, ...state()]).toEqual(['sv-SE', 'sv-SE', 'sv-SE', 'sv', 'Ljus']);
});

test('the page says where the files are and what lets them run', () => {
  globalThis.VoskConfig = { nonce: 'abc' };
  // A path that is set wins over the one found from the library's script.
  Locale.culturesPath = '/elsewhere/';
  Locale.minify = true;
  Locale.getLocale('fi', 'finnish');
  expect(scripts().at(-1)).toMatchObject({ nonce: 'abc', async: false });
  expect(addresses().at(-1)).toBe('/elsewhere/finnish.min.js');
  globalThis.VoskConfig = undefined;
  Locale.minify = false;
});

test('icons that point along the line turn round, but not in a month view', () => {
  $('body').html(['save', 'close', 'save'].map((icon) => `<p>${$.createIcon(icon)}</p>`).join(''));
  // Of the two "save" icons, the last sits in a month view and must keep its direction.
  $('p').last().addClass('monthview');
  Locale.flipIconsHorizontally();
  const flipped = () =>
    $('svg')
      .map((_i, icon) => ($(icon).hasClass('icon-rtl-rotate') ? 1 : 0))
      .get();
  expect(flipped()).toEqual([1, 0, 0]);
  Locale.flipIconsHorizontally(false);
  expect(flipped()).toEqual([0, 0, 0]);
});
