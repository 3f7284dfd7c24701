// A service team's figures, for the examples.

import type { Given } from '../core/settings';
import { type Data, type Example, example } from '../examples/Example';
import type { AnyChartSettings } from './plugin';
import './plugin';
import type { Series } from './settings';

const WEEKDAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri'];

/**
 * The values set the length: a value without a name gets an empty one, and surplus names are left
 * out.
 */
export function series(
  data: Data,
  name: string,
  names: readonly string[],
  values: readonly number[],
): Series {
  return {
    name: data.text(name),
    data: values.map((value, position) => ({ name: data.text(names[position] ?? ''), value })),
  };
}

/**
 * The series share one list of names, so that the figures at one position belong to the same day.
 */
export const hoursByDay = (data: Data): Series[] => [
  series(data, 'Work', WEEKDAYS, [5.5, 6, 4.5, 7, 5]),
  series(data, 'Travel', WEEKDAYS, [1.5, 1, 3, 0.5, 2]),
  series(data, 'Waiting', WEEKDAYS, [0.5, 0, 1, 0.25, 1.25]),
];

const KINDS = ['Repair', 'Maintenance', 'Inspection'];
export const jobsByTeam = (data: Data): Series[] => [
  series(data, 'North', KINDS, [42, 61, 18]),
  series(data, 'Harbour', KINDS, [35, 48, 27]),
  series(data, 'Old town', KINDS, [51, 22, 9]),
];

const FAULTS = ['Leaking seal', 'Worn bearing', 'Clogged filter', 'Sensor out of calibration', 'Other'];
/**
 * The figures add up to 90, not 100, so a pie has to work out the shares: 38, 23, 19, 13 and 7
 * percent after rounding.
 */
export const faults = (data: Data): Series => series(data, 'Faults', FAULTS, [34, 21, 17, 12, 6]);

/** The example of one class of chart. Opening it shows the tooltip of its first mark. */
export function chartExample(
  about: string,
  types: readonly string[],
  settings: (data: Data) => Given<AnyChartSettings>,
): Example<'chart'> {
  return example({
    about,
    control: 'chart',
    defaults: { type: types[0], selectable: true, showLegend: true, formatterString: ',' },
    choices: { type: types },
    // The example's own settings come last and can replace the type, which otherwise is the first
    // of the choices.
    settings: (data) => ({ type: types[0], ...settings(data) }),
    events: 'rendered selected deselected dblclick',
    draw: () => '<div></div>',
    // The mark is found by its place in the tab order; if there is none, the trigger does nothing.
    open: (_chart, host) => host.find('.chart-drawing [tabindex="0"]').trigger('mouseenter'),
  });
}

/** Pumps by age, repairs and running hours. */
export function pumps(data: Data): Series[] {
  // Each value is an object of three figures, and `labels` names each of them under the same key.
  // Pumps are numbered from 1 within their site, so `Pump 1` occurs at both.
  const site = (name: string, rows: readonly (readonly [x: number, y: number, z: number])[]): Series => ({
    name: data.text(name),
    labels: { name: data.text('Site'), value: { x: data.text('age'), y: 'repairs', z: 'running hours' } },
    data: rows.map(([x, y, z], index) => ({ name: data.text(`Pump ${index + 1}`), value: { x, y, z } })),
  });
  // A row holds age, repairs and running hours: `[9, 7, 41_000]` is a pump aged 9 with 7 repairs
  // and 41,000 hours. The sites may differ in their number of pumps.
  return [
    site('Waterworks', [
      [2, 1, 4000],
      [5, 3, 16_000],
      [9, 7, 41_000],
      [12, 8, 30_000],
    ]),
    site('Brewery', [
      [1, 2, 2500],
      [4, 5, 22_000],
      [7, 4, 9000],
    ]),
  ];
}
