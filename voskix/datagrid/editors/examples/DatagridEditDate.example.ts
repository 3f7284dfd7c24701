/*
 * Builds the example of the due column, whose rows hold year-first dates.
 */
import { editorExample } from './samples';

export default editorExample('Date', 'A cell whose date is typed or picked.');
