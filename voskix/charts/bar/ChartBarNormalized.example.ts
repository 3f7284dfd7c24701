/*
 * Passes sample hours on as values, not as ready-made shares.
 */
import { chartExample, hoursByDay } from '../samples';

export default chartExample(
  'The shares that several series have in each category.',
  ['bar-normalized', 'bar-stacked'],
  (data) => ({ dataset: hoursByDay(data) }),
);
