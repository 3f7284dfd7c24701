/*
 * Checks which controls `initialize` starts, and which culture and direction the page has
 * afterwards. The tests share one document and one `Locale`, so their order counts: the second
 * leaves 'de-DE' as the current locale, and the third expects it when its own culture fails. The
 * end of a load is played by dispatching `load` or `error` on the last script element.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { controlOf } from '../core/Control';
import { Environment } from '../core/Environment';
import { createIconElement } from '../core/icons';
import { Locale } from '../locale/english';
import '../overlays/icon/Icon';
import { inCulture } from '../testing/cultures';
import './Initialize';

const icon = (attributes = '') => `<svg class="icon" ${attributes}><use href="#icon-close"></use></svg>`;
const started = (root: JQuery) =>
  root
    .find('svg')
    .map((_i, element) => (controlOf(element, 'icon') ? 1 : 0))
    .get();

test('starts the controls of a part of the page, but not what starts itself', () => {
  const outside = $(`<div class="no-init"><div>${icon()}</div></div>`).appendTo('body');
  const part = $(
    `<div>${icon()}${icon('data-init="true"')}<p data-init="false">${icon()}</p></div>`,
  ).appendTo('body');
  part.append('<b data-translate="Amber"></b>');
  const heard: unknown[] = [];
  part.on('initialized', (_event, given) => heard.push(given.locale.name));

  part.initialize().initialize('en-US');
  outside.children().initialize();
  // The second icon carries `data-init` itself and the third stands inside an element that does.
  // The attribute's value plays no part.
  expect(started(part)).toEqual([1, 0, 0]);
  // The root that is started is not excluded itself, but `closest` finds the `.no-init` around it.
  expect(started(outside)).toEqual([0]);
  expect(part.find('b').text()).toBe('Amber');
  expect(heard).toEqual(['en-US', 'en-US']);

  const svg = $(icon()).initialize();
  expect(controlOf(svg, 'icon')).toBeDefined();
});

test('waits for its culture, and keeps the language that the page speaks', () => {
  const part = $(`<div>${icon()}</div>`).appendTo('body').initialize('de-DE');
  expect(started(part)).toEqual([0]);
  // The culture must be there before `load` is dispatched, since the controls start on that event.
  Locale.addCulture('de-DE', { messages: {} });
  $('script').last()[0]?.dispatchEvent(new Event('load'));
  expect(started(part)).toEqual([1]);

  Locale.setLanguage('en');
  part.initialize();
  // The bare call passes on 'de-DE' with 'en', because 'en' differs from the locale's first two
  // letters. Both are current, so nothing is set again.
  expect([Locale.currentLocale.name, Locale.currentLanguage.name]).toEqual(['de-DE', 'en']);
});

test('without its culture the page starts in the one at hand, and asks again next time', () => {
  const part = $(`<div>${icon()}</div>`).appendTo('body').initialize('et-EE');
  $('script').last()[0]?.dispatchEvent(new Event('error'));
  expect([started(part), Locale.currentLocale.name]).toEqual([[1], 'de-DE']);
  part.initialize('et-EE');
  expect($('script').last().attr('src')).toContain('et-EE');
});

test("the page's own direction holds until the locale changes, and everyone reads the same one", async () => {
  const direction = () => [document.dir, Locale.isRTL(), Environment.rtl];
  await inCulture('fr-CA');
  expect(Locale.formatNumber(1.5)).toBe('1,50');
  document.dir = 'rtl';
  // Both calls name the current locale, so neither sets it again and the page's 'rtl' stays.
  $('<div>').initialize().initialize('fr-CA');
  expect(direction()).toEqual(['rtl', true, true]);
  expect(createIconElement('caret-left').hasClass('icon-rtl-rotate')).toBe(true);
  $('<div>').initialize('en-US');
  expect(direction()).toEqual(['ltr', false, false]);
});
