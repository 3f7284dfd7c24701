/*
 * Passes the sample jobs on as the dataset for grouped bars.
 */
import { chartExample, jobsByTeam } from '../samples';

export default chartExample('Lying bars, side by side in groups.', ['bar-grouped'], (data) => ({
  dataset: jobsByTeam(data),
}));
