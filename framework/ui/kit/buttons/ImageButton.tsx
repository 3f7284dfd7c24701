/** Screens know it under both names. */
export { IconButton as ImageButton, type IconButtonProps as ImageButtonProps } from './IconButton';
