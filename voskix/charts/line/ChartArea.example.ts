/*
 * Passes one series; its lists of months and values are equally long, six each.
 */
import { chartExample, series } from '../samples';

export default chartExample('Series over time, as filled areas.', ['area', 'line'], (data) => ({
  dataset: [
    series(
      data,
      'Running hours',
      ['Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'],
      [1200, 1450, 980, 1610, 1720, 1390],
    ),
  ],
}));
