/*
 * Drives the autocomplete in a browser: each test puts a field into the page, types into it, calls
 * its methods or answers in place of its source, and then compares the list's markup, the field's
 * value, the events or the records chosen. Results come after a pause and the source's answer, so
 * the tests poll for a list or an event before they press the next keys. The list is looked up by
 * the one id that all fields share, so every test needs the empty page that the hook leaves
 * behind.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import { BusyIndicator } from '../../overlays/busyindicator/BusyIndicator';
import '../../page/findComponents';
import {
  Autocomplete,
  type AutocompleteSettings,
  type ResultRecord,
  type SourceResponse,
} from './Autocomplete';

/**
 * Appends a focused field and gathers the records of its "selected" events in `chosen`. The focus
 * matters, since an answer opens no list for a field that has lost it. A test that needs a longer
 * pause passes its own `delay`, which wins because the settings are spread last.
 */
function create(settings: Given<AutocompleteSettings>) {
  const input = $('<input>').appendTo('body').trigger('focus');
  const chosen: ResultRecord[] = [];
  input.on('selected', (_event, _anchor, record: ResultRecord) => void chosen.push(record));
  return { autocomplete: new Autocomplete(input, { delay: 1, ...settings }), input, chosen };
}
/**
 * Reads the inner markup instead of the text, so that marks and escaped characters count in a
 * comparison. Without a list it gives an empty array.
 */
const shown = (): string[] => Array.from($('#autocomplete-list a > span'), (text) => text.innerHTML);

// The controls are destroyed while their elements are still there. The spies must go as well, or
// the next test would measure and fetch through them.
afterEach(() => {
  $('body').destroy().empty();
  vi.restoreAllMocks();
});

// The third label holds an entity as plain text. Escaping gives its ampersand an `amp` of its own,
// which must stay unmarked, while the two that belong to the label are marked. In the fourth row
// the term falls into `i` and `(p`, and the bracket is an ordinary character, not part of a
// pattern.
test.each([
  ['wordStartsWith', 'a', 'Banana apple', 'B<i>a</i>nana apple'],
  ['contains', 'an', 'Banana', 'B<i>an</i><i>an</i>a'],
  ['contains', 'amp', 'R&amp; <clamp>', 'R&amp;<i>amp</i>; &lt;cl<i>amp</i>&gt;'],
  ['keyword', 'i (p ', 'Pipe (p)', 'P<i>i</i>pe <i>(p</i>)'],
] as const)('%s marks "%s" in "%s", and the choice is plain again', (filterMode, term, label, markup) => {
  const { autocomplete, input } = create({ filterMode });
  autocomplete.openList(term, [label]);
  expect(shown()).toEqual([markup]);
  expect(autocomplete.select($('#ac-list-option0'))).toMatchObject({ label, value: label, index: 0 });
  expect([input.val(), $('#autocomplete-list').length]).toEqual([label, 0]);
});

// Typing `p` leaves Pipe and Pump. Down twice reaches Pump; Down and Up goes around from the first
// to the last, which is Pump again. In the third row Up takes the last and Down leaves the list,
// so `p` is back and Enter has nothing to choose. The value 0 must come through as it is and not
// be taken for a missing one.
test.each([
  ['{ArrowDown}{ArrowDown}{Enter}', 'Pump', [0], true],
  ['{ArrowDown}{ArrowUp}{Tab}', 'Pump', [0], false],
  ['{ArrowUp}{ArrowDown}{Enter}{Escape}', 'p', [], true],
])('%s leaves "%s"', async (keys, text, values, staysInField) => {
  const { input, chosen } = create({ source: ['Pipe', 'Valve', { label: 'Pump', value: 0 }] });
  await userEvent.keyboard('p');
  await expect.poll(() => shown().length).toBe(2);
  await userEvent.keyboard(keys);
  await expect.poll(() => input.attr('aria-expanded')).toBe('false');
  expect([input.val(), chosen.map((record) => record.value), input.is(':focus')]).toEqual([
    text,
    values,
    staysInField,
  ]);
});

// Enter without an open list makes the browser announce `p` in the last two rows. The result must
// then be told separately: when the focus leaves in the second row, at the next Enter in the
// third, where the Tab after it adds nothing.
test.each([
  ['p', '{Tab}', ['Pump']],
  ['p{Enter}', '{Tab}', ['p', 'Pump']],
  ['p{Enter}', '{Enter}{Tab}', ['p', 'Pump']],
])('after %s, a chosen result and %s the page is told %j', async (typed, keys, values) => {
  const { input } = create({ source: ['Pump', 'Valve'] });
  const told: unknown[] = [];
  // A native listener, because `trigger('change')` of jQuery does not reach one.
  input[0]?.addEventListener('change', () => told.push(input.val()));
  await userEvent.keyboard(typed);
  await expect.poll(() => shown().length).toBe(1);
  await userEvent.keyboard(`{ArrowDown}{Enter}${keys}`);
  expect(told).toEqual(values);
});

test('what was typed last comes back, and a result is chosen while the answer to it is awaited', async () => {
  const { input, chosen } = create({ source: ['Pump', 'Pumpkin'], delay: 200 });
  await userEvent.keyboard('pu');
  await expect.poll(() => shown().length).toBe(2);
  // The list of `pu` is still open while `m` waits out the delay, so the arrow moves in it: the
  // field shows Pump, `typed` keeps `pum`, and Escape puts that back.
  await userEvent.keyboard('m{ArrowDown}{Escape}');
  expect(input.val()).toBe('pum');
  await userEvent.keyboard('p');
  await expect.poll(() => shown().length).toBe(2);
  await userEvent.keyboard('k{ArrowDown}{ArrowDown}');
  // Longer than the delay of 200. Had the request for `pumpk` outlived the arrow keys, the list
  // would be drawn anew by now without a current line, and Enter would choose nothing.
  await new Promise((done) => setTimeout(done, 250));
  await userEvent.keyboard('{Enter}');
  expect(chosen).toMatchObject([{ label: 'Pumpkin' }]);
});

// The template writes no index, so a search by value would take the last match: South among the
// old candidates, Pump among the new ones. Only the record kept for the line itself gives North.
test('a line stands for its own record, also beside one of equal value or after new candidates', () => {
  const template = '<li data-value="{{value}}"><a href="#"><span>{{label}}</span></a></li>';
  const { autocomplete, chosen } = create({ template, highlightMatchedText: false });
  autocomplete.openList('p', [
    { label: 'Pipe', value: '1', site: 'North' },
    { label: 'Pipe', value: '1', site: 'South' },
  ]);
  autocomplete.currentDataSet = [{ label: 'Pump', value: '1' }];
  $('#autocomplete-list a').first().trigger('click');
  expect(chosen).toMatchObject([{ label: 'Pipe', site: 'North' }]);
});

test('a list that gets wider than its field makes the page no wider while it is measured', () => {
  const { autocomplete, input } = create({});
  input.css({ position: 'absolute', right: 0, width: 100 });
  const widths = new Set<number>();
  const { outerWidth } = $.fn;
  // Notes the page's scroll width at every measurement and then measures as usual. The original
  // was read before the spy replaced it, or the mock would call itself.
  vi.spyOn($.fn, 'outerWidth').mockImplementation(function (this: JQuery, ...given: unknown[]) {
    widths.add(document.documentElement.scrollWidth);
    return outerWidth.apply(this, given as []) as never;
  });
  autocomplete.openList('p', ['Pump that fills the second line of the harbour plant']);
  expect([...widths]).toEqual([innerWidth]);
});

test('a second field takes the list over, and a click chooses', async () => {
  const [first, second] = [create({}), create({})];
  first.autocomplete.openList('p', ['Pipe']);
  second.autocomplete.openList('p', ['Pump']);
  await userEvent.click(page.getByRole('option'));
  expect([first.input.is('.is-open'), first.input.val(), second.input.val()]).toEqual([false, '', 'Pump']);
});

test('an outdated answer leaves the list as it is, and a failed one takes away the results of the last term', async () => {
  const responses = new Map<string, SourceResponse>();
  create({ source: (term, respond) => responses.set(term, respond) });
  // Each key waits until the request before it has gone out. Only `pu` is answered on the way, so
  // its result is on show while `pum` is awaited.
  for (const [key, term] of ['p', 'pu', 'pum'].map((term) => [term.slice(-1), term] as const)) {
    await userEvent.keyboard(key);
    await expect.poll(() => responses.has(term)).toBe(true);
    if (term === 'pu') responses.get(term)?.(term, ['Pump']);
  }
  responses.get('p')?.('p', ['Pipe']);
  expect(shown()).toEqual(['<i>Pu</i>mp']);
  // The false marks the answer as failed. As `pum` is the last term, the list of `pu` closes.
  responses.get('pum')?.('pum', [], false);
  expect(shown()).toEqual([]);
});

test('who leaves and types the same again keeps its results when the first answer comes last', async () => {
  const responses: SourceResponse[] = [];
  const { input } = create({ source: (_term, respond) => responses.push(respond) });
  await userEvent.keyboard('p');
  await expect.poll(() => responses.length).toBe(1);
  await userEvent.keyboard('{Tab}');
  // Focusing selects the field's text, so the second `p` replaces the first. Both requests then
  // have the same term, and comparing terms could not tell them apart.
  input.trigger('focus');
  await userEvent.keyboard('p');
  await expect.poll(() => responses.length).toBe(2);
  for (const respond of responses.reverse()) respond('p', ['Pump']);
  expect(shown()).toEqual(['<i>P</i>ump']);
});

// The ampersand of the second keyword goes out as %26, or it would end the parameter. Both replies
// hold the pump, which is listed once.
test('an address is asked for each keyword, and the replies are joined', async () => {
  const pump = { label: 'Red pump', kind: 'part' };
  const replies = { '/s?q=red': [pump], '/s?q=a%26b': [pump, { label: 'A&B seal', kind: 'part' }] };
  vi.spyOn($, 'getJSON').mockImplementation(
    (url) => Promise.resolve(replies[url as keyof typeof replies]) as never,
  );
  create({ source: '/s?q=', filterMode: 'keyword', highlightMatchedText: false })
    .input.val('red a&b ')
    .trigger('input');
  await expect.poll(shown).toEqual(['Red pump', 'A&amp;B seal']);
});

// The source never answers, so "complete" can only come from dropping the request.
test('Escape ends a request that has no answer yet', async () => {
  const { input } = create({ source: () => {} });
  const heard: string[] = [];
  input.on('start complete', ({ type }) => void heard.push(type));
  await userEvent.keyboard('p');
  await expect.poll(() => heard).toEqual(['start']);
  await userEvent.keyboard('{Escape}');
  expect(heard).toEqual(['start', 'complete']);
});

test('a busy field takes all keys while its source is asked, until the focus leaves, and none while the page blocks it', async () => {
  const { input } = create({ source: () => {} });
  new BusyIndicator(input);
  const isBlocked = () => input.hasClass('is-blocked');
  await userEvent.keyboard('47');
  await expect.poll(isBlocked).toBe(true);
  await userEvent.keyboard('11{Tab}');
  await expect.poll(isBlocked).toBe(false);
  // This "start" comes from the page and not from a request of the field, so keys are refused. The
  // focus has selected the text, and an `x` that got through would replace all of `4711`.
  input.trigger('start').trigger('focus');
  await userEvent.keyboard('x');
  expect(input.val()).toBe('4711');
});

test('a field that is started again while its source is asked can be typed in', async () => {
  const { autocomplete, input } = create({ source: () => {} });
  const heard: string[] = [];
  input.on('start complete', ({ type }) => void heard.push(type));
  await userEvent.keyboard('p');
  await expect.poll(() => heard).toEqual(['start']);
  // New settings drop the open request, and "complete" must follow, or whatever "start" has set
  // going would not end.
  autocomplete.updated({ delay: 2 });
  expect(heard).toEqual(['start', 'complete']);
});

test('the results go when a script moves the focus on, but not with the keyboard of a tablet', async () => {
  vi.spyOn(Environment, 'features', 'get').mockReturnValue({ ...Environment.features, touch: true });
  const { input } = create({ source: ['Pump'] });
  const left = vi.fn();
  input.on('safe-blur', left);
  await userEvent.keyboard('p');
  await expect.poll(() => shown().length).toBe(1);
  // Nothing has the focus now, which on a touch device passes for a keyboard put away: "safe-blur"
  // is raised, yet the list stays.
  input[0]?.blur();
  await expect.poll(() => left.mock.calls.length).toBe(1);
  expect(shown()).toHaveLength(1);
  input[0]?.focus();
  // Another field has the focus this time, so the same check closes the list.
  $('<input>').insertAfter(input)[0]?.focus();
  await expect.poll(() => $('#autocomplete-list').length).toBe(0);
});
