// Rows and columns are exchanged in every way that a page and its user have, mixed from a seed. After each step the
// selection and the modified cells are compared by the rows' ids, and no event may name a row that is not there.
import { expect, test } from 'vitest';
import { insert } from '../testing/typing';
import type { Row } from './Datagrid';
import { editors } from './editors';
import { formatters } from './formatters';
import type { Source } from './settings';
import { makeGrid } from './testing/grids';

const KINDS = ['flat', 'tree', 'source'] as const;
/** `GRID_SEEDS=200` makes a longer hunt. */
const SEEDS = Array.from({ length: Number(process.env.GRID_SEEDS ?? 6) }, (_each, at) => at + 1);
const BOX = 0;

test.each(KINDS.flatMap((kind) => SEEDS.map((seed) => [kind, seed] as const)))(
  '%s, seed %i',
  (kind, seed) => {
    // A seed gives the same numbers in every run, and one more call of `below` shifts those that
    // follow. The products stay under 2^53 and so are exact. Seed 1 goes from 7919 to 382258049,
    // whose remainder by 3 is 2: the first row is named 'c'.
    let state = seed * 7919;
    const below = (count: number): number => {
      state = (state * 48271) % 2147483647;
      return state % count;
    };
    // An empty list gives undefined in spite of the cast, so callers whose list may be empty test
    // the result.
    const oneOf = <T>(list: readonly T[]): T => list[below(list.length)] as T;
    let lastId = 0;
    const newRow = (): Row => ({ id: ++lastId, name: oneOf(['a', 'b', 'c']), hours: below(9) });
    // Seeds 3 and 6 leave the flat and tree grids without keys, and odd seeds send copies. Seeds
    // 1, 2, 3 and 6 thus cover all four pairs.
    const [isKeyed, sendsCopies] = [kind === 'source' || seed % 3 > 0, seed % 2 > 0];

    /** What the server has. It never hears of an edit. */
    const server = Array.from({ length: 13 }, newRow);
    if (kind === 'tree')
      for (const row of server.slice(0, 5))
        Object.assign(row, { expanded: true, children: [newRow(), newRow()] });
    // The object last sent for each top-level row, by id. With `sendsCopies` the grid gets fresh
    // clones of the server's rows, which lack the edits, and has to carry these over; otherwise it
    // gets the very object that it had before.
    const sent = new Map<unknown, Row>();
    const send = (rows: readonly Row[]): Row[] =>
      rows.map((row) => {
        const known = sent.get(row.id);
        if (known && !sendsCopies) return known;
        sent.set(row.id, structuredClone(row));
        return sent.get(row.id) as Row;
      });
    // A question waits here until a step calls `answer`. A later question takes its place, so the
    // earlier one never gets a response.
    let answer = (): void => {};
    const source: Source = (request, respond) => {
      const { activePage = 1, pagesize = 5, sortField = '', sortAsc, filterExpr = [], type } = request;
      const word = String(filterExpr[0]?.value ?? '');
      const way = sortAsc ? 1 : -1;
      const rows = server
        .filter(({ name }) => String(name).includes(word))
        .sort((one, other) => way * (Number(one[sortField] ?? 0) - Number(other[sortField] ?? 0)));
      // Page 3 of 13 rows is `slice(10, 15)`, which holds the last three. The choice of rows is
      // settled when the question comes, not when it is answered.
      const page = rows.slice((activePage - 1) * pagesize, activePage * pagesize);
      answer = () => {
        // Cleared before responding: a question that `respond` itself raises can then leave its
        // own answer here, and a second call does nothing.
        answer = () => {};
        respond(send(page), { activePage, pagesize, type, total: rows.length });
      };
    };
    const grid = makeGrid({
      columns: [
        { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
        { id: 'id', field: 'id' },
        { id: 'name', field: 'name', editor: editors.Input },
        { id: 'hours', field: 'hours', editor: editors.Input },
      ],
      columnIds: isKeyed ? ['id'] : [],
      selectable: 'multiple',
      selectChildren: false,
      clickToSelect: false,
      editable: true,
      showDirty: true,
      ...(kind === 'source'
        ? { source, paging: true, pagesize: 5, allowSelectAcrossPages: true }
        : { dataset: send(server), treeGrid: kind === 'tree' }),
    });
    answer();

    const selected = new Set<unknown>();
    const told: unknown[] = [];
    // Gathers the records whose event gave a row index that leads to another record or to none.
    // Events without `rowData` are judged by `item`.
    grid.element.on('cellchange exiteditmode', (_event, { row, item, rowData = item }) => {
      if (grid.rowData(row) !== rowData) told.push(rowData.id);
    });
    const isSorted = (): boolean => grid.sortColumn.sortId !== undefined;
    const drawn = () => grid.drawn.filter(({ line }) => line.kind === 'data');
    // Columns 0 and 1 are the check box and the id, so only `name` and `hours` are typed into. The
    // value starts with `edit`, by which the comparison after each step finds it in the records.
    // The editor stays open.
    const type = (): void => {
      const [row, cell] = [oneOf(drawn()), oneOf([...grid.settings.columns.keys()].slice(2))];
      if (!row) return;
      grid.setActiveCell(grid.cellNode(row.nodes[0], cell));
      grid.makeCellEditable(grid.actualRowIndex(row.nodes[0]), cell);
      grid.editor?.input.val(`edit ${below(99)}`);
    };
    const reload = (): void => {
      if (kind === 'source') grid.triggerSource({ type: 'refresh', preserveSelected: true });
      else if (below(2)) grid.loadData(send(server), { preserveSelected: true });
      else grid.updated({ dataset: send(server) });
      answer();
    };
    const steps: Record<string, () => void> = {
      select() {
        const row = oneOf(drawn());
        if (!row) return;
        const { id } = row.line.item;
        if (!selected.delete(id)) selected.add(id);
        grid.cellNode(row.nodes[0], BOX).find('.datagrid-checkbox')[0]?.click();
      },
      edit() {
        type();
        grid.commitCellEdit();
      },
      reload,
      typeAndReload() {
        type();
        reload();
        grid.commitCellEdit();
      },
      /** Somebody types while the page works. */
      typeOn() {
        type();
        const [field, item] = [document.activeElement, grid.edit?.item];
        const column = grid.edit?.column.field ?? '';
        if (!(field instanceof HTMLInputElement) || !item) return;
        const typed = field.value;
        field.setSelectionRange(typed.length, typed.length);
        // A random step comes before each letter, and the field has to keep its focus and caret:
        // 'edit 42' must end as 'edit 42abc'.
        for (const letter of 'abc') {
          steps[oneOf(['reload', 'sort', 'columns', 'add', 'remove', 'write'])]?.();
          if (document.activeElement === field) insert(field, letter);
          else break;
        }
        const isOpen = document.activeElement === field;
        // A record that has gone leaves no cell behind in which the next letter could land.
        if (!isOpen) expect(document.activeElement === document.body, done.join()).toBe(true);
        grid.commitCellEdit();
        answer();
        // Found by id, since the record's object and place may have changed. A source's page may
        // no longer hold the record, so its value is not compared.
        const now = grid.activeRows().find(({ id }) => id === item.id);
        if (isOpen && kind !== 'source') expect(now?.[column], done.join()).toBe(`${typed}abc`);
        (document.activeElement as HTMLElement).blur();
      },
      write() {
        const line = oneOf(drawn())?.line;
        // Writes the id that the record already has: no value changes, so no cell may count as
        // modified.
        if (line) grid.updateCellNode(grid.pagingRowIndex(line.index), 1, line.item.id);
      },
      sort() {
        grid.setSortColumn('hours');
        answer();
      },
      search() {
        grid.keywordSearch(oneOf(['', 'a', 'b']));
        answer();
      },
      page() {
        if (kind !== 'source') return;
        grid.render(undefined, { activePage: below(3) + 1, pagesize: 5, type: 'next' });
        answer();
      },
      /** Goes through all pages while some questions are refused or get no answer. */
      walk() {
        if (kind !== 'source') return;
        const press = (way: string): void => grid.pagerAPI?.pagerBar.find(`.pager-${way} button`)[0]?.click();
        const seen: unknown[] = [];
        grid.render(undefined, { activePage: 1, pagesize: 5, type: 'first' });
        answer();
        for (let pages = 0; pages < 9; pages++) {
          seen.push(...drawn().map(({ line }) => line.item.id));
          if (grid.pagerAPI?.activePage === grid.pagerAPI?.state.pages) break;
          // Half of the time another press or sorting follows without an answer, and some presses
          // are refused. Of all these questions at most the latest is answered, yet no row may be
          // skipped or seen twice.
          while (below(2)) {
            if (below(3) === 0) grid.element.one('beforepaging', () => false);
            oneOf([
              () => press('next'),
              () => press('last'),
              () => grid.setSortColumn(oneOf(['id', 'hours'])),
            ])();
          }
          press('next');
          answer();
        }
        // A refusal that no press has used up would otherwise hit a later step.
        grid.element.off('beforepaging');
        const word = String(grid.filterExpr[0]?.value ?? '');
        const all = server.filter(({ name }) => String(name).includes(word)).map(({ id }) => id);
        expect(seen.toSorted(), done.join()).toEqual(all.toSorted());
      },
      columns() {
        // The check box and the id keep their places, on which `BOX`, `write` and `type` rely. The
        // other two swap, and all four are new objects.
        const [box, id, ...rest] = grid.settings.columns.map((column) => ({ ...column }));
        if (box && id) grid.updateColumns([box, id, ...rest.reverse()]);
      },
      add() {
        if (isSorted()) return;
        const row = newRow();
        server.unshift(row);
        grid.addRow(send([row])[0] ?? {});
      },
      remove() {
        const line = oneOf(drawn())?.line;
        const at = server.findIndex(({ id }) => id === line?.item.id);
        // A child is not found among the server's top rows. A parent is left alone too, because
        // only its own id would be taken out of `selected`, not those of its children.
        if (!line || at < 0 || line.item.children) return;
        server.splice(at, 1);
        selected.delete(line.item.id);
        // While a source is asked for another order, the page still shows the one before.
        grid.removeRow(grid.activeRows().indexOf(line.item));
      },
    };

    const done: string[] = [];
    while (done.length < 60) {
      // Names are drawn from the order in which the steps are declared, so adding or moving one
      // changes what each seed plays.
      const name = oneOf(Object.keys(steps));
      done.push(name);
      steps[name]?.();
      const listed = grid.selectedRows().map(({ data }) => data.id);
      // Without keys a selection may end with its records, but it never goes to others.
      if (!isKeyed) for (const id of selected) if (!listed.includes(id)) selected.delete(id);
      const shown = (selector: string): string[] =>
        drawn().flatMap(({ line, nodes }) => (nodes[0]?.matches(selector) ? String(line.item.id) : []));
      const modified = grid
        .getModifiedRows()
        .flatMap(({ data, cells }) => cells.map(({ col }) => `${data.id} ${grid.columnSettings(col).id}`));
      // The expected marks come from the records' own values, written like those in `modified`,
      // such as '7 hours'. A mark without its value fails, and so does a value without its mark.
      const edited = grid
        .activeRows()
        .flatMap((row) =>
          ['name', 'hours'].flatMap((field) =>
            /^edit/.test(String(row[field])) ? `${row.id} ${field}` : [],
          ),
        );
      expect(
        { listed: listed.toSorted(), marked: shown('.is-selected'), modified: modified.toSorted(), told },
        done.join(),
      ).toEqual({
        listed: [...selected].toSorted(),
        marked: shown('tr').filter((id) => selected.has(Number(id))),
        modified: edited.toSorted(),
        told: [],
      });
    }
  },
);
