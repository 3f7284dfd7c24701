/*
 * Shows a failure in a `Dialog` of type `error`. Its one button and every way of dismissing it run
 * the same callback, so the caller hears one signal however the user leaves. Longer details stay
 * behind a toggle whose state lives here.
 */
import './AlertMessageDialog.css';
import { useState } from 'react';
import { text } from '../text';
import { Dialog } from './Dialog';
import type { AlertMessageDialogProps } from './dialogTypes';

/** What has failed, and on request the details for whoever helps. */
export function AlertMessageDialog(props: AlertMessageDialogProps) {
  const { name, errorTitle, errorMessage, subMessage, buttonText, onCloseCallback, detailedMessage } = props;
  // Starts closed at each mount. While it is false the details are not in the page at all, rather
  // than hidden by style.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Dialog
      name={name}
      title={errorTitle}
      type="error"
      onDismiss={onCloseCallback}
      buttons={[{ text: buttonText, click: onCloseCallback, isPrimary: true }]}
    >
      <p>{errorMessage}</p>
      {subMessage && <p>{subMessage}</p>}
      {detailedMessage && (
        <div className="alert-details">
          <button
            type="button"
            className="btn-tertiary"
            aria-expanded={isOpen}
            onClick={() => setIsOpen(!isOpen)}
          >
            {isOpen
              ? props.showLessText || text('Label_ShowLess', 'Show less')
              : props.showMoreText || text('Label_ShowMore', 'Show more')}
          </button>
          {isOpen && <pre>{detailedMessage}</pre>}
        </div>
      )}
    </Dialog>
  );
}
