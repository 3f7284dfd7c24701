/*
 * Checks how the page changes its theme and header colour, through the root element's classes, the
 * links and style element in the head, and the events heard on the root. All tests share one
 * document and one `personalization`, so each begins by going back to the new light theme without
 * colours. The load and error events of style sheets are triggered by hand, which lets a test
 * choose their order.
 */
import $ from 'jquery';
import { beforeEach, expect, test } from 'vitest';
import '../../locale/english';
import { theme } from '../theme';
import { Personalize, personalization, setColors, setTheme } from './Personalize';

const root = $(document.documentElement);
const heard: unknown[][] = [];
root.on('colorschanged themechanged', (event, given) => {
  heard.push([event.type, given.theme, given.colors]);
});
const rules = () => $('#vosk-personalization').text();
const sheets = () =>
  $('link')
    .map((_i, link) => `${link.id}:${link.getAttribute('href')}`)
    .get();

beforeEach(() => {
  // The order counts: without a link in the head the theme switches at once, and `heard` is
  // emptied last to drop the events of this reset.
  $('head').empty();
  setTheme('theme-new-light');
  setColors('default');
  heard.length = 0;
});

test('the new sheet replaces the old one when it has come', () => {
  $('head').append('<link id="stylesheet" rel="x" href="/css/theme-new-light.min.css?v=2">');
  expect(personalization.getThemeFromStylesheet()).toBe('theme-new-light');
  setTheme('theme-tramor-dark');
  expect(root.attr('class')).toContain('theme-new-dark');
  expect(theme.currentTheme).toMatchObject({ id: 'theme-new-dark', name: 'New dark', modeName: 'Dark' });
  expect(sheets()).toEqual(['stylesheet:/css/theme-new-dark.min.css', ':/css/theme-new-light.min.css?v=2']);
  expect($('.personalize-overlay')).toHaveLength(1);
  // The colours are applied straight away, but `themechanged` waits for the sheet to load.
  expect(heard).toEqual([['colorschanged', 'theme-new-dark', 'default']]);
  $('link').first().trigger('load');
  expect(sheets()).toEqual(['stylesheet:/css/theme-new-dark.min.css']);
  expect(heard[1]).toEqual(['themechanged', 'theme-new-dark', '#6fb2ff']);

  setTheme('theme-classic-light');
  $('link').first().trigger('error');
  expect(sheets()).toEqual(['stylesheet:/css/theme-new-dark.min.css']);
  expect(root.attr('class')).toContain('theme-new-dark');

  // One that did not load can be chosen again, and of two in a row the last one counts, whichever comes first.
  setTheme('theme-classic-light');
  setTheme('theme-new-contrast');
  // Each link goes in before the one it replaces, so the newest is first. Its load removes both
  // older sheets, and the former one's load then changes nothing.
  const [newest, former] = $('link').get();
  $(newest ?? []).trigger('load');
  $(former ?? []).trigger('load');
  expect(sheets()).toEqual(['stylesheet:/css/theme-new-contrast.min.css']);
  expect(root.attr('class')).toContain('theme-new-contrast');
});

test('a page whose styles hold all themes switches at once', () => {
  setTheme('theme-classic-dark');
  // With no link to wait for, `themechanged` comes first, the reverse of a switch that loads a
  // sheet.
  expect(heard.map(([type]) => type)).toEqual(['themechanged', 'colorschanged']);
  expect(theme.personalizationColors().default?.value).toBe('#50535A');
  expect(Object.keys(theme.personalizationColors()).join(' ')).toBe(
    'default alabaster amber amethyst azure emerald graphite ruby slate turquoise',
  );
});

test('colours of the header: by name, by value, back again; anything else is no style', () => {
  setColors('amber');
  expect(rules()).toContain(`--vosk-header: ${theme.personalizationColors().amber?.value}`);
  setColors({ header: '#fff' });
  expect(rules()).toContain('--vosk-on-header: black');
  personalization.setColors(null);
  personalization.updated({ colors: '' });
  // Only the two real choices are heard: null is ignored, and `updated` skips empty values.
  expect(heard).toHaveLength(2);
  setColors('red} body{display:none');
  // What is no colour gives empty rules, yet the style element stays; only the default removes it.
  expect(rules()).toBe('');
  setColors({ header: 'default' });
  expect($('#vosk-personalization')).toHaveLength(0);
});

test.each([
  ['navy', '#000080', 'white'],
  ['rgb(255, 240, 0)', '#fff000', 'black'],
])('the colour text %s', (color, ground, text) => {
  setColors(color);
  expect(rules()).toContain(`--vosk-header: ${ground}`);
  expect(rules()).toContain(`--vosk-on-header: ${text}`);
});

test('a colour chosen by name is reported by its value, also with the next theme', () => {
  setColors('amber');
  setTheme('theme-new-dark');
  // One value in the set means that all three events agree: `setColors` keeps the value in the
  // settings, not the name.
  expect(new Set(heard.map((each) => each[2]))).toEqual(
    new Set([theme.personalizationColors().amber?.value]),
  );
});

test('an instance of its own starts with its settings', () => {
  // The element is not in the page, yet theme and font still go to the root element.
  new Personalize($('<div>'), { theme: 'theme-new-contrast', font: 'source' });
  expect(theme.currentTheme.id).toBe('theme-new-contrast');
  expect(root.hasClass('font-source')).toBe(true);
});
