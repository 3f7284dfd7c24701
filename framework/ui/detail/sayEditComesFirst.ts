import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';

/** Says why nothing else can be opened while a form is edited. Its tabs and the list beside it answer so. */
export const sayEditComesFirst = (): void =>
  ToastActionCreator.displayToast(
    text('MessageBox_SaveOrCancelFirst', 'Press Save or Cancel first. Then you can open something else.'),
  );
