/*
 * Describes the breadcrumb's example: its settings, its markup and how its menu is opened. Four
 * links lead to a fifth entry, the current one, which has no address.
 */
import { example } from '../../examples/Example';
import { BREADCRUMB_DEFAULTS, BREADCRUMB_STYLES } from './Breadcrumb';

const PLACES = ['Harbour plant', 'Pump hall 2', 'Cooling circuit', 'Circulation pump'];

export default example({
  about: 'The row of links that leads back from the present page. Those that do not fit go into a menu.',
  control: 'breadcrumb',
  defaults: BREADCRUMB_DEFAULTS,
  choices: { style: BREADCRUMB_STYLES },
  settings: (data) => ({
    breadcrumbs: [
      ...PLACES.map((place) => ({ content: data.markup(place), href: data.url('#Breadcrumb') })),
      { content: data.markup('Shaft seal'), current: true },
    ],
  }),
  // With nothing overflowed the menu would have no entry to offer, so the button is left alone.
  open: ({ overflowed, overflowBtn }) => overflowed.length && overflowBtn?.click(),
  draw: () => '<nav class="breadcrumb" aria-label="Place of the equipment"></nav>',
});
