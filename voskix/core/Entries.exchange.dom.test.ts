// Somebody types, ticks and chooses in the rows of lists and grids, while the office changes the same records and the page
// sorts, searches and turns. Each field must then hold what was entered last, or else what its record has now.
import $ from 'jquery';
import { expect, test } from 'vitest';
import type { Column, Row } from '../datagrid/Datagrid';
import { makeGrid } from '../datagrid/testing/grids';
import { ListView } from '../lists/listview/ListView';
import '../locale/english';
import '../page/findComponents';
import { chanceOf, seedsUpTo } from '../testing/seeded';
import { insert } from '../testing/typing';
import { Tmpl } from './Tmpl';

/**
 * The class of each field is also the name of its property in the record, so one name serves for
 * both. The id in the first `b` tells which record a row shows, and the price, which nobody can
 * enter, shows whether the row was drawn anew.
 */
const ROW = `<b class="id">{{id}}</b><input class="qty" value="{{qty}}"><input class="note" value="{{note}}">
  <input type="checkbox" class="isDone" {{#isDone}}checked{{/isDone}}><b class="price">{{price}}</b>
  <select class="isUrgent"><option value="">No<option value="true" {{#isUrgent}}selected{{/isUrgent}}>Yes</select>`;
const FIELDS = ['qty', 'note', 'isDone', 'isUrgent'];

/**
 * What the random steps need from a holder, so that one test can drive lists and grids alike.
 */
interface Shown {
  load(records: Row[]): unknown;
  sort(isAscending: boolean): unknown;
  search(word: string): unknown;
  turnTo(activePage: number): unknown;
  rows(): HTMLElement[];
}
/**
 * Eight records make three pages, so most steps leave some entries on pages that are not showing.
 */
const PAGED = { paging: true, pagesize: 3 };

function inList(dataset: Row[]): Shown {
  const page = $('<div><input class="searchfield"><div class="listview">').appendTo('body');
  const template = `<ul>{{#dataset}}<li>${ROW}</li>{{/dataset}}</ul>`;
  const list = new ListView(page.children('.listview'), { template, dataset, searchable: true, ...PAGED });
  return {
    load: (records) => list.loadData(records),
    sort: (isAscending) => list.setSortColumn({ orderBy: 'id', order: isAscending ? 'asc' : 'desc' }),
    search: (word) => list.searchfield.val(word).trigger('input'),
    turnTo: (activePage) => list.handlePageChange({ activePage, type: 'page' }),
    rows: () => list.rows.get(),
  };
}
/**
 * The same markup goes either into a cell or into the detail below the row, never into both, so
 * that `.id` is found once for each record.
 */
function inGrid(dataset: Row[], isDetail: boolean): Shown {
  const own: Column = { id: 'own', formatter: (...[, , , , item]) => Tmpl.compile(ROW, item) };
  const grid = makeGrid({
    dataset,
    columns: [{ id: 'id', field: 'id' }, ...(isDetail ? [] : [own])],
    ...(isDetail && { rowTemplate: ROW }),
    ...PAGED,
  });
  // One detail is opened and the others stay closed, so both kinds take part in the same run.
  if (isDetail) grid.toggleRowDetail(1);
  return {
    load: (records) => grid.updateDataset(records),
    sort: (isAscending) => grid.setSortColumn('id', isAscending),
    search: (word) => grid.keywordSearch(word),
    turnTo: (activePage) => grid.render(undefined, { activePage }),
    // The markup has no wrapper of its own, so the parent of the id is the element that holds the
    // fields beside it.
    rows: () => grid.tableBody.find('.id').parent().get(),
  };
}
const HOLDERS: Record<string, (dataset: Row[]) => Shown> = {
  list: inList,
  cell: (dataset) => inGrid(dataset, false),
  detail: (dataset) => inGrid(dataset, true),
};

const fieldOf = (row: Element, name: string) => row.querySelector(`.${name}`) as HTMLInputElement;
/**
 * A box reads as "true" or as an empty text, as its record writes it: `false || ''` gives the
 * empty one.
 */
const read = (field: HTMLInputElement): string =>
  field.type === 'checkbox' ? String(field.checked || '') : field.value;

test.each(Object.keys(HOLDERS).flatMap((kind) => seedsUpTo(8).map((seed) => [kind, seed] as const)))(
  '%s, seed %i',
  (kind, seed) => {
    // All choices are drawn from the seed, which stands in the test's title, so a failing run can
    // be repeated.
    const { below, oneOf } = chanceOf(seed);
    // Amounts and notes come from a handful of values, so that an entry and a change by the office
    // often meet in the same value.
    const newValue = (name: string): string =>
      name.startsWith('is') ? oneOf(['', 'true']) : String(below(5));
    // The two yes-or-no properties are absent at first, which is why the comparisons below read a
    // missing value as empty.
    const office = Array.from({ length: 8 }, (_each, id): Row => ({ id, qty: '1', note: 'n', price: '1' }));
    const shown = HOLDERS[kind]?.(structuredClone(office)) as Shown;
    /** What was entered and is not in its record yet, by the record's id and the field. */
    const entries = new Map<string, string>();
    // Takes a bare id as well as a key of `entries`: `parseInt` stops at the space, so "3 qty"
    // gives 3.
    const recordOf = (key: unknown): Row | undefined =>
      office.find(({ id }) => id === Number.parseInt(`${key}`, 10));
    // The office's records are changed in place. A copy is handed over, so that the holder learns
    // of a change only through a load.
    const reload = (): unknown => shown.load(structuredClone(office));

    const steps: Record<string, () => unknown> = {
      enter() {
        const [row, name] = [oneOf(shown.rows()), oneOf(FIELDS)];
        // A search may leave no row to type in.
        if (!row) return;
        const [field, value] = [fieldOf(row, name), newValue(name)];
        field.focus();
        // A click turns the box over whatever `value` was drawn, so the entry noted below is read
        // from the field.
        if (name === 'isDone') field.click();
        else if (name === 'isUrgent') $(field).val(value).trigger('change');
        else {
          field.select();
          insert(field, value);
        }
        entries.set(`${row.querySelector('.id')?.textContent} ${name}`, read(field));
      },
      leave: () => (document.activeElement as HTMLElement).blur(),
      change() {
        // This may hit a field that holds an entry. The entry then still counts, unless the office
        // happened to choose the same value.
        const name = oneOf([...FIELDS, 'price']);
        Object.assign(oneOf(office), { [name]: newValue(name) });
        reload();
      },
      save() {
        // Writes each entry into its record, so that "3 qty" sets `qty` of record 3. The load that
        // follows must then show the same values from the records.
        for (const [key, value] of entries)
          Object.assign(recordOf(key) ?? {}, { [key.split(' ')[1] ?? '']: value });
        reload();
      },
      remove() {
        // At least four records remain, which is enough for a second page.
        if (office.length > 4) office.splice(below(office.length), 1);
        reload();
      },
      sort: () => shown.sort(below(2) > 0),
      search: () => shown.search(oneOf(['', '3'])),
      turn: () => shown.turnTo(below(3) + 1),
    };
    const done: string[] = [];
    while (done.length < 60) {
      const name = oneOf(Object.keys(steps));
      done.push(name);
      steps[name]?.();
      for (const [key, value] of entries) {
        const record = recordOf(key);
        // Keeps the test's own account of the rule: an entry ends when its record is gone or has
        // the same value. A box ticked and unticked again ends here too, as empty equals absent.
        if (!record || (record[key.split(' ')[1] ?? ''] ?? '') === value) entries.delete(key);
      }
      // Only the rows of the present page can be read. Entries elsewhere are checked once a later
      // step brings them back.
      for (const row of shown.rows()) {
        const id = row.querySelector('.id')?.textContent;
        const record = recordOf(id);
        // The entry comes first, then the record, then empty. It must be `??`, since an unticked
        // box is an empty entry that still wins over "true" in the record.
        const expected = FIELDS.map((field) => entries.get(`${id} ${field}`) ?? record?.[field] ?? '');
        expect(
          [...FIELDS.map((field) => read(fieldOf(row, field))), row.querySelector('.price')?.textContent],
          `${done.join()}: ${id}`,
        ).toEqual([...expected, record?.price]);
      }
    }
    $('body').destroy().empty();
  },
);
