/*
 * Builds the example of the billed column, ticked only in the second row.
 */
import { editorExample } from './samples';

export default editorExample('Checkbox', 'A cell that a click or Space ticks.');
