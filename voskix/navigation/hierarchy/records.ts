import $ from 'jquery';
import type { LeafRecord } from './settings';

/**
 * The record of a leaf or of the back button, which is the element's data. It is a copy: a record that is the root
 * of one page must not be taken for a root when the page before draws it as a child again.
 */
export const recordOf = ([element]: JQuery): LeafRecord => (element ? $.data(element) : {});
export const putRecord = (element: JQuery, record: LeafRecord): LeafRecord =>
  Object.assign(recordOf(element), record);
