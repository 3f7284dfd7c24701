// Small grids for tests.
import $ from 'jquery';
import { onTestFinished } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import { Datagrid, type DatagridSettings, type Row } from '../Datagrid';

/** Rows with the ids 0, 1, 2 … and the names "Part 0", "Part 1" … */
export const parts = (count: number): Row[] =>
  Array.from({ length: count }, (_each, id) => ({ id, name: `Part ${id}` }));

/** A grid in the page, which ends with the test. Its columns are "id" and "name" unless others are given. */
export function makeGrid(settings: Given<DatagridSettings> = {}, host = $('<div>')): Datagrid {
  const frame = $('<div>').append(host).appendTo('body');
  const columns = ['id', 'name'].map((field) => ({ id: field, field, name: field }));
  const grid = new Datagrid(host, { columns, ...settings });
  onTestFinished(() => {
    grid.destroy();
    frame.remove();
  });
  return grid;
}

/** The texts of a column in the rows that are shown. */
export const texts = (grid: Datagrid, column = 0): string[] =>
  grid.element
    .find(`tbody > tr:not(.is-hidden, .is-filtered) > [aria-colindex="${column + 1}"]`)
    .get()
    .map((cell) => cell.textContent.trim());

/** Collects the arguments of events on the grid's element, each list led by the event's name. */
export function heard(grid: Datagrid, events: string): unknown[][] {
  const calls: unknown[][] = [];
  grid.element.on(events, (event, ...given) => void calls.push([event.type, ...given]));
  return calls;
}

/** The rows a to f. The first has the children b, with the child c, and d; the root e has the child f. */
export const partsTree = (): Row[] => [
  {
    name: 'a',
    expanded: true,
    children: [{ name: 'b', expanded: true, children: [{ name: 'c' }] }, { name: 'd' }],
  },
  { name: 'e', children: [{ name: 'f' }] },
];
