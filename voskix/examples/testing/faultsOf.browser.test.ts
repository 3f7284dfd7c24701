/*
 * Tests the fault finder itself by handing it controls with known faults. A small control does its
 * work through the base class and then calls a function from its settings, which adds one fault.
 * withPlant wraps that function into an example, and faultsOf lets the example live twice and
 * returns its findings as text. The table expects a matching finding for each fault; the tests
 * after it expect silence about a sound control and a finding about records that do not come from
 * the example's data.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { safeUrl } from '../../core/addresses';
import { Control, type ControlName, control } from '../../core/Control';
import { DOM } from '../../core/elements';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { pageElement } from '../../core/pageElement';
import { Locale } from '../../locale/Locale';
import { renderLoop } from '../../page/renderLoop';
import type { Data, Example } from '../Example';
import { faultsOf } from './faultsOf';

const DEFAULTS = { label: '', note: '', link: '', plant: (_control: Planted): unknown => undefined };
const NAME = 'planted' as ControlName;

/** A sound control that uses all that the base offers, and then does what a test plants in it. */
@control(NAME, DEFAULTS as never)
class Planted extends Control<typeof DEFAULTS> {
  box = $();
  /**
   * What is made here goes through the base or the page helpers, so that a control without a plant
   * leaves nothing behind. The last test but one depends on that.
   */
  override build(): void {
    const { label, note, link, plant } = this.settings;
    this.box = this.own($('<div>').appendTo(this.element));
    // Each setting has its own way in: the label as text, the link through safeUrl and the note
    // through DOM.html. Several plants in the table go round just one of these.
    this.box.append($('<a>', { href: safeUrl(link, '#'), text: label }), '<p>');
    DOM.html(this.box.find('p'), note, '*');
    pageElement('planted-popup', '<div hidden>').text(label);
    this.setAttr(this.element, { 'data-state': 'on' });
    this.setClass(document.body, 'has-planted');
    // The callbacks from here on do nothing. They are there to be still active when the control is
    // destroyed.
    this.listen(window, 'resize focus', () => {});
    this.after(5000, () => {});
    this.inLoop({ id: 'endless', updateCallback: () => {} });
    this.own(new ResizeObserver(() => {})).observe(document.body);
    // Comes last, so that a plant finds the box filled: "an unchecked address" needs the link that
    // is already in it.
    plant(this);
  }
}

/**
 * Settings are a function, so each life fills them from its own data, sample or hostile. The
 * spread of more comes last and can replace them altogether.
 */
const withPlant = (plant: (control: Planted) => unknown, more?: Partial<Example>): Example => ({
  about: 'A control with a planted fault.',
  control: NAME,
  // The span is the text that "the page's text as markup" reads. The attack gets hold of the stage
  // before the control is created.
  draw: () => '<div><span>Pump</span></div>',
  settings: (data: Data) =>
    ({
      label: data.text('Valve'),
      note: data.markup('<b>Worn</b>'),
      link: data.url('#valve'),
      plant,
    }) as never,
  ...more,
});
const nothing = (): void => {};

// Findings come from different moments of a life. Leaks are looked for after the control is
// destroyed, while axe runs only in the first life, after opening. The colour #222 is expected
// under the dark theme, because contrast is checked again in each further theme.
test.each<[string, (control: Planted) => unknown, RegExp]>([
  ['a handler', () => $(document).on('click.planted', nothing), /handler "click.planted" on document/],
  ['a listener', () => window.addEventListener('scroll', nothing), /listener for "scroll"/],
  [
    'an observer',
    () => new MutationObserver(nothing).observe(document, { childList: true }),
    /MutationObserver/,
  ],
  ['a timer', () => setTimeout(nothing, 60_000), /setTimeout from testing\/faultsOf.browser/],
  ['an interval', () => setInterval(nothing, 50), /setInterval/],
  ['a render-loop item', () => renderLoop.register(nothing, undefined, 'spin'), /render-loop item "spin"/],
  ['a popup', () => $('<div class="stray">').appendTo('body'), /element div.stray/],
  ['a class', ({ element }) => element.addClass('is-open'), /\.is-open on div/],
  ['an attribute', ({ element }) => element.attr('data-open', 'true'), /\[data-open\] on div/],
  ['a label as markup', ({ box, settings }) => box.append(`<i>${settings.label}</i>`), /became markup/],
  [
    'a label in an attribute',
    ({ box, settings }) => box.append(`<i title="${settings.label}"></i>`),
    /became markup/,
  ],
  [
    'a label cleaned in place of escaped',
    ({ box, settings }) => DOM.append(box, settings.label, '*'),
    /became markup/,
  ],
  [
    'a label parsed outside the page',
    ({ settings }) => $('<div>').html(settings.label),
    /code from data ran/,
  ],
  [
    "the page's text as markup",
    ({ box, element }) => box.append(element.children('span').text()),
    /became markup/,
  ],
  ['a label escaped twice', ({ box, settings }) => box.text(escapeHTML(settings.label)), /escaped twice/],
  ['uncleaned markup', ({ box, settings }) => box.append(settings.note), /markup was not cleaned/],
  [
    'an unchecked address',
    ({ box, settings }) => box.find('a').attr('href', settings.link),
    /address was not checked/,
  ],
  ['a button without a name', ({ box }) => box.append('<button type="button">'), /axe, button-name/],
  ['a colour of its own', ({ box }) => box.css('color', '#222'), /theme-new-dark, axe, color-contrast/],
  ['an unknown icon', ({ box }) => box.append(createIcon('nowhere')), /no icon "nowhere"/],
  ['an unknown text', ({ box }) => box.append(Locale.translate('Nowhere')), /no text for \[Nowhere\]/],
  ['a warning', () => console.warn('old name'), /console.warn: old name/],
  ['a late error', () => Promise.reject(new Error('late')), /uncaught: Error: late/],
  ['an error', () => JSON.parse('{'), /thrown: SyntaxError/],
])('finds %s', async (_, plant, fault) => {
  // One plant may cause several findings, so the pattern may match anywhere among them. No
  // findings give an empty text, which fails.
  expect((await faultsOf(withPlant(plant))).join('\n')).toMatch(fault);
});

test('finds nothing in a sound control, also after the broken ones', async () => {
  expect(await faultsOf(withPlant(nothing))).toEqual([]);
  // Puts the icon into the control's element and not into the box, which the control owns. A class
  // left like this is a fault in the table; here the selectors in stays excuse both.
  const leave = ({ element }: Planted) => element.addClass('is-done').append('<i class="receipt">');
  expect(await faultsOf(withPlant(leave, { stays: ['.is-done', '.receipt'] }))).toEqual([]);
});

// These settings are a plain object, so their values bypass the data that the attack supplies.
// They also replace the plant, so the one finding comes from checkCoverage in the second life, and
// its text is only searched for the name because faultsOf puts a heading before it.
test('finds records that the attack would pass by', async () => {
  const settings = { label: 'Valve', dataset: [{ name: 'Pump' }] } as never;
  expect(await faultsOf(withPlant(nothing, { settings }))).toEqual([expect.stringContaining('"dataset"')]);
});
