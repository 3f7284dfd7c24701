/*
 * Describes an example with three pieces of equipment in a list and a heading that follows the
 * selection. The create step makes the list and then the layout around it; the end step takes both
 * down again. The ids in the markup have to match the selectors in the settings.
 */
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { ListView } from '../listview/ListView';
import { LIST_DETAIL_DEFAULTS, ListDetail } from './ListDetail';

const EQUIPMENT = ['Feed pump 4', 'Compressor 2', 'Cooling tower fan'];

export default example({
  about: 'A list beside its details, or on a phone one of the two at a time.',
  control: 'listdetail',
  defaults: LIST_DETAIL_DEFAULTS,
  choices: { edgeBleedBreakpoint: ['phone', 'tablet'] },
  events: 'drilldown drillup',
  settings: {
    listElement: '#equipment-list',
    detailElement: '#equipment-detail',
    backElement: '#equipment-back',
    toggleElement: '#equipment-toggle',
  },
  stays: ['.show-detail'],
  create: (host, settings) => {
    // Made before the layout, which looks up the list's control while it builds.
    const list = new ListView(host.find('.listview'), {
      dataset: EQUIPMENT.map((name) => ({ name })),
      template: '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>',
      allowDeselect: false,
    });
    // Bound before the first selection, so that the heading can follow that one too.
    list.on('selected', () => void host.find('h2').text(list.getSelected().text()));
    list.select(0);
    return new ListDetail(host[0], settings);
  },
  // In spite of its name, handleClose drills down to the selected item.
  open: (layout) => layout.handleClose(),
  // The layout goes first, since taking it down removes a flag from the list. The list was made by
  // hand, so it is destroyed by hand.
  end: (layout, host) => {
    layout.destroy();
    controlOf(host.find('.listview'), 'listview')?.destroy();
  },
  draw: () => `
    <div class="list-detail">
      <div class="sidebar"><div id="equipment-list" class="listview"></div></div>
      <div id="equipment-detail" class="main">
        <div class="with-buttons">
          <button id="equipment-back" type="button" class="btn-icon" aria-label="Back">${createIcon('go-back')}</button>
          <button id="equipment-toggle" type="button" class="btn-icon" aria-label="List">${createIcon('menu')}</button>
          <h2>Equipment</h2>
        </div>
        <p class="ui-section-content">Stands in hall B. The last service was on 12 March.</p>
      </div>
    </div>`,
});
