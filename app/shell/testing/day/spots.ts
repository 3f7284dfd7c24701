// Places in which something waits for a Save, of which several are open in turns.
import { line, timeReport } from 'tavrin-server/data/keys';
import { type DemoForm, detailsOf, ENTRIES, FORMS, inMenu, inTab, newOpportunity } from './forms';

/** The modern look opens the first row of a list by itself, and keeps to it while that is edited. */
const otherRow = (entry: string, row: string) => ({ ...inMenu(entry, row), held: [], isClassic: true });

/** Another record of the same kind, for places whose kind has no other one above. */
const SECOND_OF: Readonly<Record<string, DemoForm>> = {
  'service report': { name: 'service report of job 2', ...inTab(2, 'Service report'), held: [] },
  'report for several jobs': { name: 'service report of job 1', ...inTab(1, 'Service report'), held: [] },
  material: {
    name: 'other material',
    ...inTab(3, 'Material', 'OIL-1'),
    held: [['ServiceLine', line(304), { LineStatus: 20, ReportedQty: 0 }]],
  },
  'reading on a job': { name: 'other reading on a job', ...inTab(3, 'Meters', 'Pressure'), held: [] },
  'time log': { name: 'travel in the time log', ...otherRow('Time Log', timeReport(1)) },
  'distribution order line': { name: 'other order line', ...otherRow('Receiving', 'BELT-40') },
  'rows of Inspection': { name: 'inspection of job 2', ...inTab(2, 'Inspection'), held: [] },
  'details of a SEAL-12': detailsOf('OIL-1', 4),
  'new opportunity': newOpportunity('Harbour Logistics'),
};

const canBothBeOpen = (one: DemoForm, other: DemoForm): boolean =>
  !one.job || one.job !== other.job || !(one.locksJob || other.locksJob);

/** The places of one day: two kinds of work, and a second record of either kind. */
function placesWith(entry: DemoForm, left: DemoForm[]): DemoForm[] {
  const partner = left.findLastIndex((form) => canBothBeOpen(entry, form));
  const places = [entry, ...left.splice(partner, 1)];
  const seconds = places.flatMap(({ name }) => SECOND_OF[name] ?? []);
  return [...places, ...seconds.filter((second) => places.every((one) => canBothBeOpen(one, second)))];
}
const left = [...FORMS];
/** Together the days have all places. What stands in a search waits for no Save. */
export const PLACES_OF_DAYS: readonly (readonly DemoForm[])[] = ENTRIES.filter(
  ({ name }) => name !== 'search for material',
).map((entry) => placesWith(entry, left));
