/*
 * Tests the accordion's state, events and data on a small outline, in which each header and
 * content is known by its id. Opening and closing show in the classes at once here, so most checks
 * follow a call or click without waiting. The body is emptied after each test, because the helpers
 * search the whole page.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { Accordion, type AccordionSettings } from './Accordion';

const header = (id: string, href = '#') =>
  `<div class="accordion-header" id="${id}"><a href="${href}"><span>${id}</span></a></div>`;
const pane = (inner: string) => `<div class="accordion-pane">${inner}</div>`;
/**
 * The stray spaces and the line break must be gone from the text in the records, which reads "Some
 * gate".
 */
const content = (id: string) => pane(`<div class="accordion-content" id="${id}"> Some\n  ${id} </div>`);
/**
 * Three headers stand at the top: site with a content, units with the nested headers cooler and
 * pump, and manual, which has a link but no pane.
 */
const MARKUP = `<div class="accordion">
  ${header('site')}${content('gate')}
  ${header('units')}${pane(header('cooler') + content('serial') + header('pump') + content('seal'))}
  ${header('manual', '#manual')}</div>`;

const create = (settings?: Given<AccordionSettings>, markup = MARKUP) =>
  new Accordion($(markup).appendTo('body'), settings);
/**
 * Lists matches in document order and leaves out elements without an id.
 */
const ids = (selector: string) => [...$(`[id]${selector}`)].map(({ id }) => id);
const open = () => ids('.accordion-header.is-expanded');

afterEach(() => void $('body').destroy().empty());

test('a nested header opens its ancestors, and closes the other branches unless several panes may be open', async () => {
  const accordion = create();
  await accordion.expand('site');
  // Opening cooler also opens units, its ancestor, and closes site. Opening pump then closes only
  // its sibling cooler.
  await accordion.expand('cooler');
  expect(open()).toEqual(['units', 'cooler']);
  await accordion.expand('pump');
  expect(open()).toEqual(['units', 'pump']);
  expect(accordion.expand('nothing')).toBeUndefined();

  accordion.element.accordion({ allowOnePane: false });
  $('#site a').trigger('click');
  expect(open()).toEqual(['site', 'units', 'pump']);
  expect($('#site .btn').text()).toBe('Collapse');
});

test('announces each step; a refusal changes nothing, and a header without a pane cannot open', () => {
  const accordion = create();
  const heard: string[] = [];
  accordion.element.on(
    'expand afterexpand collapse aftercollapse selected followlink',
    ({ type }) => void heard.push(type),
  );
  // The handler refuses once, for site. The second rejection has another cause: manual has no pane
  // to open.
  accordion.element.one('beforeexpand', () => false);
  expect(accordion.expand('site')?.state()).toBe('rejected');
  expect(accordion.expand('manual')?.state()).toBe('rejected');
  expect([open(), $('#site a').attr('aria-expanded')]).toEqual([[], 'false']);

  accordion.settings.rerouteOnLinkClick = false;
  for (const target of ['#site a', '#site .btn', '#manual']) $(target).trigger('click');
  // The link of site opens its pane and then selects it, its expander closes the pane without
  // selecting, and manual only reports a link to follow.
  expect(heard).toEqual(['expand', 'afterexpand', 'selected', 'collapse', 'aftercollapse', 'followlink']);
});

test('a filter opens the way to its match and hides the rest, until it is taken back', () => {
  const accordion = create();
  accordion.filter($('#seal'));
  expect(open()).toEqual(['units', 'pump']);
  expect(ids('.filtered')).toEqual(['site', 'gate', 'cooler', 'serial', 'manual']);
  // Taking the filter back also closes the headers that it had opened.
  accordion.unfilter();
  expect([open(), ids('.filtered')]).toEqual([[], []]);

  // A filter that matches nothing hides everything, and it must still count as a filter, or
  // nothing would bring the headers back.
  accordion.filter($());
  accordion.unfilter();
  expect(ids('.filtered')).toEqual([]);
});

test('gives its outline as records, flat with the descendants first', () => {
  const accordion = create();
  expect(
    accordion
      .toData(true)
      .map(({ index }) => index)
      .join(' '),
  ).toBe('0.0 0 1.0.0 1.0 1.1.0 1.1 1 2');
  expect(accordion.toData()[0]).toMatchObject({
    text: 'site',
    children: [{ type: 'content', contentText: 'Some gate' }],
  });
});

test('opens what the markup selects, takes headers that are added later, and asks the source first', () => {
  const source = vi.fn<NonNullable<AccordionSettings['source']>>();
  // Puts the class is-selected on pump, which must open both pump and units but mark only units as
  // child-selected.
  const accordion = create({}, MARKUP.replace('" id="pump"', ' is-selected" id="pump"'));
  expect([open(), ids('.child-selected')]).toEqual([['units', 'pump'], ['units']]);

  accordion.element.append(header('notes'), pane(''));
  // Builds the new header alone, while the source applies to the whole accordion from now on.
  accordion.updated($('#notes'), { source });
  $('#notes .btn').trigger('click');
  expect(open()).not.toContain('notes');
  const [parts, done] = source.mock.lastCall ?? [];
  parts?.pane.append('<div class="accordion-content">Loaded</div>');
  // The pane stays closed until the source reports that it is done.
  done?.();
  expect(open()).toEqual(['notes']);
});

test('a pane whose content comes late leaves the section open to which the user has gone on', () => {
  const answers: (() => void)[] = [];
  const accordion = create({ source: (_parts, done) => void answers.push(done) });
  const press = (id: string) => $(`#${id} a`).trigger('focus').trigger('click');
  press('units');
  press('site');
  answers[1]?.();
  $('<input>').appendTo('#gate').trigger('focus');
  // The answer for units comes after the user has moved into site, so it must not open units and
  // close the pane he works in.
  answers[0]?.();
  expect(open()).toEqual(['site']);
  // This is a new request, made after that move, so its answer does open units.
  accordion.expand('units');
  answers[2]?.();
  expect(open()).toEqual(['units']);
});
