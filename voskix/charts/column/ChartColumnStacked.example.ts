/*
 * Passes several series that share their days, to be piled up.
 */
import { chartExample, hoursByDay } from '../samples';

export default chartExample('Several series as upright stacks.', ['column-stacked'], (data) => ({
  dataset: hoursByDay(data),
}));
