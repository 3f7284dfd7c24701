/*
 * Describes an example pie with faults as its only series.
 */
import { chartExample, faults } from '../samples';

export default chartExample(
  'The shares of a whole, in percentages that add up to 100.',
  ['pie', 'donut'],
  (data) => ({ dataset: [faults(data)] }),
);
