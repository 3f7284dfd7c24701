/*
 * Builds the example of the state column, which stores an option's number.
 */
import { editorExample } from './samples';

export default editorExample('Dropdown', 'A cell that takes one option of a list.');
