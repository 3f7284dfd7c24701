/*
 * Builds the example of the remark column, with the same text in each row.
 */
import { editorExample } from './samples';

export default editorExample('Textarea', 'A cell with several lines of text; Ctrl+Enter commits.');
