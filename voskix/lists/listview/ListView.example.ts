/*
 * Describes a demonstration of the list for the `example` helper: the markup, the settings and
 * what is done once the list is open. Seven parts at five per page give the pager two pages, and
 * the visible texts of the records pass through `data.text`.
 */
import { example } from '../../examples/Example';
import { LISTVIEW_DEFAULTS } from './ListView';

const PARTS = [
  'Filter housing',
  'Shaft seal',
  'Ball valve',
  'Pressure sensor',
  'Fan belt',
  'Gasket set',
  'Fuse 16 A',
];

export default example({
  about: 'A list of records with selection, search and pages.',
  control: 'listview',
  defaults: LISTVIEW_DEFAULTS,
  choices: { selectable: [false, 'single', 'multiple', 'mixed'] },
  events: 'rendered filtered selected deselected itemactivated page',
  // Index 3, "Pressure sensor", is the part drawn as disabled.
  settings: (data) => ({
    dataset: PARTS.map((name, index) => ({
      name: data.text(name),
      place: data.text(`Van, shelf ${index + 1}`),
      isOut: index === 3,
    })),
    template: `<ul>{{#dataset}}<li {{#isOut}}class="is-disabled"{{/isOut}}>
      <p class="listview-heading">{{name}}</p><p class="listview-subheading">{{place}}</p>
    </li>{{/dataset}}</ul>`,
    description: data.text('Spare parts'),
    selectable: 'multiple' as const,
    searchable: true,
    paging: true,
    pagesize: 5,
    emptyMessage: { title: data.text('No such part'), icon: 'icon-empty-no-data' },
  }),
  stays: ['.searchfield-wrapper'],
  // Selecting "Shaft seal" at the start lets the toolbar be seen, which is drawn hidden.
  open: (list) => list.select(1),
  draw: () => `
    <div>
      <div class="listview-search"><input class="searchfield" aria-label="Search parts" placeholder="Search parts"></div>
      <div class="listview-toolbar is-hidden"><button type="button" class="btn-tertiary">Reserve</button></div>
      <div class="listview host"></div>
    </div>`,
});
