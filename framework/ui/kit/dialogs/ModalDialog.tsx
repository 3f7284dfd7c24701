/*
 * Lays out free content in `ModalShell`, with an optional title, a note and those buttons that
 * have a text. The primary button runs only the caller's handler; `onClose` is reached by the
 * other buttons, Escape, the back button and a tap beside. As it is no alert, the dialog itself
 * has the focus at first, not a button.
 */
import { type CSSProperties, useId } from 'react';
import { DialogSubject, DialogTitle } from './DialogTitle';
import type { ModalDialogProps } from './dialogTypes';
import { ModalShell } from './ModalShell';

/** A box with free content and up to three buttons. Only its owner closes it, in `onClose`. */
export function ModalDialog(props: ModalDialogProps) {
  const { name, title, content, width, height, onClose } = props;
  const titleId = useId();
  // With the name `job` this gives `job-primary-button`, without a name `primary-button`.
  const nameOf = (rank: string): string => `${name ? `${name}-` : ''}${rank}-button`;
  // What decides is the tertiary handler, not the text of its button.
  const onSecondary = (): void => {
    props.onSecondaryButtonClick?.();
    if (!props.onTertiaryButtonClick) onClose?.(); // beside a third button the second one is an ordinary action
  };
  // The action comes before `onClose`, so it runs while the owner still draws the dialog.
  const onTertiary = (): void => {
    props.onTertiaryButtonClick?.();
    onClose?.();
  };
  // An empty `missing` still draws the note, as only undefined leaves it out. Screen readers
  // announce a change in a status region more reliably when the region was there before.
  return (
    <ModalShell
      labelledBy={title ? titleId : undefined}
      label={title ? undefined : name}
      onDismiss={onClose}
      ignoresTapsBeside={props.disableCloseOverlayOnClick}
    >
      <div className="common-modal-content" style={{ '--width': width, '--height': height } as CSSProperties}>
        {title && (
          <header className="common-modal-header">
            <DialogTitle id={titleId}>{title}</DialogTitle>
          </header>
        )}
        <div className="common-modal-body-wrapper">
          <DialogSubject value={undefined}>{content}</DialogSubject>
        </div>
        {props.missing !== undefined && (
          <p className="note modal-missing" role="status">
            {props.missing}
          </p>
        )}
        <div className="modal-buttonset">
          {props.tertiaryButtonText && (
            <button type="button" className="btn-modal" name={nameOf('tertiary')} onClick={onTertiary}>
              {props.tertiaryButtonText}
            </button>
          )}
          {props.secondaryButtonText && (
            <button type="button" className="btn-modal" name={nameOf('secondary')} onClick={onSecondary}>
              {props.secondaryButtonText}
            </button>
          )}
          {props.primaryButtonText && (
            <button
              type="button"
              className="btn-modal-primary"
              name={nameOf('primary')}
              disabled={props.disablePrimaryButton}
              onClick={props.onPrimaryButtonClick}
            >
              {props.primaryButtonText}
            </button>
          )}
        </div>
      </div>
    </ModalShell>
  );
}
