/*
 * Builds the example of the trades column, whose value is an array.
 */
import { editorExample } from './samples';

export default editorExample('MultiSelect', 'A cell that takes several options of a list.');
