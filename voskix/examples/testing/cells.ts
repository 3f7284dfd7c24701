// Fields as the cells of a table, and what somebody does there.
import $ from 'jquery';
import type { Column, Row } from '../../datagrid/Datagrid';
import { editors } from '../../datagrid/editors';
import { formatters } from '../../datagrid/formatters';
import type { Chance } from '../../testing/seeded';
import type { Day } from './days';
import { FIELDS, isTyped } from './fields';
import type { Person, Values } from './Person';

const KINDS = Object.keys(FIELDS).filter((kind) => FIELDS[kind]?.editor);
/** Six kinds of fields that a cell can hold, or a few less, in their order. */
export function someKinds({ oneOf }: Chance): string[] {
  const chosen = Array.from({ length: 6 }, () => oneOf(KINDS));
  return KINDS.filter((kind) => chosen.includes(kind));
}

export const columnsOf = (kinds: readonly string[]): Column[] => [
  ...['id', 'team'].map((id) => ({ id, field: id, name: id, width: 80 })),
  ...kinds.map((kind): Column => {
    const { values = [], editor = 'Input' } = FIELDS[kind] ?? {};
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
export const asValues = (row: Row): Values =>
  Object.fromEntries(
    Object.entries(row).map(([kind, value]) => [kind, value === true ? 'yes' : String(value || '')]),
  );

const rowOf = ({ id }: Values): JQuery =>
  $('tbody tr:visible').filter((_index, row) => $(row).children().first().text().trim() === id);
const cellOf = (record: Values, kind: string): JQuery =>
  rowOf(record)
    .children()
    .eq($(`th[data-column-id="${kind}"]`).index());

export function stepsInCells(person: Person, { below, oneOf }: Chance): Day['steps'] {
  const { kinds, records } = person;
  const shown = (): Values[] =>
    records
      .filter((record) => rowOf(record).length)
      .sort((one, other) => rowOf(one).index() - rowOf(other).index());
  return [
    async () => {
      const [record, kind] = [oneOf(shown()), oneOf(kinds)];
      await person.enter(record, kind, () => cellOf(record, kind));
      if (FIELDS[kind]?.editor === 'Editor') person.at = undefined; // its popover has closed
    },
    async () => {
      const { record, kind } = person.at ?? {};
      const below = record && shown()[shown().indexOf(record) + 1];
      return below && isTyped(kind) ? person.typeOn('{Enter}', below, kind) : undefined;
    },
    async () => {
      const { record, kind = '' } = person.at ?? {};
      const count = 1 + below(2);
      const next = kinds[kinds.indexOf(kind) + count];
      return record && isTyped(next) ? person.typeOn('{Tab}'.repeat(count), record, next) : undefined;
    },
  ];
}
