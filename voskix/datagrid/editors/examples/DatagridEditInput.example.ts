/*
 * Builds the example of the work column, a required text without formatter.
 */
import { editorExample } from './samples';

export default editorExample('Input', 'A cell that is edited as a line of text.');
