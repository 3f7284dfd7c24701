/*
 * Shows the chart with a small depot whose records carry trades for the legend, one menu of
 * actions and one team that is not loaded. `draw` makes the host and the template and listens for
 * "selected"; the handler passes each selection to `answer`, which changes the chart as a page
 * would. `open` presses the actions button to show its menu.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { HIERARCHY_DEFAULTS, type LeafRecord, type Selection } from './Hierarchy';

/**
 * The `menu` section draws the button and its empty list just for records that have a menu; the
 * chart fills the list itself.
 */
const TEMPLATE = `
  <div class="leaf {{colorClass}}" id="{{id}}">
    <div class="detail"><p class="heading">{{name}}</p><p class="subheading">{{role}}</p></div>
    {{#menu}}
      <button type="button" class="btn-actions" id="btn-{{id}}" aria-label="Actions for {{name}}">${createIcon('more')}</button>
      <ul class="popupmenu"></ul>
    {{/menu}}
    <button type="button" class="btn">${createIcon('caret-up')}</button>
  </div>`;

/** Answers as a page would: it loads the team that is missing, and draws the page that was asked for. */
function answer(
  host: JQuery,
  { id = '', data, allowLazyLoad, isForwardEvent, isBackEvent }: Selection,
): void {
  const chart = controlOf(host, 'hierarchy');
  // Lazy loading is allowed for an "expand" on a record that is neither a leaf nor loaded, here
  // Eva Lund's.
  if (allowLazyLoad)
    chart?.add(id, data, [{ id: 'ivo', name: 'Ivo Marek', role: 'Apprentice', isLeaf: true }]);
  // Forward makes the pressed record the root, back returns to the parent's dataset, and any other
  // press gives a falsy value that draws nothing.
  const dataset = isForwardEvent ? [data] : isBackEvent && data.parentDataSet;
  // The current settings are passed along, so that the template, legend and layout stay while the
  // dataset changes.
  if (dataset) chart?.updated({ ...chart.settings, dataset });
}

export default example({
  about: 'An organisation chart, drawn through a template. The third team is loaded when it is opened.',
  control: 'hierarchy',
  defaults: HIERARCHY_DEFAULTS,
  choices: { layout: ['horizontal', 'stacked', 'paging', 'mobile-only'] },
  settings: ({ text, url }) => {
    // The id comes from the plain name, not from the result of `text`: "Sam Okafor" becomes
    // "sam-okafor". A person is a leaf unless `more` is given.
    const person = (
      name: string,
      role: string,
      trade: string,
      more: LeafRecord = { isLeaf: true },
    ): LeafRecord => ({
      id: name.toLowerCase().replace(' ', '-'),
      name: text(name),
      role: text(role),
      trade,
      ...more,
    });
    const menu = {
      details: [
        { key: text('Van'), value: text('NV 204') },
        { key: text('Jobs today'), value: text('4') },
      ],
      actions: [
        { value: text('Show agenda'), url: url('#Hierarchy'), data: { show: text('agenda') } },
        { value: text('Hand over a job'), menu: [{ value: text('Pump service') }, { value: text('Leak') }] },
        { value: text('Call'), disabled: true },
      ],
    };
    // The empty object for Eva Lund replaces the default `isLeaf`, and this is what makes her team
    // one to be loaded.
    const children = [
      person('Sam Okafor', 'Dispatcher', 'office'),
      person('Ada Brandt', 'Pumps', 'pumps', {
        menu,
        children: [person('Jon Eide', 'Technician', 'pumps'), person('Mia Costa', 'Technician', 'pumps')],
      }),
      person('Lev Arnt', 'Heating', 'heating', {
        children: [person('Noor Haddad', 'Technician', 'heating')],
      }),
      person('Eva Lund', 'Cooling', 'cooling', {}),
    ];
    return {
      templateId: 'person-template',
      renderSubLevel: true,
      beforeExpand: true,
      legendKey: 'trade',
      legend: ['Pumps', 'Cooling', 'Heating', 'Office'].map((name) => ({
        label: text(name),
        value: name.toLowerCase(),
      })),
      dataset: [person('Rita Holm', 'Depot North', 'office', { children })],
    };
  },
  events: 'selected expanded collapsed',
  open(_chart, host) {
    const button = host.find('.btn-actions');
    button[0]?.scrollIntoView({ block: 'nearest', inline: 'end' });
    // A press consists of mouseup and then click, so both are sent. Ada Brandt is the one person
    // with a menu, and so with this button.
    button.trigger('mouseup')[0]?.click();
  },
  draw: () => {
    const host = $('<div class="host">');
    // The listener sits on the host and `answer` looks up the control at each event, so no chart
    // has to exist yet.
    host.on('selected', (_event, selection: Selection) => answer(host, selection));
    return host.add($('<script type="text/html" id="person-template">').text(TEMPLATE));
  },
});
