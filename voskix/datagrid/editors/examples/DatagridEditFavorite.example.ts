/*
 * Builds the example of the usual column, starred only in the first row.
 */
import { editorExample } from './samples';

export default editorExample('Favorite', 'A cell with a star that a click or Space switches.');
