/*
 * Passes one sample series to the column chart, under two type names.
 */
import { chartExample, faults } from '../samples';

export default chartExample('One series as upright bars.', ['column', 'column-stacked'], (data) => ({
  dataset: [faults(data)],
}));
