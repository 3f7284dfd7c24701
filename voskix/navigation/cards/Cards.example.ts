/*
 * Three jobs become records, and the template draws a card for each of them. Several cards can be
 * selected at once, and the page reports each change through the two events.
 */
import { example } from '../../examples/Example';
import { CARDS_DEFAULTS } from './Cards';

const JOBS = [
  ['Pump service', 'Harbour plant, 8:00 to 10:30'],
  ['Boiler check', 'Town hall, 11:00 to 12:00'],
  ['Leak in the cooling circuit', 'Dairy North, 13:30 to 16:00'],
] as const;

export default example({
  about: 'Cards that are drawn from records through a template, to select one or several from.',
  control: 'cards',
  defaults: CARDS_DEFAULTS,
  choices: { selectable: [false, 'single', 'multiple'] },
  settings: ({ text }) => ({
    selectable: 'multiple' as const,
    dataset: JOBS.map(([job, place]) => ({ job: text(job), place: text(place) })),
    template: `{{#dataset}}
      <div class="card">
        <div class="card-header"><h2 class="card-title">{{job}}</h2></div>
        <div class="card-content"><p>{{place}}</p></div>
      </div>{{/dataset}}`,
  }),
  events: 'selected deselected',
  // The template has drawn the cards by now, so the first can be found; select toggles it, which
  // here selects it.
  open: (cards, host) => cards.select(host.find('.card').first()),
  draw: () => '<div class="cards"></div>',
});
