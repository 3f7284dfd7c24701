/*
 * Builds the example of the report column, registered under the name Editor.
 */
import { editorExample } from './samples';

export default editorExample('Editor', 'A cell with rich text, edited in a popover; Ctrl+Enter commits.');
