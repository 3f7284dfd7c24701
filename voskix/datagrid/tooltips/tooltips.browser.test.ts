/*
 * Checks in a real browser when a grid's tooltip shows, what it says and what takes it away. The
 * helpers build a narrow grid under fake timers, raise the pointer event that starts the wait,
 * move the clock on and read the result, which is false while the tooltip is hidden. Because
 * elements keep their tooltip data, some tests show the same tooltip twice with a change in
 * between, to prove that the second text is not a stale one.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import '../../css/index.css';
import type { Column, Datagrid } from '../Datagrid';
import { makeGrid } from '../testing/grids';

/**
 * The tags are part of the value: the tooltip's text equals this string only if they were escaped
 * and not taken as markup.
 */
const LONG = '<b>A text</b> that is far too long for its narrow cell';

function gridOf(column: Column = {}, settings = {}): Datagrid {
  // The clock is faked before the grid is made, so that every wait of the grid runs on it.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const columns = [{ id: 'value', field: 'value', name: 'Value', ...column }];
  const dataset = [{ value: 'Short' }, { value: LONG }];
  // The real pointer, wherever an earlier test has left it, must not reach the grid.
  const host = $('<div style="width: 180px; pointer-events: none">');
  return makeGrid(
    { columns: columns.map((each) => ({ ...each, width: 170 })), dataset, enableTooltips: true, ...settings },
    host,
  );
}
const shown = (grid: Datagrid) => grid.isGridtooltip() && grid.tooltip.text();
/**
 * The default of 400 is just the wait of the tooltip, so 399 must still show nothing.
 */
function hover(grid: Datagrid, target: JQuery, ms = 400) {
  target.trigger('mouseenter');
  vi.advanceTimersByTime(ms);
  return shown(grid);
}

test('only a text that is cut shows, after a wait, as text, until the grid scrolls', () => {
  const grid = gridOf();
  const [short, long] = [grid.cellNode(0, 0), grid.cellNode(1, 0)];
  expect([hover(grid, short), hover(grid, long, 399)]).toEqual([false, false]);
  // Leaving cancels the showing that was one millisecond away, so even a further second brings
  // nothing.
  long.trigger('mouseleave');
  vi.advanceTimersByTime(1000);
  expect([shown(grid), hover(grid, long)]).toEqual([false, LONG]);
  grid.bodyWrapperCenter.trigger('scroll');
  expect(shown(grid)).toBe(false);
});

test('a title always shows and is taken off; a column’s markup is cleaned', () => {
  const grid = gridOf({ tooltip: (row) => (row ? '<i onclick="run()">Own</i>' : '') });
  const header = grid.headerNodes().attr('title', 'In full');
  expect([hover(grid, header), header.attr('title')]).toEqual(['In full', undefined]);
  // The column's function gives an empty text for row 0, and that silences the cell. Row 1 gets
  // the markup, less its handler.
  expect(hover(grid, grid.cellNode(0, 0))).toBe(false);
  hover(grid, grid.cellNode(1, 0));
  expect(grid.tooltip.children('.tooltip-content').html()).toBe('<i>Own</i>');
});

test('Shift+F1 shows a cell’s message at once, and the Escape that hides it goes no further', () => {
  const grid = gridOf({}, { enableTooltips: false });
  const outside = vi.fn();
  grid.showCellError(0, 0, 'Wrong', 'error');
  const press = (key: string) => grid.cellNode(0, 0).trigger($.Event('keydown', { key, shiftKey: true }));
  press('F1');
  expect([shown(grid), grid.tooltip.is('.is-error')]).toEqual(['Wrong', true]);
  // This listener is bound after F1 was pressed, so the only key it could count is the Escape.
  grid.element.parent().on('keydown', outside);
  press('Escape');
  expect([shown(grid), outside.mock.calls.length]).toEqual([false, 0]);
});

test('a row’s status and a filter’s operator show as they are by now', () => {
  const grid = gridOf({ filterType: 'text' }, { filterable: true });
  const status = () => hover(grid, grid.element.find('.icon-rowstatus'));
  grid.rowStatus(0, 'error', 'no <stock>');
  expect(status()).toBe('No <stock>');
  // Without a message the status falls back to its own name, and the hover must not repeat the
  // earlier text.
  grid.rowStatus(0, 'error');
  expect(status()).toBe('Error');

  const button = () => grid.element.find('.datagrid-filter-wrapper .btn-menu');
  expect(hover(grid, button())).toBe('Contains');
  button().trigger('mouseleave');
  // The wait lets the hiding run, which drops the data kept with the button; only then is the new
  // operator read.
  vi.advanceTimersByTime(400);
  grid.setFilterConditions([{ columnId: 'value', operator: 'equals', value: 'a' }]);
  expect(hover(grid, button())).toBe('Equals');
});

test('a header’s icon explains its column, and a long press on a cell shows its message', () => {
  const grid = gridOf({ headerIconTooltip: 'As <b>measured</b>' });
  // The heading and the explanation are two paragraphs, so their joined text has no space between
  // them.
  expect(hover(grid, grid.element.find('.datagrid-header-icon'))).toBe('ValueAs measured');
  grid.hideTooltip();
  grid.headerNodes().trigger($.Event('keydown', { key: 'F1', shiftKey: true }));
  expect(shown(grid)).toBe('ValueAs measured');
  grid.showCellError(0, 0, 'Wrong');
  grid.cellNode(0, 0).trigger('longpress');
  expect(shown(grid)).toBe('Wrong');
});
