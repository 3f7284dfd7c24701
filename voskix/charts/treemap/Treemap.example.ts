/*
 * Feeds the treemap's example page a stock record of groups and parts, whose leaf values the map
 * turns into areas and shares.
 */
import { example } from '../../examples/Example';
import { TREEMAP_DEFAULTS } from './Treemap';

const STOCK = {
  Pumps: { Impellers: 2400, Seals: 900, Bearings: 1300 },
  Piping: { Valves: 1800, Flanges: 500, Gaskets: 140 },
  Electrics: { Sensors: 1500, Fuses: 90 },
};

export default example({
  about: 'The parts of a whole as rectangles, sized by value and coloured by group.',
  control: 'treemap',
  defaults: TREEMAP_DEFAULTS,
  settings: (data) => ({
    margin: { top: 20, right: 0, bottom: 0, left: 0 },
    dataset: {
      name: data.text('Value of the van’s stock'),
      children: Object.entries(STOCK).map(([group, parts]) => ({
        name: data.text(group),
        tooltip: data.markup(`<b>%percent%</b> of the stock, in ${group}`),
        children: Object.entries(parts).map(([name, value]) => ({ name: data.text(name), value })),
      })),
    },
  }),
  events: 'rendered',
  draw: () => '<div><div class="host"></div></div>',
  // No sorting takes place, so the first cell is Impellers: 2400 of 8630, about 28%, filled into
  // the tooltip of its group, Pumps.
  open: (_treemap, host) => host.find('.chart-treemap-node').first().trigger('mouseenter'),
});
