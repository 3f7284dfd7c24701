/*
 * Passes several series that share their days, with a titled value axis.
 */
import { chartExample, hoursByDay } from '../samples';

export default chartExample('Series over time, as lines.', ['line', 'area'], (data) => ({
  dataset: hoursByDay(data),
  axisLabels: { left: data.text('Hours') },
}));
