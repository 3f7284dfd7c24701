// Days at a list with a form: what is entered in a record's fields is stored at "change", in that record.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import type { Chance } from '../testing/seeded';
import { testDays } from './testing/days';
import { isTyped, read } from './testing/fields';
import { addFields, fieldOf, KINDS, show, shownInForm, stepsInForm } from './testing/form';
import { Person, type Values } from './testing/Person';

const PAGE = `<main style="display: grid; grid-template-columns: 250px minmax(0, 1fr)">
  <div class="list"></div><form><h2></h2></form></main>`;
/**
 * Rows are found by the id in their text, which `draw` appends for this purpose. The lookup is
 * made anew each time, so it also works after a redraw or a change of order.
 */
const rowOf = ({ id }: Values): JQuery => $('.list').find(`li:contains(${id}), tbody tr:contains(${id})`);

type Draw = (rows: { id?: string; text: string }[]) => void;
/** The lists that a page may have. Each is started, and says how it is drawn. */
const LISTS: Readonly<Record<string, () => readonly [list: JQuery, draw: Draw]>> = {
  listview() {
    const template = '<ul>{{#dataset}}<li>{{text}}</li>{{/dataset}}</ul>';
    const list = $('<div class="listview">').appendTo('.list').listview({ template, selectable: 'single' });
    return [list, (rows) => controlOf(list, 'listview')?.loadData(rows)];
  },
  // The selection has to outlast a redraw, as the facts expect the chosen row to stay selected
  // while its record is edited.
  table() {
    const columns = [{ id: 'text', field: 'text', name: 'Record' }];
    const list = $('<div>').appendTo('.list').datagrid({ columns, selectable: 'single' });
    return [list, (rows) => controlOf(list, 'datagrid')?.updateDataset(rows, { preserveSelected: true })];
  },
  tree() {
    const list = $('<ul>').appendTo('.list').tree({});
    return [list, (rows) => controlOf(list, 'tree')?.loadData(rows)];
  },
};

/** The page as its maker writes it. */
function openPage(records: readonly Values[], { oneOf }: Chance): void {
  // With `isSorted`, a changed text can move its row at the next redraw, so a row's place says
  // nothing about its record.
  const [drawsAnew, isSorted] = [oneOf([true, false]), oneOf([true, false])];
  $('body').html(PAGE);
  addFields($('form'));
  $('form').append('<button class="btn-primary">Save</button>');
  $('body').initialize('en-US');
  const [list, drawRows] = oneOf(Object.values(LISTS))();
  // The rows are new objects in a new array, so sorting them leaves the order of `records` alone.
  const draw = (): void => {
    const rows = records.map(({ id, text }) => ({ id, text: `${text} ${id}` }));
    if (isSorted) rows.sort((one, other) => one.text.localeCompare(other.text));
    drawRows(rows);
  };
  // The record that the form writes to. Until a row is selected it is an object outside the list.
  let shown: Values = {};
  $('form')
    .on('change', '[name]', ({ currentTarget }) => {
      const kind = $(currentTarget).attr('name') ?? '';
      const value = read(fieldOf(kind));
      // A "change" that brings no new value ends here, before the part is shown anew or the list
      // is redrawn.
      if (shown[kind] === value) return;
      shown[kind] = value;
      if (kind === 'site') show('part');
      if (drawsAnew) draw();
    })
    .on('submit', (event) => event.preventDefault());
  // `shown` changes before the fields are filled. A "change" during the filling would otherwise
  // write the new record's values into the one just left.
  list.on('selected', () => {
    shown = records.find((record) => rowOf(record).is('.is-selected')) ?? {};
    $('h2').text(shown.id ?? '');
    for (const kind of KINDS) show(kind, shown[kind]);
  });
  draw();
}

testDays('what is entered beside a list is in its record', 3, async (chance) => {
  const { oneOf } = chance;
  const person = new Person(chance, KINDS);
  // The page stores into its own deep copy, so the facts can hold it against the person's records.
  const records = structuredClone(person.records);
  openPage(records, chance);
  let here = person.records[0] as Values;
  // `here` is the record that the person means to edit. It is set before the click, and the facts
  // then check that the page has followed.
  const open = (record: Values): Promise<void> => {
    here = record;
    return person.goOn(record.id ?? '', () => rowOf(record));
  };
  await open(here);

  // The form steps get a function because `here` changes with each opening. Enter and "Save"
  // change nothing in what is expected, since each value was stored at its "change". The current
  // record is left out when another is drawn, so that step does switch.
  return {
    steps: [
      ...stepsInForm(person, chance, () => here),
      () => (isTyped(person.at?.kind) ? person.goOnBy('{Enter}') : undefined),
      () => open(oneOf(person.records.filter((record) => record !== here))),
      () => person.goOn('"Save"', () => $('.btn-primary')),
    ],
    facts: () => [
      ['The title', $('h2').text(), here.id],
      ['The chosen row', rowOf(here).is('.is-selected'), true],
      ...shownInForm(here),
      ...person.facts(records),
    ],
  };
});
