/*
 * Builds the example of the start column, from 8:30 to 10:30.
 */
import { editorExample } from './samples';

export default editorExample('Time', 'A cell whose time is typed or picked.');
