/*
 * Builds the example of the part column, chosen from a three-row grid.
 */
import { editorExample } from './samples';

export default editorExample('Lookup', 'A cell whose value is chosen from another grid.');
