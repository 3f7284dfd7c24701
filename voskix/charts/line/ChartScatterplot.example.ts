/*
 * Passes the same pump samples as the bubble example, without axis titles.
 */
import { chartExample, pumps } from '../samples';

export default chartExample(
  'Two figures of each thing, as the place of a symbol.',
  ['scatterplot', 'bubble'],
  (data) => ({ dataset: pumps(data) }),
);
