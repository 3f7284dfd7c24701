/** `ImageButton` is another name of `IconButton`; screens use both. */
export { IconButton as ImageButton, type IconButtonProps as ImageButtonProps } from './IconButton';
