/*
 * Passes the pump samples with titles for both axes, as both carry figures.
 */
import { chartExample, pumps } from '../samples';

export default chartExample(
  'Three figures of each thing: two as its place, one as its size.',
  ['bubble', 'scatterplot'],
  (data) => ({
    dataset: pumps(data),
    axisLabels: { left: data.text('Repairs'), bottom: data.text('Age in years') },
  }),
);
