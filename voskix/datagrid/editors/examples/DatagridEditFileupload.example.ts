/*
 * Builds the example of the photo column, which accepts jpg and png.
 */
import { editorExample } from './samples';

export default editorExample('Fileupload', 'A cell that takes the name of a chosen file.');
