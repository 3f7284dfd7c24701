/*
 * Supplies one series whose points each carry a value and a target. The values take both signs,
 * and one passes its target, 610 against 500, so either bar of a pair can be the longer.
 */
import { chartExample } from '../samples';

export default chartExample(
  'Gains and losses, each before its target.',
  ['positive-negative', 'column-positive-negative'],
  (data) => ({
    dataset: [
      {
        name: data.text('Margin of contracts'),
        data: [
          { name: data.text('Pumps'), value: 820, target: 1000 },
          { name: data.text('Boilers'), value: -340, target: 400 },
          { name: data.text('Lifts'), value: 610, target: 500 },
          { name: data.text('Doors'), value: -120, target: 250 },
        ],
      },
    ],
  }),
);
