/*
 * Builds the example of the count column, with quantities from 2 to 4.
 */
import { editorExample } from './samples';

export default editorExample('Spinbox', 'A cell whose whole number is typed or stepped.');
