import { moveFocus } from './arrowKeys';
import { PopupBeside, type PopupBesideProps } from './PopupBeside';

/** A few choices beside the button that was tapped. Any tap closes it. */
export const OverflowPopup = (props: PopupBesideProps) => (
  <PopupBeside {...props} onClick={props.onClose} onKeyDown={moveFocus} />
);
