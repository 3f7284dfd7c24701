// The sites and jobs of the whole-page example. A job's site is the end of its node's id.
export const SITES = [
  {
    id: 'sites',
    text: 'All sites',
    open: true,
    selected: true,
    children: [
      {
        id: 'sites-harbour',
        text: 'Harbour plant',
        children: [
          { id: 'sites-harbour-pumps', text: 'Pump hall 2' },
          { id: 'sites-harbour-boilers', text: 'Boiler house' },
        ],
      },
      { id: 'sites-dairy', text: 'Dairy North', badge: { text: '1', type: 'error' } },
      { id: 'sites-hall', text: 'Town hall' },
    ],
  },
];

/**
 * `site` must be the id of a node in `SITES` without its leading "sites-". A job whose site fits
 * no node would show up under "All sites" alone. The other fields are plain text for the card.
 */
const job = (site: string, title: string, place: string, time: string, technician: string) => ({
  site,
  title,
  place,
  time,
  technician,
});
/**
 * Two jobs share the pump hall and two the dairy, so that choosing a node can give more than one
 * card.
 */
export const JOBS = [
  job('harbour-pumps', 'Pump service', 'Harbour plant, pump hall 2', '8:00 to 10:30', 'Ada Brandt'),
  job('dairy', 'Leak in the cooling circuit', 'Dairy North', '9:00 to 12:00', 'Eva Lund'),
  job('hall', 'Boiler check', 'Town hall', '11:00 to 12:00', 'Lev Arnt'),
  job('harbour-boilers', 'New safety valve', 'Harbour plant, boiler house', '13:00 to 14:30', 'Noor Haddad'),
  job('harbour-pumps', 'Filter change', 'Harbour plant, pump hall 2', '13:30 to 14:00', 'Jon Eide'),
  job('dairy', 'Meter reading', 'Dairy North', '15:00 to 15:30', 'Mia Costa'),
];

/**
 * The names in braces must match the keys that `job` returns, and the block repeats for each entry
 * of `dataset`.
 */
export const JOB_CARDS = `{{#dataset}}
  <div class="card">
    <div class="card-header"><h3 class="card-title">{{title}}</h3></div>
    <div class="card-content"><p>{{place}}</p><p class="note">{{time}}, {{technician}}</p></div>
  </div>{{/dataset}}`;
