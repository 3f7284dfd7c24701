/** `ImageButton` is another name of `IconButton`; screens use both. */
export { IconButton as ImageButton } from './IconButton';
