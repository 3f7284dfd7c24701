// Days at a list with a form: what is entered in a record's fields is stored at "change", in that record.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import type { Chance } from '../testing/seeded';
import { type Fact, note, press, testDays } from './testing/days';
import { FIELDS, markupOf, read, stopOf, write } from './testing/fields';
import { Person, type Values } from './testing/Person';

const KINDS = Object.keys(FIELDS);
const PAGE = `<main style="display: grid; grid-template-columns: 250px minmax(0, 1fr)">
  <div><div id="list" class="listview"></div></div>
  <form>
    <h2></h2>
    <div class="tab-container"><ul class="tab-list">
      <li class="tab"><a href="#one">One</a></li><li class="tab"><a href="#two">Two</a></li>
    </ul></div>
    <div class="tab-panel-container"><div id="one" class="tab-panel"></div><div id="two" class="tab-panel"></div></div>
    <button class="btn-primary">Save</button>
  </form></main>`;
const ROWS = '<ul>{{#dataset}}<li data-id="{{id}}">{{id}} {{text}}</li>{{/dataset}}</ul>';
const fieldOf = (kind: string): JQuery => $(`[name="${kind}"]`);

/** The page as its maker writes it. */
function openPage(records: readonly Values[], { oneOf }: Chance): void {
  const drawsAnew = oneOf([true, false]);
  $('body').html(PAGE);
  for (const [index, kind] of KINDS.entries()) $(index % 2 ? '#two' : '#one').append(markupOf(kind));
  $('body').initialize('en-US');
  const rows = () => records.map((each) => ({ ...each }));
  const list = $('#list').listview({ dataset: rows(), template: ROWS, selectable: 'single' });
  let shown: Values = {};
  $('form')
    .on('change', '[name]', ({ currentTarget }) => {
      const kind = $(currentTarget).attr('name') ?? '';
      const value = read(fieldOf(kind));
      if (shown[kind] === value) return;
      shown[kind] = value;
      if (drawsAnew) controlOf(list, 'listview')?.loadData(rows());
    })
    .on('submit', (event) => event.preventDefault());
  list.on('selected', (_event, { selectedData: [chosen] }) => {
    shown = records.find(({ id }) => id === chosen?.id) ?? {};
    $('h2').text(shown.id ?? '');
    for (const kind of KINDS) {
      write(fieldOf(kind), shown[kind] ?? '');
      fieldOf(kind).trigger('change');
    }
  });
  controlOf(list, 'listview')?.select(0);
}

testDays('what is entered beside a list is in its record', 3, (chance) => {
  const { oneOf } = chance;
  const person = new Person(chance, KINDS);
  const records = structuredClone(person.records);
  let here = person.records[0] as Values;
  openPage(records, chance);

  const placeOf = (kind: string): JQuery => $(`[data-kind="${kind}"]`);
  const enter = (kind: string): Promise<void> => person.enter(here, kind, () => placeOf(kind));
  return {
    steps: [
      () => enter(oneOf(KINDS.filter((kind) => stopOf(placeOf(kind)).length))),
      async () => {
        note('presses Tab');
        await press('{Tab}');
        person.at = undefined;
        const kind = KINDS.find((each) => stopOf(placeOf(each)).is(':focus'));
        if (kind) await enter(kind);
      },
      () => {
        here = oneOf(person.records.filter((each) => each !== here));
        return person.goOn(here.id ?? '', () => $(`#list [data-id="${here.id}"]`));
      },
      () => {
        const tab = oneOf(['One', 'Two']);
        return person.goOn(`the tab "${tab}"`, () => $(`.tab a:contains(${tab})`));
      },
      () => person.goOn('"Save"', () => $('.btn-primary')),
    ],
    facts: () => [
      ['The title', $('h2').text(), here.id],
      ['The chosen row', $('#list .is-selected').attr('data-id'), here.id],
      ...KINDS.map((kind): Fact => [`The field ${kind}`, read(fieldOf(kind)), here[kind]]),
      ...person.facts(records),
    ],
  };
});
