/*
 * Times how long a grid takes to sort 10,000 rows, against a grid without validation rules and
 * against a hand-written table. Grids are built outside the timed rounds. A round puts the rows
 * back in their unsorted order, forgets the last sort, then sorts, forces a layout and checks what
 * was drawn.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { compare } from '../../../tools/compare';
import { Datagrid, type Row } from '../Datagrid';
import { benchColumns, benchRows, drawPlainTable, PAGE_SIZE } from '../testing/benchRows';

const hostOf = (): HTMLElement => $('<div style="width: 1200px">').appendTo('body')[0] as HTMLElement;
afterEach(() => void $('body').empty());

test('sorting with rules', async () => {
  const unsorted = benchRows(10_000);
  // Every other customer is missing.
  for (const [at, row] of unsorted.entries()) if (at % 2) row.customer = '';
  const timed = (validate?: string) => {
    const host = hostOf();
    // The two grids share the row objects but not the array, so sorting one leaves the other's
    // order alone.
    const dataset = [...unsorted];
    const columns = benchColumns().map((column) =>
      /customer|place/.test(String(column.id)) ? { ...column, validate } : column,
    );
    const grid = new Datagrid(host, { dataset, columns, paging: true, pagesize: PAGE_SIZE });
    return async () => {
      dataset.splice(0, dataset.length, ...unsorted);
      // With the last sort forgotten, the call below counts as a change and sorts ascending.
      // Otherwise the second round would turn the order round.
      grid.sortColumn = {};
      const start = performance.now();
      grid.setSortColumn('order');
      // The outcomes are shown in a later turn.
      await new Promise((done) => setTimeout(done));
      // Reading the box makes the browser finish its layout within the measured time.
      host.getBoundingClientRect();
      // Errors must be there with the rule and absent without it, which shows that the validation
      // was drawn before the clock stopped.
      expect(host.querySelectorAll('td.error').length > 0).toBe(Boolean(validate));
      return { ms: performance.now() - start };
    };
  };
  await compare('a grid of 10,000 rows sorted with rules for two columns', {
    bare: timed(),
    beside: 'without rules',
    ours: timed('required'),
    rounds: 31,
    limit: 3,
  });
});

test.each(['customer', 'price'])('sorting by %s', async (field) => {
  const unsorted = benchRows(10_000);
  const [plain, host] = [hostOf(), hostOf()];
  const dataset = [...unsorted];
  const grid = new Datagrid(host, { dataset, columns: benchColumns(), paging: true, pagesize: PAGE_SIZE });
  const byField = (one: Row, other: Row): number => {
    const [x, y] = [one[field], other[field]] as [string, string];
    return x < y ? -1 : x > y ? 1 : 0;
  };
  // `toSorted` makes a copy, so `unsorted` keeps the order that the rounds start from.
  const [first] = unsorted.toSorted(byField);
  /** Every round begins with rows in no order: those that are sorted already take a fraction of the time. */
  const timed = (element: HTMLElement, sort: () => void) => () => {
    dataset.splice(0, dataset.length, ...unsorted);
    grid.sortColumn = {};
    const start = performance.now();
    sort();
    element.getBoundingClientRect();
    // The clock stops before the check, so looking up the cell costs neither side time.
    const ms = performance.now() - start;
    expect(element.querySelector('tbody td')?.textContent).toBe(first?.order);
    return { ms };
  };
  // Both sides work on the same `dataset`: the table's round sorts the grid's array in place, and
  // the refill at the start of the next round undoes that.
  await compare(`a grid of 10,000 rows, 100 to a page, sorted by ${field} beside a hand-written table`, {
    bare: timed(plain, () => drawPlainTable(plain, dataset.sort(byField))),
    ours: timed(host, () => grid.setSortColumn(field)),
    rounds: 61,
    limit: 2,
  });
  grid.destroy();
});
