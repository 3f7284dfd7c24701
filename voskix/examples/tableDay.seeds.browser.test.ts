// Days at a table that is edited in its cells: each entry is in the record and the column where it was typed.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import type { Row } from '../datagrid/Datagrid';
import type { Chance } from '../testing/seeded';
import { asRow, asValues, columnsOf, shownInCells, someKinds, stepsInCells } from './testing/cells';
import { testDays } from './testing/days';
import { Person } from './testing/Person';

/** The page as its maker writes it. */
function openPage(kinds: readonly string[], records: readonly Row[], { oneOf }: Chance): void {
  const way = oneOf(['plain', 'in pages', 'in groups', 'filtered']);
  const drawsAnew = oneOf([true, false]);
  $('body').html('<main><div><div id="table"></div></div><button class="btn-primary">Save</button></main>');
  $('body').initialize('en-US');
  const rows = () => records.map((each) => ({ ...each }));
  const table = $('#table').datagrid({
    columns: columnsOf(kinds),
    dataset: rows(),
    editable: true,
    ...(way === 'in pages' && { paging: true, pagesize: 4 }),
    ...(way === 'in groups' && { groupable: { fields: ['team'], expanded: true } }),
  });
  const grid = () => controlOf(table, 'datagrid');
  if (way === 'filtered') grid()?.applyFilter([{ columnId: 'team', operator: 'equals', value: 'A' }]);
  table.on('cellchange', (_event, { rowData, column, value }) => {
    const record = records.find(({ id }) => id === rowData.id);
    if (record) record[column.field] = value;
    if (drawsAnew) grid()?.loadData(rows(), { activePage: grid()?.pagerAPI?.activePage });
  });
}

testDays('what is entered in a table is in its record', 3, (chance) => {
  const kinds = someKinds(chance);
  const person = new Person(chance, kinds);
  const records = person.records.map(asRow);
  openPage(kinds, records, chance);
  return {
    steps: [
      ...stepsInCells(person, chance),
      () => person.goOn('"Save"', () => $('.btn-primary')),
      () => {
        const title = chance.oneOf($('th').get());
        return person.goOn(`the title "${title.textContent}"`, () => $(title));
      },
      async () => {
        const buttons = $('.pager-next button, .pager-prev button').filter(':enabled');
        return buttons.length ? person.goOn('another page', () => buttons) : undefined;
      },
    ],
    facts: () => [...person.facts(records.map(asValues)), ...shownInCells(person)],
  };
});
