/*
 * Builds the example of the store column, with three places to match.
 */
import { editorExample } from './samples';

export default editorExample('Autocomplete', 'A cell that offers the matches of what is typed.');
