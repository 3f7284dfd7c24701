/*
 * Builds the example of the tag column, which starts from a hex colour.
 */
import { editorExample } from './samples';

export default editorExample('Colorpicker', 'A cell that takes a colour.');
