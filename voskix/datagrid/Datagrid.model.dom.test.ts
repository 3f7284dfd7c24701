// Sorting, filtering, paging, grouping, selecting and editing, mixed from a seed, against a plain model of the same rows.
import $ from 'jquery';
import { expect, test } from 'vitest';
import { editors } from './editors';
import { formatters } from './formatters';
import { makeGrid, texts } from './testing/grids';
import { type Job, JobTable } from './testing/JobTable';

/**
 * The ampersand in 'nut & bolt' has to be escaped in markup. Filtering or searching for '&' finds
 * just this name.
 */
const WORDS = ['pump', 'seal', 'valve', 'filter', 'belt', 'sensor', 'nut & bolt'];
const SITES = ['North', 'South', 'East', 'West', 'Yard', 'Quay'];
const [BOX, ID, NAME, HOURS] = [0, 1, 2, 3];
/** `GRID_SEEDS=200` makes a longer hunt. */
const SEEDS = Array.from({ length: Number(process.env.GRID_SEEDS ?? 6) }, (_each, at) => at + 1);

test.each(SEEDS)('seed %i', (seed) => {
  // Seed 1 first gives 382258049, whose remainder by 7 is 5, so record 0 is named 'sensor'.
  let state = seed * 7919;
  const below = (count: number): number => {
    state = (state * 48271) % 2147483647;
    return state % count;
  };
  const oneOf = <T>(list: readonly T[]): T => list[below(list.length)] as T;
  const dataset = Array.from({ length: 14 }, (_each, id) => ({
    id,
    name: oneOf(WORDS),
    site: oneOf(SITES),
    hours: below(12),
  }));
  // A second array of the same objects, in the order of their ids. Sorting `dataset` cannot
  // disturb it, and edits have to show in these very records.
  const records = [...dataset];
  // Seeds divisible by 3 go without pages, and the model then puts all rows on one. Otherwise 14
  // rows make pages of 4, 4, 4 and 2.
  const paging = seed % 3 !== 0;
  const model = new JobTable(dataset, paging ? 4 : Number.MAX_SAFE_INTEGER);
  const grid = makeGrid({
    columns: [
      { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
      { id: 'id', field: 'id' },
      { id: 'name', field: 'name', filterType: 'text', editor: editors.Input },
      { id: 'hours', field: 'hours', filterType: 'integer', editor: editors.Input },
    ],
    dataset,
    frozenColumns: { left: seed % 2 ? ['selectionCheckbox', 'id'] : [] },
    paging,
    pagesize: 4,
    selectable: 'multiple',
    clickToSelect: false,
    filterable: true,
    toolbar: { keywordFilter: true },
    editable: true,
    showDirty: true,
  });
  // `aria-colindex` counts from one, so NAME, which is 2, is sought as 3. This finds a column
  // whether or not it is frozen.
  const cells = (column: number): JQuery => grid.element.find(`tbody [aria-colindex="${column + 1}"]`);
  // The row is chosen from the model, and its place in `model.shown` has to be its place on the
  // page. When no row is shown, the step does nothing.
  const onRow = (act: (job: Job, at: number) => void) => (): void => {
    const job = oneOf(model.shown);
    if (job) act(job, model.shown.indexOf(job));
  };
  /** Types a new value into a cell, and leaves its editor open. */
  const type = onRow((job, at) => {
    const column = oneOf([NAME, HOURS]);
    const value = model.edit(job, column === NAME ? { name: oneOf(WORDS) } : { hours: below(12) });
    cells(column)[at]?.click();
    // jQuery's `val` passes silently over an empty set, so the length proves that an editor was
    // open.
    expect(cells(column).eq(at).find('input').val(value)).toHaveLength(1);
  });

  /** The steps that draw the rows anew. */
  const moves: Record<string, () => void> = {
    sort() {
      const column = oneOf([ID, NAME, HOURS]);
      model.sortBy(grid.columnSettings(column).field as keyof Job);
      grid.headerNodes()[column]?.click();
    },
    filter() {
      const [term, least] = [oneOf(['', 'e', 'l', '&']), oneOf(['', '', '4'])];
      // Both conditions have to hold: with 'e' and '4', a 'belt' of 5 hours stays, while one of 3
      // hours goes.
      model.filter(`${term}/${least}`, ({ name, hours }) => name.includes(term) && hours >= Number(least));
      grid.setFilterConditions([{ columnId: 'hours', operator: 'greater-equals', value: least }]);
      const field = grid.headerNodes().eq(NAME).find('input');
      field.val(term).trigger($.Event('keydown', { key: 'Enter' }));
    },
    search() {
      const word = oneOf(['se', 'l', '1', '&']);
      // The bars keep a word from matching across two fields. The site has no column, so it is
      // left out.
      model.filter(word, ({ id, name, hours }) => `${id}|${name}|${hours}`.includes(word));
      const field = grid.toolbar.find('.searchfield');
      // Typed in capitals, so the search has to ignore case.
      field.val(word.toUpperCase()).trigger($.Event('keydown', { key: 'Enter' }));
    },
    page() {
      model.page = below(model.pages) + 1;
      grid.render(undefined, { activePage: model.page });
    },
    group() {
      Object.assign(model, { isGrouped: !model.isGrouped, page: 1 });
      grid.updated({ groupable: model.isGrouped ? { fields: ['site'] } : null });
    },
  };
  const steps: Record<string, () => void> = {
    ...moves,
    select: onRow(({ id }, at) => {
      if (!model.selected.delete(id)) model.selected.add(id);
      cells(BOX).eq(at).find('.datagrid-checkbox')[0]?.click();
    }),
    selectAll() {
      model.toggleAll();
      grid.headerNodes()[BOX]?.click();
    },
    edit() {
      type();
      grid.commitCellEdit();
    },
    editAndMove() {
      // `type` has already given the model the new value, so the model sorts or filters by it. The
      // grid has to count the open edit in the same move.
      type();
      oneOf(Object.values(moves))();
      grid.commitCellEdit();
    },
  };

  const done: string[] = [];
  // `closest` begins with the cell itself, so a class counts on the cell or on its row. With
  // frozen columns, BOX and HOURS lie in different panes, and both halves of a selected row have
  // to be marked.
  const within = (column: number, selector: string): boolean[] =>
    cells(column)
      .get()
      .map((cell) => cell.closest(selector) !== null);
  while (done.length < 60) {
    const name = oneOf(Object.keys(steps));
    done.push(name);
    steps[name]?.();
    const { shown, selected, jobs } = model;
    expect(
      {
        cells: [ID, NAME, HOURS].map((column) => texts(grid, column)),
        selected: [BOX, HOURS].map((column) => within(column, '.is-selected')),
        dirty: [NAME, HOURS].map((column) => within(column, '.is-dirty-cell')),
        listed: new Set(grid.selectedRows().map(({ idx }) => grid.rowData(idx)?.id)),
        pages: grid.pagerAPI?.state.pages ?? 1,
        order: grid.flatRows.map(({ id }) => id),
        records: records.map(({ id, name, site, hours }) => ({ id, name, site, hours })),
      },
      done.join(),
    ).toEqual({
      cells: (['id', 'name', 'hours'] as const).map((field) => shown.map((job) => String(job[field]))),
      selected: [BOX, HOURS].map(() => shown.map(({ id }) => selected.has(id))),
      dirty: (['name', 'hours'] as const).map((field) => shown.map((job) => model.isDirty(job, field))),
      listed: selected,
      pages: model.pages,
      order: jobs.map(({ id }) => id),
      records: jobs.toSorted((one, other) => one.id - other.id),
    });
  }
});
