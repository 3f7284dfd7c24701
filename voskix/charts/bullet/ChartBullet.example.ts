/*
 * Gives the bullet chart's example two rows: 84 against 90 reaches the top band, 80 to 100, while
 * 220 against 250 stays in the middle one.
 */
import { chartExample } from '../samples';

export default chartExample(
  'What was reached, against a target and bands that rate it.',
  ['bullet'],
  (data) => ({
    dataset: [
      {
        data: [
          {
            title: data.text('Fixed at first visit'),
            subtitle: data.text('percent'),
            ranges: [60, 80, 100],
            measures: [84],
            markers: [90],
          },
          { title: data.text('Jobs this month'), ranges: [150, 225, 300], measures: [220], markers: [250] },
        ],
      },
    ],
  }),
);
