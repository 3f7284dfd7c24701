/*
 * Feeds the sample hours by day to the stacked bar chart.
 */
import { chartExample, hoursByDay } from '../samples';

export default chartExample('Several series as lying stacks.', ['bar-stacked', 'bar-normalized'], (data) => ({
  dataset: hoursByDay(data),
}));
