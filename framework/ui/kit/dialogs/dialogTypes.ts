import type { ReactNode } from 'react';

export interface DialogButton {
  text: string;
  click: () => void;
  isPrimary?: boolean;
  isDelete?: boolean;
  disabled?: boolean;
}
/** `Dialog`, also called `MessageDialog`. A button does its `click` and nothing else: the owner closes. */
export interface MessageDialogProps {
  /** Id of the dialog's element. */
  name?: string;
  title?: string;
  type?: 'error' | 'info' | 'warn';
  buttons: readonly DialogButton[];
  onDismiss?: () => void;
  className?: string;
  /** A message or question rather than a form; without it, what has a type is one. */
  isMessage?: boolean;
  children?: ReactNode;
}
export interface ModalDialogProps {
  name?: string;
  title?: string;
  content: ReactNode;
  width?: string;
  height?: string;
  onClose?: () => void;
  primaryButtonText?: string;
  onPrimaryButtonClick?: () => void;
  disablePrimaryButton?: boolean;
  /** What the primary button still waits for. It stands above the buttons, and keeps its room when it is empty. */
  missing?: string;
  secondaryButtonText?: string;
  onSecondaryButtonClick?: () => void; // then onClose, unless a tertiary handler is given
  tertiaryButtonText?: string;
  onTertiaryButtonClick?: () => void; // then onClose
  disableCloseOverlayOnClick?: boolean;
}
export interface ConfirmDialogProps {
  name?: string;
  title: string;
  message: string;
  subMessage?: string;
  primaryButtonText?: string;
  secondaryButtonText?: string;
  /** Its Yes takes something away for good. */
  isDeletion?: boolean;
  onPrimaryButtonClick: () => void;
  onSecondaryButtonClick?: () => void; // absent: the secondary button closes
  onConfirmDialogClose: () => void;
}
export interface AlertMessageDialogProps {
  name?: string;
  errorTitle: string;
  errorMessage: string;
  subMessage?: string;
  buttonText: string;
  onCloseCallback: () => void;
  detailedMessage?: string;
  showMoreText?: string;
  showLessText?: string;
}
