/*
 * Times one filter over 10,000 rows in a paged grid and the same filter in a plain table. Both
 * sides run through one timing closure, which filters, forces the layout and then checks the
 * result, and compare receives the two closures with the number of rounds and the limit.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { compare } from '../../../tools/compare';
import { Datagrid } from '../Datagrid';
import { benchColumns, benchRows, drawPlainTable, PAGE_SIZE } from '../testing/benchRows';

test('a filter', async () => {
  const hostOf = (): HTMLElement => $('<div style="width: 1200px">').appendTo('body')[0] as HTMLElement;
  const [plain, host, rows] = [hostOf(), hostOf(), benchRows(10_000)];
  const grid = new Datagrid(host, {
    dataset: benchRows(10_000),
    columns: benchColumns().map((column) => ({
      ...column,
      filterType: column.id === 'due' ? 'date' : 'text',
    })),
    filterable: true,
    paging: true,
    pagesize: PAGE_SIZE,
  });
  /** Each round has another word than the one before, so that other rows are drawn. */
  const inTurns = (filter: (word: string) => void, shown: HTMLElement) => {
    // Each call of inTurns keeps its own count, so both sides start with "valve" and then
    // alternate.
    let round = 0;
    return () => {
      const word = round++ % 2 ? 'pump' : 'valve';
      const start = performance.now();
      filter(word);
      // Reading the box makes the browser finish the layout inside the measured time.
      shown.getBoundingClientRect();
      const ms = performance.now() - start;
      const cells = [...shown.querySelectorAll('tbody td:nth-child(2)')];
      // This stands after the clock has stopped, so checking costs neither side anything.
      expect(cells.filter((cell) => cell.textContent.toLowerCase().includes(word))).toHaveLength(PAGE_SIZE);
      return { ms };
    };
  };
  await compare('a grid of 10,000 rows filtered beside a hand-written table', {
    bare: inTurns(
      (word) =>
        drawPlainTable(
          plain,
          rows.filter(({ customer }) => String(customer).toLowerCase().includes(word)),
        ),
      plain,
    ),
    ours: inTurns((value) => grid.applyFilter([{ columnId: 'customer', operator: 'contains', value }]), host),
    rounds: 31,
    limit: 2.5,
  });
  grid.destroy();
  $('body').empty();
});
