/*
 * Exercises cell validation through a real grid: values are typed with `enter` or checked with
 * `validateAll`, and the tests then read the marks, events and toolbar that result. Outcomes are
 * collected and shown together in a later turn, so a test has to advance the fake clock after an
 * entry before it looks at the cells. Rules live in the shared `Validation.rules`, which is why
 * those added here are taken out again when their test finishes.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Validation, type ValidationRule } from '../../validation/Validation';
import { editors } from '../editors';
import { formatters } from '../formatters';
import { editable, enter } from '../testing/edits';
import { heard, partsTree, texts } from '../testing/grids';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());
/**
 * One millisecond is enough to run the zero-delay callback in which the collected outcomes are
 * shown.
 */
const nextTurn = () => vi.advanceTimersByTime(1);

/**
 * Registers a rule that passes only for 'good' and reports its own name as the message, unless
 * `rule` overrides these.
 */
function addRule(name: string, rule: Partial<ValidationRule> = {}): void {
  Validation.rules[name] = { type: 'error', message: name, check: (value) => value === 'good', ...rule };
  onTestFinished(() => void delete Validation.rules[name]);
}

test('failures are listed by type, outlast a render, and go when the value passes', () => {
  for (const name of ['one', 'two']) addRule(name);
  addRule('hint', { type: 'info' });
  // No rule is called 'unknown', so that name is skipped and the other three still report.
  const grid = editable({ validate: 'one unknown two hint' }, [{ value: 'good' }]);
  const events = heard(grid, 'cellerror cellinfo exiteditmode');
  enter(grid, 0, 'bad');
  nextTurn();
  // Leaving edit mode comes first because outcomes wait for the next turn. Two failures of one
  // type share one event and become a bulleted list; the single hint stays plain.
  expect(events).toMatchObject([
    ['exiteditmode', {}],
    ['cellerror', { message: '• one<br/>• two', value: 'bad' }],
    ['cellinfo', { message: 'hint' }],
  ]);
  grid.renderRows();
  expect(grid.element.find('td.error.info[data-infomessage="hint"][aria-invalid] .icon')).toHaveLength(2);
  enter(grid, 0, 'good');
  nextTurn();
  expect(grid.element.find('td.error, td.info, td[aria-invalid], td .icon')).toHaveLength(0);
});

test.each([
  ['date', editors.Date, '13/45/2026', '4/2/2026'],
  ['time', editors.Time, '25:70', '14:30'],
])('what can’t be read as a %s is marked where it was typed', (_name, editor, wrong, right) => {
  const rows = [{ value: '' }, { value: 'soon' }];
  const grid = editable({ editor, timeFormat: 'HH:mm' }, rows);
  const marked = () => {
    nextTurn();
    return grid.element
      .find('td.error')
      .get()
      .map((cell) => grid.dataRowIndex(cell));
  };
  enter(grid, 0, wrong);
  expect(marked()).toEqual([0]);
  grid.setSortColumn('value', false);
  expect(marked()).toHaveLength(1);
  // Sorting may have moved the corrected row, so it is found as the one that doesn't hold 'soon'.
  enter(
    grid,
    rows.findIndex(({ value }) => value !== 'soon'),
    right,
  );
  expect(marked()).toEqual([]);
});

test.each<[string, unknown]>([
  ['a text', '2026-03-04T10:30:00'],
  ['a number', new Date(2026, 2, 4, 10, 30).getTime()],
])('a corrected day or time is no fault where the row holds %s', (_name, value) => {
  const columns = [
    {
      id: 'day',
      field: 'day',
      editor: editors.Date,
      formatter: formatters.Date,
      validate: 'date availableDate',
    },
    { id: 'time', field: 'time', editor: editors.Time, formatter: formatters.Time, validate: 'time' },
  ];
  const grid = editable({}, [{ day: value, time: value }], { columns });
  enter(grid, 0, '4/2/2026');
  enter(grid, 0, '2:45 PM', 1);
  nextTurn();
  expect([texts(grid), texts(grid, 1), grid.element.find('td.error').length]).toEqual([
    ['4/2/2026'],
    ['2:45 PM'],
    0,
  ]);
});

test('the late answer to an older value is dropped', () => {
  const answers: ((passes: boolean, shows: boolean) => void)[] = [];
  // The fourth argument of `check` is the callback that reports the outcome; keeping it lets the
  // test choose when each check answers.
  addRule('slow', { async: true, check: (...given) => answers.push(given[3] as (typeof answers)[0]) });
  const grid = editable({ validate: 'slow' }, [{ value: 'a' }]);
  enter(grid, 0, 'bad');
  enter(grid, 0, 'good');
  // The newer check answers first. The failure for 'bad' then belongs to a check that is no longer
  // the cell's `newest`, so it is not shown.
  answers[1]?.(true, true);
  answers[0]?.(false, true);
  nextTurn();
  expect(grid.element.find('td.error')).toHaveLength(0);
});

test('a tree’s row is checked by its own record', () => {
  const grid = editable({ field: 'name', validate: 'required' }, partsTree(), { treeGrid: true });
  enter(grid, 1, '');
  nextTurn();
  expect(grid.dataRowIndex(grid.element.find('td.error'))).toBe(1);
});

test('the toolbar names the pages of messages that are out of sight, and follows their rows', () => {
  // With 25 rows a page, the empty values at 25 and 60 fall on pages 2 and 3, and the alert at row
  // 40 on page 2.
  const dataset = Array.from({ length: 70 }, (_each, at) => ({ value: at === 25 || at === 60 ? '' : 'a' }));
  const grid = editable({ validate: 'required' }, dataset, { paging: true, pagesize: 25 });
  const pages = (type: string) =>
    grid.toolbar.find(`.table-errors .icon-${type}`).attr('aria-label')?.match(/\d+/g);
  grid.validateAll();
  nextTurn();
  grid.showCellError(40, 0, 'Look', 'alert');
  expect([pages('error'), pages('alert')]).toEqual([['2', '3'], ['2']]);
  // Removing row 25 drops its message and moves the later ones up by one: 60 becomes 59 and 40
  // becomes 39.
  grid.removeRow(25);
  expect(grid.nonVisibleCellErrors.map(({ row }) => row)).toEqual([59, 39]);
  grid.clearCellError(59, 0, 'error');
  expect([pages('error'), pages('alert')]).toEqual([undefined, ['2']]);
  grid.clearNonVisibleCellErrors(39, 0, 'alert');
  expect(grid.element.siblings('.toolbar')).toHaveLength(0);
});

test('a toolbar that the page asked for stays when the messages go', () => {
  // One row a page puts row 1 out of sight, so its message is one for the toolbar.
  const grid = editable({}, [{ value: 'a' }, { value: 'b' }], {
    paging: true,
    pagesize: 1,
    toolbar: { title: 'Parts' },
  });
  grid.showCellError(1, 0, 'Wrong', 'error');
  grid.clearCellError(1, 0, 'error');
  expect(grid.element.siblings('.toolbar').find('.title').html()).toBe('Parts');
});
