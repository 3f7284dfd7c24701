// Fields as the cells of a table, and what somebody does there.
import $ from 'jquery';
import type { Column, Row } from '../../datagrid/Datagrid';
import { editors } from '../../datagrid/editors';
import { formatters } from '../../datagrid/formatters';
import type { Chance } from '../../testing/seeded';
import type { Day, Fact } from './days';
import { FIELDS, isTyped } from './fields';
import type { Person, Values } from './Person';

/** Some kinds of fields, in their order. */
export function someKinds({ oneOf }: Chance): string[] {
  const all = Object.keys(FIELDS);
  // Text is set beforehand and ten draws may repeat, so the result has from one to eleven kinds.
  const chosen = ['text', ...Array.from({ length: 10 }, () => oneOf(all))];
  // Filtering the full list drops repeats and brings back the order of FIELDS: draws of paid, text
  // and paid give text, paid.
  return all.filter((kind) => chosen.includes(kind));
}
const inCells = (kinds: readonly string[]): string[] => kinds.filter((kind) => FIELDS[kind]?.editor);

export const columnsOf = (kinds: readonly string[]): Column[] => [
  ...['id', 'team'].map((id) => ({ id, field: id, name: id, width: 80 })),
  ...inCells(kinds).map((kind): Column => {
    const { values = [], editor = 'Input' } = FIELDS[kind] ?? {};
    // Splits lists into single choices and drops the empty one: for sites, "North,South" and ""
    // join to "North,South,", which leaves North and South.
    const source = [...new Set(values.join().split(','))].filter(Boolean);
    return {
      ...{ id: kind, field: kind, name: kind, width: 150, editor: editors[editor] },
      ...(editor in formatters && { formatter: formatters[editor as keyof typeof formatters] }),
      ...(editor === 'Autocomplete' && { editorOptions: { source } }),
      options: source.map((value) => ({ value, label: value })),
    };
  }),
];
/** A row holds ticks and lists as such. */
export const asRow = (record: Values): Row => ({
  ...record,
  ...('paid' in record && { paid: record.paid === 'yes' }),
  ...('sites' in record && { sites: record.sites?.split(',').filter(Boolean) }),
});
/**
 * Turns a row back into what asRow was given: true becomes "yes", ['North', 'South'] becomes
 * "North,South", and false, null or an empty list becomes "". The text "0" stays, as it is not
 * empty.
 */
export const asValues = (row: Row): Values =>
  Object.fromEntries(
    Object.entries(row).map(([kind, value]) => [kind, value === true ? 'yes' : String(value || '')]),
  );

/**
 * Goes by the first cell, so id must stay the first column in columnsOf. The result is empty while
 * the row is not shown, which callers use as a test.
 */
export const rowOf = ({ id }: Values): JQuery =>
  $('tbody tr:visible').filter((_index, row) => $(row).children().first().text().trim() === id);
/**
 * Looks up the column by its header at each call. The kind must have a column: index() gives -1
 * for a missing header, and eq(-1) would take the last cell.
 */
const cellOf = (record: Values, kind: string): JQuery =>
  rowOf(record)
    .children()
    .eq($(`th[data-column-id="${kind}"]`).index());

export function stepsInCells(person: Person, { oneOf }: Chance): Day['steps'] {
  const { records } = person;
  const kinds = inCells(person.kinds);
  // Reads the rows in the order of the page, anew for each step. The filter makes a new array, so
  // sorting leaves the person's records as they are.
  const shown = (): Values[] =>
    records
      .filter((record) => rowOf(record).length)
      .sort((one, other) => rowOf(one).index() - rowOf(other).index());
  /** Goes on by a key to a cell some steps further, or back with Shift, and types there. */
  const goOn = (key: string, steps: number, record?: Values, kind?: string): unknown => {
    // Past the edge of the table, or at a kind that is not just typed, the step does nothing.
    if (!record || !isTyped(kind)) return undefined;
    const keys = key.repeat(Math.abs(steps));
    return person.typeOn(steps < 0 ? `{Shift>}${keys}{/Shift}` : keys, record, kind);
  };
  return [
    async () => {
      const [record, kind] = [oneOf(shown()), oneOf(kinds)];
      await person.enter(record, kind, () => cellOf(record, kind));
      // Without a place, both key steps below find no record and do nothing.
      if (FIELDS[kind]?.editor === 'Editor') person.at = undefined; // its popover has closed
    },
    () => {
      const { record, kind } = person.at ?? {};
      const steps = oneOf([1, 1, -1]);
      const next = record && shown()[shown().indexOf(record) + steps];
      return goOn('{Enter}', steps, next, kind);
    },
    () => {
      const { record, kind = '' } = person.at ?? {};
      const steps = oneOf([1, 2, 2, -1]);
      // From text in the columns text, site, part, two steps lead to part, while one leads to
      // site, which is not typed, so nothing is pressed.
      return goOn('{Tab}', steps, record, kinds[kinds.indexOf(kind) + steps]);
    },
    async () => {
      const [record, kind] = [oneOf(shown()), oneOf(kinds.filter(isTyped))];
      if (!kind || person.isAt(record, kind)) return;
      await person.goOn(`${record.id}'s ${kind}`, () => cellOf(record, kind));
      // Escape gives up the typed 1. No record is changed here, so shownInCells goes on expecting
      // the old value.
      await person.goOnBy('1{Escape}');
    },
  ];
}

/** What the cells show in which he has typed, beside what he believes. */
export const shownInCells = (person: Person): Fact[] =>
  person.records.flatMap((record) =>
    inCells(person.kinds)
      .filter((kind) => isTyped(kind) && rowOf(record).length && !person.isAt(record, kind))
      .map(
        (kind): Fact => [
          `The cell of ${record.id}'s ${kind}`,
          cellOf(record, kind).text().trim(),
          record[kind],
        ],
      ),
  );
