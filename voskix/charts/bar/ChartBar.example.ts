/*
 * Wraps the sample points in a list, making them one series.
 */
import { chartExample, faults } from '../samples';

export default chartExample(
  'One series as lying bars, which leave room for long names.',
  ['bar'],
  (data) => ({ dataset: [faults(data)] }),
);
