/*
 * Passes a dataset of several series, which the column chart sets side by side.
 */
import { chartExample, jobsByTeam } from '../samples';

export default chartExample('Upright bars, side by side in groups.', ['column-grouped'], (data) => ({
  dataset: jobsByTeam(data),
}));
